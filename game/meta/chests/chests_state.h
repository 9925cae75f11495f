#pragma once
#include "game/core/configs/chests_config.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

// A chest that the player holds and has to wait for.
struct ChestInfo {
  std::string id;
  int64_t timeOpen = 0;  // game seconds

  bool IsReady() const;

  static void Fields(auto& self, auto& field) {
    field("id_chest", self.id);
    field("time_open", self.timeOpen);
  }
};

class ChestsState final : public StateOf<ChestsState> {
 public:
  explicit ChestsState(const ChestsConfig& config) : config(config) {}
  std::string Key() const override { return "chests_state"; }

  const ChestsConfig& Config() const { return config; }
  const std::vector<ChestInfo>& ChestsInfos() const { return chests; }  // the oldest first
  bool AddChest(const std::string& id);                                 // false for an unknown one
  bool RemoveChest(const std::string& id);                              // the first one that is ready

  static void Fields(auto& self, auto& field) { field("chests", self.chests); }

 private:
  const ChestsConfig& config;
  std::vector<ChestInfo> chests;
};

}  // namespace Tovaru::Game
