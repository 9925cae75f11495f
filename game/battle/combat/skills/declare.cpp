/*
 * Gives the program one call that registers the skills' tasks and systems by name.
 */
#include "game/battle/combat/skills/declare.h"

namespace Tovaru::Game {

void DeclareSkills() {
  DeclareCooldown();
  DeclareBattleTriggers();
  DeclareSkillRecords();
  DeclareTriggers();
  DeclareLastingSkills();
  DeclareConditions();
  DeclareDestroyCondition();
}

}  // namespace Tovaru::Game
