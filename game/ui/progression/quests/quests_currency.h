#pragma once
#include "game/ui/kit/currencies/sliding_bar.h"

namespace Tovaru::Game::Quests {

// The bar above the quests. While they are open, only their rewards move its numbers.
class QuestsCurrencyContainer final : public CurrencyContainerAnimationMove {
 public:
  void Init(Wallets wallets) override;
  void UpdateCurrency(CurrencyType type) override;
  void Disable() override;

  // Icons fly in from that point, and the counter counts up to the wallet, which holds the amount already.
  void ShowTake(CurrencyType type, double amount, engine::Vec2 spawnPoint);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    CurrencyContainerAnimationMove::Fields(self, field);
    field("dropContainer", self.dropContainer, {.required = true});
  }

 private:
  void CountUp(CurrencyType type, double from);
  void ShowBalance(CurrencyType type);

  engine::Ref<DropContainer> dropContainer;
  engine::CancelSource flights;
  bool isAllInit = false;
};

}  // namespace Tovaru::Game::Quests
