/*
 * Tags the skills with the given id on the player's living main castles, all within the call, and
 * returns a task that is already done.
 */
#include "game/meta/tutorial/summon_mops_action.h"

#include "foundation/base/di.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/entities.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game {

engine::Task<> SummonMopsTutorialAction::Execute(bool) {
  using namespace Components;
  World& world = The<Systems::IGameController>().GetWorld();
  for (Entity castle : Filter<CastleTag, MainCastleTag, PlayerTag, Skills>(world)) {
    if (castle.Has<DeadTag>()) continue;
    castle.Get<Skills>().ForEach([this](Entity entity) {
      // An entity in the list may lack a Skill, and is then passed over.
      const auto* skill = entity.TryGet<Skill>();
      if (skill && skill->Id() == idSkillSummon) entity.Add<ExecuteTutorialTriggerTag>();
    });
  }
  return engine::Task<>::Done();
}

}  // namespace Tovaru::Game
