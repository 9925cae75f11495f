#pragma once
#include "game/api/names.h"

// Bonuses that the player chooses in the middle of a battle. No battle offers them: their group is not in the
// schedule.
namespace Tovaru::Game {

struct RewardBonus;

// The panel that lets him choose. Found in "core".
class IBonusContainer {
 public:
  virtual ~IBonusContainer() = default;
  virtual void ShowBonus(std::vector<const RewardBonus*> choices, World& world) = 0;
};

namespace Components {

struct CheckBonusTag {};  // offers are looked for in every frame in which an entity carries this

// What he chose, on a battle entity of its own, which goes once it is applied. Currencies are not applied.
struct BonusReward {
  const RewardBonus* reward = nullptr;
};

}  // namespace Components

namespace Systems {
void CreateBonusSystem(SystemGroup& group);  // adds its systems
}

}  // namespace Tovaru::Game
