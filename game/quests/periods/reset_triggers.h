#pragma once
#include "game/quests/model/quest_reward.h"
#include "game/quests/model/triggers.h"
#include "game/quests/periods/period_clock.h"

namespace Tovaru::Game::Quests {

// A week or a month, from when the first of its quests runs.
class TimeQuestTrigger : public ResetQuestsTrigger {
 public:
  TimeQuestTrigger(std::string id, PeriodClock& clock)
      : ResetQuestsTrigger(std::move(id), {EventKeys::updateTotalTime}), clock(clock) {}

  bool OnEventTrigger(const QuestEvent& event) override;
  TriggerTaskResult Check() const override { return SuccessIf(clock.IsOver()); }
  engine::Json CreateSave(bool withShared) const override;
  void LoadSave(const engine::Json& node) override;

 protected:
  bool TryStartTrigger() override;
  void ForceResetTrigger() override { clock.Stop(); }
  PeriodClock& clock;
};

// A day. It runs from the first start of the game on, and from each reset.
class DailyTimeQuestTrigger final : public TimeQuestTrigger {
 public:
  DailyTimeQuestTrigger(std::string id, PeriodClock& clock);
  engine::Json CreateSave(bool withShared) const override;
  void LoadSave(const engine::Json& node) override;

 private:
  void ForceResetTrigger() override { clock.Start(); }
};

// Lets a quest start over once all of its rewards are taken.
class TakeRewardQuestTrigger final : public ResetQuestsTrigger {
 public:
  explicit TakeRewardQuestTrigger(const QuestRewardInfo& reward)
      : ResetQuestsTrigger("", {EventKeys::getRewardForQuest}), reward(reward) {}
  TriggerTaskResult Check() const override { return SuccessIf(isReset || reward.IsAllTaken()); }

 private:
  bool TryStartTrigger() override;
  void ForceResetTrigger() override { isReset = true; }
  const QuestRewardInfo& reward;
  bool isReset = false;
};

// Never lets it: an achievement pays once.
class OneTimeQuestTrigger final : public ResetQuestsTrigger {
 public:
  OneTimeQuestTrigger(std::string id, const QuestRewardInfo& reward)
      : ResetQuestsTrigger(std::move(id), {EventKeys::getRewardForQuest}), reward(reward) {}
  TriggerTaskResult Check() const override { return TriggerTaskResult::Skip; }
  engine::Json CreateSave(bool) const override { return engine::Json::Object(); }

 private:
  bool TryStartTrigger() override { return reward.IsAllTaken(); }
  const QuestRewardInfo& reward;
};

}  // namespace Tovaru::Game::Quests
