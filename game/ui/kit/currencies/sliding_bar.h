#pragma once
#include "engine/ui/layout.h"
#include "game/ui/kit/currencies/currency_container.h"

namespace Tovaru::Game {

// A bar with further counters, which are out of sight until their currency changes.
class CurrencyContainerAnimationMove : public CurrencyContainer {
 public:
  void Init(Wallets wallets) override;
  void Disable() override { SetInstantOriginalCurrency(); }
  CurrencyItem* FindItem(CurrencyType type) const override;

  bool IsInvisible(CurrencyType type) const;
  // Slides the counter in, showing the old amount, calls back, and slides it out after so many seconds. One
  // that is there already stays a second longer and calls back at once.
  void PlayResize(std::function<void()> onComplete, CurrencyType type, double oldAmount, float timeToOldSize);
  void ResizeToSmall(CurrencyType type);
  void SetInstantOriginalCurrency();  // all are gone at once, and nobody is called back

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    CurrencyContainer::Fields(self, field);
    field("currencyInVisible", self.currencyInVisible);
    field("invisibleParent", self.invisibleParent, {.required = true});
  }

 private:
  struct Hidden {
    engine::Ref<CurrencyItem> item;
    float width = 0;
    std::vector<engine::Tween> sequences;
  };

  static void ShowShare(const Hidden& counter, float share);
  engine::Tween Slide(const Hidden& counter, float from, float to) const;
  void PutAway(Hidden& counter);

  Types currencyInVisible;
  engine::Ref<engine::Object> invisibleParent;
  std::map<CurrencyType, Hidden> hidden;
};

}  // namespace Tovaru::Game
