#pragma once
#include "game/api/quest_events.h"
#include "game/core/configs/quests_config.h"
#include "game/quests/events/battle_event_modules.h"

namespace Tovaru::Game {
class ITimeManager;
}

namespace Tovaru::Game::Quests {

class Quest;
class QuestsState;

// Hands the events of the game to the quests, and tells the screens what becomes of them. That quests have
// opened or a period is over is noticed by a pass over all of them, each second outside of battles.
class QuestsManager final : public IQuestEvents {
 public:
  QuestsManager(QuestsState& state, const ITimeManager& time);

  void ExecuteQuests(bool isActiveQuest, const EventKey& key, const EventArgs& args) override;
  void ExecuteAllQuests() { ExecuteQuests(false, EventKeys::nullKey, {}); }

  bool IsAvailableResetAds(QuestPeriodType period) const;
  bool ResetQuestsByAds(QuestPeriodType period);  // after the ad; false when it is not available

  // For the debug panel.
  void ForceResetAllQuests();

  const engine::Event<QuestPeriodType, Quest&>& OnCompletePhase() const { return completions; }
  const engine::Event<QuestPeriodType, Quest&>& OnFailPhase() const { return failures; }
  const engine::Event<QuestPeriodType, Quest&>& OnTakeReward() const { return takes; }
  const engine::Event<QuestPeriodType>& OnResetQuests() const { return resets; }
  const engine::Event<QuestPeriodType>& OnResetAdsQuests() const { return adsResets; }
  const engine::Event<Quest&>& OnUpdateProgress() const { return updates; }

 private:
  void Watch(Quest& quest);
  void ReportComplete(const Quest& quest);

  QuestsState& state;
  uint64_t lastSerial = 0;
  KillEnemyEventModule kills;
  TakeBattleCurrencyEventModule battleCurrency;
  engine::EventSource<QuestPeriodType, Quest&> completions, failures, takes;
  engine::EventSource<QuestPeriodType> resets, adsResets;
  engine::EventSource<Quest&> updates;
  engine::Bag disp;
};

}  // namespace Tovaru::Game::Quests
