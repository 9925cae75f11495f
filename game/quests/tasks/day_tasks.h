#pragma once
#include "game/quests/model/progress_trigger.h"

// The tasks that count days of play, on the game's clock. A time of 0 is not set yet.
namespace Tovaru::Game::Quests {

class DaysTask : public ProgressQuestsTrigger {
 public:
  std::string GetDescription(std::string_view language) const override {
    return Text(text, {ShownDays()}, language);
  }

 protected:
  virtual int32_t ShownDays() const { return maxDays; }
  DaysTask(const TriggerData& data, IQuestHost& host, const char* text)
      : ProgressQuestsTrigger(data, host, {EventKeys::startApp, EventKeys::updateTotalTime}), text(text) {}

  bool ReadParameters() override;
  // It is set also in the first second.
  int64_t Now() const { return std::max<int64_t>(1, host.TotalTime()); }
  double FullDaysSince(int64_t start, int64_t dayLength) const;
  bool IsLongerAgo(int64_t time, int64_t seconds) const { return time >= 1 && Now() - time > seconds; }

  int32_t maxDays = 0;

 private:
  const char* text;
};

// Come back on so many days. A return counts when the last one that did is more than 12 hours ago. The
// targets of later phases are totals.
class StartGameDayQuestTrigger final : public DaysTask {
 public:
  StartGameDayQuestTrigger(const TriggerData& data, IQuestHost& host);

 private:
  bool Count(const QuestEvent& event) override;
  Tally GetTally() const override { return {dayControl, double(maxDays)}; }
  void LeavePhase() override { lastLogin = Now(); }
  void StartOver() override;
  void Write(engine::Json& node) const override;
  bool Read(const engine::Json& node) override;

  double dayControl = 0;
  int64_t lastLogin = 0;
  bool isCompletionTold = false;
};

// Keep playing for so many spans of 12 hours, of which the player is shown two as a day. Staying away for
// more than 36 hours fails it.
class StartGameEveryDayQuestTrigger final : public DaysTask {
 public:
  StartGameEveryDayQuestTrigger(const TriggerData& data, IQuestHost& host);

 private:
  int32_t ShownDays() const override { return (maxDays + 1) / 2; }
  std::string Label(Tally shown) const override {
    return DaysTask::Label({(shown.count + maxDays % 2) / 2, double(ShownDays())});
  }
  bool Count(const QuestEvent& event) override;
  Tally GetTally() const override;
  TriggerTaskResult Verdict() const override;
  void LeavePhase() override { StartOver(); }
  void StartOver() override;
  void Write(engine::Json& node) const override;
  bool Read(const engine::Json& node) override;

  int64_t startTime = 0, lastLogin = 0;
  bool isComplete = false;  // seen by a return in time; from then on no absence can fail the phase
};

// One phase for each 24 hours since it began, so that missed days can be claimed in a row. No "quest_type"
// stands for it, or for the next one.
class LoginIntoGameDayQuestTrigger : public DaysTask {
 public:
  LoginIntoGameDayQuestTrigger(const TriggerData& data, IQuestHost& host);
  std::optional<int32_t> GetMaxPhase() const override { return maxDays - 1; }

 protected:
  LoginIntoGameDayQuestTrigger(const TriggerData& data, IQuestHost& host, const char* text)
      : DaysTask(data, host, text) {}
  bool ReadParameters() override;
  bool Count(const QuestEvent& event) override;
  Tally GetTally() const override;
  TriggerTaskResult Verdict() const override { return SuccessIf(GetTally().count > level); }
  bool IsAvailableNextPhaseTask() const override { return GetTally().count <= maxDays; }
  void StartOver() override { startTime = Now(); }
  void Write(engine::Json& node) const override;
  bool Read(const engine::Json& node) override;

 private:
  int64_t startTime = 0;
};

// The same, but it fails more than 24 hours after the last start of the game.
class LoginIntoGameEveryDayQuestTrigger final : public LoginIntoGameDayQuestTrigger {
 public:
  LoginIntoGameEveryDayQuestTrigger(const TriggerData& data, IQuestHost& host);

 private:
  bool Count(const QuestEvent& event) override;
  TriggerTaskResult Verdict() const override;
  void Write(engine::Json& node) const override;
  bool Read(const engine::Json& node) override;

  int64_t lastLogin = 0;
};

}  // namespace Tovaru::Game::Quests
