#pragma once
#include "foundation/base/di.h"
#include "game/api/battle_flow.h"
#include "game/api/quest_events.h"

// The event modules that follow the course of a battle. Each has its own subscriptions.
namespace Tovaru::Game::Quests {

// Adds up what happens many times a second, and sends it once a second of the battle's time, when the battle
// is decided and when it is closed.
class BatchingEventModule : protected BaseEventsModule {
 public:
  virtual ~BatchingEventModule() = default;

 protected:
  void Subscribe();  // at each event until it succeeds: battles come to be after the quests
  virtual void OnStartBattle(bool isCustom) = 0;
  virtual void Flush() = 0;

  LazyInject<IBattleFlow> battles;

 private:
  engine::Bag disp;
};

class KillEnemyEventModule final : public BatchingEventModule, public IKillEnemyEvents {
 public:
  void OnEvent(bool isBoss) override;

 private:
  static constexpr int32_t kMaxCacheToSend = 5;
  void OnStartBattle(bool) override { valuesCache.clear(); }
  void Flush() override;
  std::vector<std::pair<bool, int32_t>> valuesCache;  // in the order in which they came
};

class TakeBattleCurrencyEventModule final : public BatchingEventModule, public ITakeBattleCurrencyEvents {
 public:
  void OnEvent(CurrencyType currency, double amount) override;

 private:
  void OnStartBattle(bool isCustom) override {
    if (!isCustom) valuesCache.clear();
  }
  void Flush() override;
  std::vector<std::pair<CurrencyType, double>> valuesCache;
};

// Tells of every start of a battle. The game makes none on purpose: a task of the type BattleLimit, the only
// one that listens, is done as long as few battles have begun, and so stays done.
class StartBattleEventModule final : private BaseEventsModule {
 public:
  explicit StartBattleEventModule(const IBattleFlow& battles);

 private:
  engine::Bag disp;
};

}  // namespace Tovaru::Game::Quests
