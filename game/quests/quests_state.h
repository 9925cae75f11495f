#pragma once
#include "engine/core/reactive.h"
#include "game/api/keys.h"
#include "game/core/configs/quests_config.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game::Quests {

class IQuestHost;
class LocationGates;
class Quest;
class QuestPeriod;

// All quests: made from the configuration when the save is read, and there for the whole run. What was saved
// for quests that are not configured is written back as it was, until their period ends. Found in "core".
class QuestsState final : public StateOf<QuestsState> {
 public:
  QuestsState();  // in the running game
  explicit QuestsState(std::unique_ptr<IQuestHost> host);
  ~QuestsState() override;
  std::string Key() const override { return "quests_stte"; }

  IQuestHost& Host() { return *host; }
  QuestPeriod& Period(QuestPeriodType type) { return *periods.at(size_t(type)); }
  std::span<Quest* const> QuestsByPeriod(QuestPeriodType type) const;  // also those that are not drawn
  std::span<Quest* const> QuestsByKey(const EventKey& key) const;      // those that listen to it, each once

  const engine::Observable<bool>& IsOpenByLocation() const;

  bool IsAvailableResetAds(QuestPeriodType type) const;
  // The last second in which it is refused.
  std::optional<int64_t> TimeResetByAds(QuestPeriodType type) const;
  void UpdateTimeResetByAds(QuestPeriodType type);
  void ForgetTimesResetByAds() { resetByAdsTimes.clear(); }

  static void Fields(auto& self, auto& field) { field("main", self.main); }

 private:
  // The quests of one entry of the configuration. They are saved together.
  struct QuestsInfo {
    std::string id;
    std::vector<std::unique_ptr<Quest>> quests;
  };

  void AfterRead() override;
  void BeforeWrite() override;
  void Build();
  void Load(const engine::Json& savedGroups);
  void ForgetEndedPeriods();
  engine::Json& SavedGroup(const std::string& id);

  std::unique_ptr<IQuestHost> host;
  const QuestsConfig* config = nullptr;
  std::unique_ptr<LocationGates> gates;
  std::vector<std::unique_ptr<QuestPeriod>> periods;
  std::vector<QuestsInfo> groups;
  std::unordered_map<EventKey, std::vector<Quest*>> questsByKeys;
  std::map<QuestPeriodType, int64_t> resetByAdsTimes;
  engine::Json main;
};

}  // namespace Tovaru::Game::Quests
