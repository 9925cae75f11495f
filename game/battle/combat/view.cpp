/*
 * Lists the names of the HealthBarColorKind values None and Yellow for the engine's name tables.
 */
#include "game/battle/combat/view.h"

namespace Tovaru::Game::Components {

engine::NameTable<HealthBarColorKind> EnumNames(HealthBarColorKind) {
  return {{"None", HealthBarColorKind::None}, {"Yellow", HealthBarColorKind::Yellow}};
}

}  // namespace Tovaru::Game::Components
