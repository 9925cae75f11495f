/*
 * Holds the counters still while the quests are open, so that a change in the wallet is seen only
 * when ShowTake plays it. While isAllInit is set, UpdateCurrency does nothing, and ShowBalance
 * goes past it to the base class.
 */
#include "game/ui/progression/quests/quests_currency.h"

namespace Tovaru::Game::Quests {

void QuestsCurrencyContainer::Init(Wallets wallets) {
  dropContainer->Init();
  CurrencyContainerAnimationMove::Init(std::move(wallets));
  RegisterReceivers(true);
  // Set last, so that an UpdateCurrency during the base Init still reaches the counter.
  isAllInit = true;
}

void QuestsCurrencyContainer::UpdateCurrency(CurrencyType type) {
  if (!isAllInit) ShowBalance(type);
}

void QuestsCurrencyContainer::ShowBalance(CurrencyType type) {
  CurrencyContainerAnimationMove::UpdateCurrency(type);
}

void QuestsCurrencyContainer::Disable() {
  isAllInit = false;
  flights.Cancel();
  dropContainer->Disable();
  RegisterReceivers(false);
  CurrencyContainerAnimationMove::Disable();
}

void QuestsCurrencyContainer::ShowTake(CurrencyType type, double amount, engine::Vec2 spawnPoint) {
  constexpr float kSecondsInSight = 3.3f;
  constexpr IconCount kHandful{5, 8};
  if (!FindItem(type)) return;
  if (amount <= 0) return ShowBalance(type);
  // The wallet has been paid already: with 120 in it and 20 taken, the count runs from 100 to 120.
  const double before = AmountOf(type) - amount;
  const IconCount icons = amount > kHandful.min ? kHandful : OneIconEach(amount);
  const auto play = [=, this] {
    CountUp(type, before);
    if (icons.max > 0) DropIcons(type, spawnPoint, icons, ReceiverOf(type), flights.Token()).Forget();
  };
  IsInvisible(type) ? PlayResize(play, type, before, kSecondsInSight) : play();
}

void QuestsCurrencyContainer::CountUp(CurrencyType type, double from) {
  FindItem(type)->CountUp(from, AmountOf(type), 1).SetRealTime().OnDone([this, type] { ShowBalance(type); });
}

}  // namespace Tovaru::Game::Quests
