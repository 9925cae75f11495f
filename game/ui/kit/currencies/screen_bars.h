#pragma once
#include "game/ui/kit/currencies/currency_container.h"

namespace Tovaru::Game {

// A bar that stops following its wallets once it is set up: its screen says when something is to be shown.
class ManualCurrencyContainer : public CurrencyContainer {
 public:
  void Init(Wallets wallets) override;
  void UpdateCurrency(CurrencyType type) override;
  void Disable() override;
  void UpdateValuesFromCache();  // each counter goes back to what it was before the last gain

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    CurrencyContainer::Fields(self, field);
    field("dropContainer", self.dropContainer, {.required = true});
  }

 protected:
  // Counts up what has come since the last time and lets icons fly, or only sets the number.
  void ShowChange(CurrencyType type, bool mayAnimate, engine::Vec2 start);

  engine::CancelSource waits;
  engine::Ref<engine::Object> rootDrop;  // where its icons fly; none: below their builder

 private:
  void BindItem(CurrencyItem& item, CurrencyType type) override;

  engine::Ref<DropContainer> dropContainer;
  CurrencyAmounts history;
  bool isAllInit = false;
};

// Its icons start at the button that was clicked last.
class ShopCurrencyContainer final : public ManualCurrencyContainer {
 public:
  void Init(Wallets wallets) override;
  engine::Task<> UpdateCurrencyManualAsync(CurrencyType type);
  using ManualCurrencyContainer::UpdateCurrency;
  void UpdateCurrency();  // all of them, in that way

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    ManualCurrencyContainer::Fields(self, field);
    field("rootDrop", self.rootDrop);
  }

 private:
  engine::Subscription unblocking;
};

class RouletteCurrencyContainer final : public ManualCurrencyContainer {
 public:
  engine::Task<> UpdateCurrencyManualAsync(CurrencyType type, std::optional<engine::Vec2> position = {});
  // The update waits for it.
  void SetAdditionConditionUpdate(std::function<bool()> condition) { mayUpdate = std::move(condition); }

 private:
  std::function<bool()> mayUpdate;
};

// Skins are bought below it, so it does follow its wallets. Only the mine's own gold is counted up.
class MineCurrencyContainer final : public ManualCurrencyContainer {
 public:
  void UpdateCurrency(CurrencyType type) override { CurrencyContainer::UpdateCurrency(type); }
  void UpdateCurrency(CurrencyType type, double takeValue, double startValue, bool isAds);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    ManualCurrencyContainer::Fields(self, field);
    field("spawnPoint", self.spawnPoint, {.required = true});
  }

 private:
  engine::Ref<engine::Object> spawnPoint;
};

}  // namespace Tovaru::Game
