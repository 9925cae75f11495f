/*
 * Pairs each HealthBarColorKind with its name; a value added to the enum needs an entry here.
 */
#include "game/battle/combat/units/view.h"

namespace Tovaru::Game::Components {

engine::NameTable<HealthBarColorKind> EnumNames(HealthBarColorKind) {
  return {{"None", HealthBarColorKind::None}, {"Yellow", HealthBarColorKind::Yellow}};
}

}  // namespace Tovaru::Game::Components
