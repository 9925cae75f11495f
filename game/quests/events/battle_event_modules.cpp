/*
 * Turns what happens in a battle into quest events. The two batching modules add up amounts by key
 * in a small list and send one event for each key when they flush. They subscribe to the battle
 * and the clock from within OnEvent, whereas StartBattleEventModule subscribes in its constructor
 * and passes each start on at once.
 */
#include "game/quests/events/battle_event_modules.h"

#include "game/core/time_manager.h"

namespace Tovaru::Game::Quests {

namespace {

template <class Key, class Sum>
Sum& EntryOf(std::vector<std::pair<Key, Sum>>& cache, Key key) {
  // The reference that is returned holds only until the list grows again, so callers use it at
  // once.
  for (auto& [each, sum] : cache) {
    if (each == key) return sum;
  }
  return cache.emplace_back(key, 0).second;
}

}  // namespace

void BatchingEventModule::Subscribe() {
  // A bag that is not empty means that the subscriptions exist, and a second set would flush
  // twice.
  if (!disp.IsEmpty() || !battles) return;
  disp += battles->OnStartBattle().Subscribe([this](int32_t) { OnStartBattle(false); });
  disp += battles->OnStartCustomBattle().Subscribe([this](BattleType, int32_t) { OnStartBattle(true); });
  disp += battles->OnEndBattle().Subscribe([this](const BattleProgress&) { Flush(); });
  disp += battles->OnCloseBattle().Subscribe([this](int32_t) { Flush(); });
  disp += The<TimeManager>().OnSecondPassed().Subscribe([this] {
    if (battles && battles->IsBattle()) Flush();
  });
}

void KillEnemyEventModule::OnEvent(bool isBoss) {
  Subscribe();
  // The sixth kill of one kind flushes both kinds.
  if (++EntryOf(valuesCache, isBoss) > kMaxCacheToSend) Flush();
}

void KillEnemyEventModule::Flush() {
  using namespace EventArgsKeys::KillEnemy;
  const BattleType mode = battles ? battles->CurrentBattleType() : BattleType::None;
  // The cache is emptied before the first event goes out, so kills that are added while sending
  // wait for the next flush.
  for (const auto& [wereBosses, kills] : std::exchange(valuesCache, {})) {
    OnEventTrigger(EventKeys::killEnemy, {{count, kills}, {isBoss, wereBosses}, {battleMode, mode}});
  }
}

void TakeBattleCurrencyEventModule::OnEvent(CurrencyType currency, double amount) {
  Subscribe();
  EntryOf(valuesCache, currency) += amount;
}

void TakeBattleCurrencyEventModule::Flush() {
  for (const auto& [currency, amount] : std::exchange(valuesCache, {})) {
    OnEventTrigger(EventKeys::takeBattleCurrency,
                   {{EventArgsKeys::TakeBattleCurrency::currencyValue, CurrencyTaken{currency, amount}}});
  }
}

StartBattleEventModule::StartBattleEventModule(const IBattleFlow& battles) {
  disp += battles.OnStartBattle().Subscribe([](int32_t) { OnEventTrigger(EventKeys::startBattle); });
  disp += battles.OnStartCustomBattle().Subscribe(
      [](BattleType, int32_t) { OnEventTrigger(EventKeys::startBattle); });
}

}  // namespace Tovaru::Game::Quests
