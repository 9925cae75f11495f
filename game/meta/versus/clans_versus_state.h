#pragma once
#include "clans/events/versus/game_module.h"
#include "game/core/configs/clans_versus_config.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

// A point of the map that clans fight over. It has no chest of its own, and only its waves are saved.
class VersusPointInfo final : public LocationInfo, public Clans::IVersusEventMapPoint {
 public:
  void Place(int32_t number, const VersusPointData& configured);

  int32_t Id() const override { return id; }  // its place on the map, from 1
  bool IsBossPoint() const override { return point->isBossPoint; }
  const std::string& Type() const override { return point->type; }
  double RestrictValue() const override { return point->restrictValue; }

  static void Fields(auto& self, auto& field) {
    field("wv_indx", self.currentWave);
    field("lst_psed_indx", self.lastPassedWave);
  }

 private:
  int32_t id = 0;
  const VersusPointData* point = nullptr;
};

// This game's map is always the same, so it only hands back what was saved.
class ClansVersusEventInfo final : public Clans::IVersusGeneratedEventState {
 public:
  engine::Json ToJson() const override { return data.IsNothing() ? engine::Json::Object() : data; }
  void FromJson(const engine::Json& saved) override { data = saved; }

 private:
  engine::Json data;
};

// How far the player has come on each point, and what he is doing there in this run.
class ClansVersusState final : public StateOf<ClansVersusState> {
 public:
  explicit ClansVersusState(const ClansVersusConfig& config) : config(config) {}
  std::string Key() const override { return "clans_versus"; }

  std::span<VersusPointInfo> Points() { return points.Placed(); }
  std::span<const VersusPointInfo> Points() const { return points.Placed(); }
  ClansVersusEventInfo& VersusInfo() { return versusInfo; }  // the event saves it

  const std::optional<std::string>& CurrentBattleId() const { return currentBattleId; }
  void StartBattle(std::string guid) { currentBattleId = std::move(guid); }
  void CompleteBattle() { currentBattleId.reset(); }
  bool ShowVersusMap() const { return showVersusMap; }  // the hub is to open it
  void SetShowMapState(bool isWanted) { showVersusMap = isWanted; }

  static void Fields(auto& self, auto& field) { field("loc_s", self.points); }

 protected:
  void AfterRead() override;

 private:
  const ClansVersusConfig& config;
  ByPlace<VersusPointInfo> points;
  ClansVersusEventInfo versusInfo;
  std::optional<std::string> currentBattleId;
  bool showVersusMap = false;
};

}  // namespace Tovaru::Game
