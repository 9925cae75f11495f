#include "game/battle/ui/screen/battle_lookups.h"

#include "game/battle/combat/damage/death.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

const UnitPropertyView* FindPropertyView(const UnitPropertyKey& key) {
  return AssetConfig<UnitPropertiesConfig>().GetProperty(key);
}

void ShowPropertyIcon(engine::ui::Image& image, const UnitPropertyKey& key) {
  if (const UnitPropertyView* view = FindPropertyView(key)) ShowPicture(image, view->icon).Forget();
}

World& BattleWorld() { return DI::Need<Systems::IGameController>().GetWorld(); }

std::vector<Entity> LivingCastles() {
  using namespace Components;
  std::vector<Entity> living;
  for (Entity castle : Filter<MainCastleTag, PlayerTag, Health, Power, Skills>(BattleWorld())) {
    if (!castle.Has<DeadTag>()) living.push_back(castle);
  }
  return living;
}

}  // namespace Tovaru::Game
