#pragma once
#include "engine/data/fields.h"

namespace Tovaru::Game {

// Who may see the extra lines that some battle actions write.
class IMainConfig {
 public:
  virtual ~IMainConfig() = default;
  virtual bool DebugMode() const = 0;
};

// How the rewarding dogs come into battles, from the configuration file of the battle rewards.
struct DogMopsData {
  std::optional<std::vector<int32_t>> locations;  // where they come
  std::optional<std::vector<int32_t>> waves;
  int32_t chance = 0;  // per cent
  int32_t count = 0;
  float castleHealthThreshold = 0;  // a fraction
  float castleHealthAddChance = 0;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("locations", self.locations);
    field("waves", self.waves);
    field("chance", self.chance);
    field("count", self.count);
    field("castle_health_threashold", self.castleHealthThreshold);
    field("caslte_health_add_chance", self.castleHealthAddChance);
  }
};

class IBattleRewardConfig {
 public:
  virtual ~IBattleRewardConfig() = default;
  virtual const DogMopsData* DogMops() const = 0;  // none when the file has no such section
};

}  // namespace Tovaru::Game
