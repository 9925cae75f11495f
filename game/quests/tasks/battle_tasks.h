#pragma once
#include "game/quests/tasks/counting_task.h"

// The tasks that are done in battles.
namespace Tovaru::Game::Quests {

enum class Enemies { All, Bosses };

// Kills at the location that the player had reached when the task began, or at a later one.
class StorylineKillTask final : public CountingTask {
 public:
  StorylineKillTask(const TriggerData& data, IQuestHost& host, TaskKind kind, Enemies counted)
      : CountingTask(data, host, kind, {EventKeys::killEnemy}), counted(counted) {}
  std::string GetDescription(std::string_view language) const override;

 private:
  bool TryStartTrigger() override;
  bool Hears(const QuestEvent& event) const override;
  bool Advance(const QuestEvent& event) override;
  void StartOver() override;
  void Write(engine::Json& node) const override;
  bool Read(const engine::Json& node) override;

  const Enemies counted;
  int32_t locationIndex = -1;  // until it starts
};

class ModeKillTask final : public CountingTask {
 public:
  ModeKillTask(const TriggerData& data, IQuestHost& host, TaskKind kind, Enemies counted)
      : CountingTask(data, host, kind, {EventKeys::killEnemy}), counted(counted) {}
  std::string GetDescription(std::string_view language) const override {
    return ModeDescription(BattleType::HardMode, language);
  }

 private:
  bool Advance(const QuestEvent& event) override;
  bool CanFailAt(const QuestEvent& event) const override;

  const Enemies counted;
};

class WaveTask : public CountingTask {
 public:
  WaveTask(const TriggerData& data, IQuestHost& host, TaskKind kind)
      : CountingTask(data, host, kind, {EventKeys::completeWave}) {}
  std::string GetDescription(std::string_view language) const override {
    return ModeDescription(BattleType::HellMode, language);
  }

 protected:
  int32_t Record() const { return kind.isFeat && mode == BattleType::HellMode ? host.HellWaveRecord() : 0; }
};

// The best wave of one battle. That of a feat climbs back to the player's record after every reward.
class BestWaveTask final : public WaveTask {
 public:
  using WaveTask::WaveTask;

 private:
  bool Advance(const QuestEvent& event) override;
};

// Waves in all. The player's record is a head start for feats, given once and never again.
class TotalWavesTask final : public WaveTask {
 public:
  using WaveTask::WaveTask;

 private:
  bool Advance(const QuestEvent& event) override;
  void Write(engine::Json& node) const override;
  bool Read(const engine::Json& node) override;

  bool isTakeRecord = false;
};

// The highest location passed. Its target is an index; its texts count from 1.
class PassLocationTask final : public CountingTask {
 public:
  PassLocationTask(const TriggerData& data, IQuestHost& host, TaskKind kind)
      : CountingTask(data, host, kind, {EventKeys::endBattle}) {
    control = lowest = -1;
  }
  std::string GetDescription(std::string_view language) const override {
    return ModeDescription(BattleType::HardMode, language);
  }

 private:
  bool Advance(const QuestEvent& event) override;
  Tally GetTally() const override { return {control + 1, target + 1}; }
};

// Holds as long as fewer battles than its target have begun.
class StartBattleCountTask final : public CountingTask {
 public:
  StartBattleCountTask(const TriggerData& data, IQuestHost& host, TaskKind kind)
      : CountingTask(data, host, kind, {EventKeys::startBattle}) {}
  float GetProgress() const override { return 0; }
  std::unique_ptr<IQuestExternalAction> MakeSourceAction() const override { return nullptr; }

 private:
  bool Advance(const QuestEvent& event) override;
  TriggerTaskResult Verdict() const override { return SuccessIf(control < target); }
};

enum MoneySource : uint32_t { kBattles = 1 << 0, kMine = 1 << 1 };

// Gold or metal. It may have a fraction.
class CurrencyTask final : public CountingTask {
 public:
  CurrencyTask(const TriggerData& data, IQuestHost& host, TaskKind kind, CurrencyType currency,
               uint32_t sources);
  std::unique_ptr<IQuestExternalAction> MakeSourceAction() const override;

 private:
  bool Advance(const QuestEvent& event) override;
  std::optional<double> Number(const engine::Json& value) const override;
  std::string Label(Tally shown) const override { return PrettyLabel(shown); }
  void Write(engine::Json& node) const override;

  const CurrencyType currency;
  const uint32_t sources;
};

}  // namespace Tovaru::Game::Quests
