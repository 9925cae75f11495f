#pragma once
#include "game/ui/kit/currencies/sliding_bar.h"

namespace Tovaru::Game {

class IBattleFlow;

// The bar of the hub. What the player gains flies into it and is counted up, as soon as he can see that: also
// what a battle has paid, and what came from a chest, an offer or the keys box.
class CurrencyContainerDrop final : public CurrencyContainerAnimationMove {
 public:
  void Init(Wallets wallets) override;
  void UpdateCurrency(CurrencyType type) override;
  void UpdateCurrency();  // all of them
  void Disable() override;

  const engine::Event<>& OnKeysDropped() const { return keysDropped; }  // for the keys box to fill

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    CurrencyContainerAnimationMove::Fields(self, field);
    field("spawnPoint", self.spawnPoint, {.required = true});
    field("spawnPointHell", self.spawnPointHell);
    field("dropContainer", self.dropContainer, {.required = true});
  }

 private:
  struct Count {
    double settled = 0;      // what the counter shows once it has come to rest
    bool isPending = false;  // it has not begun to count there yet
  };

  void BindItem(CurrencyItem& item, CurrencyType type) override;
  void Listen();
  void TakeBackBattleGains();
  bool IsHeld() const;
  bool CanAnimate() const;
  void Settle(CurrencyType type, double amount);
  engine::Task<> StartAnimationAsync(CurrencyType type, double from, double to);
  void CountAndDrop(CurrencyType type, double from, double to);
  engine::Vec2 StartOfIcons() const;

  engine::Ref<engine::Object> spawnPoint, spawnPointHell;
  engine::Ref<DropContainer> dropContainer;
  LazyInject<IBattleFlow> battles;
  std::map<CurrencyType, Count> counts;
  bool isActiveScreen = false;
  engine::CancelSource waits;
  engine::EventSource<> keysDropped;
};

}  // namespace Tovaru::Game
