#include "game/ui/hub/home/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/hub/home/home_page.h"

namespace Tovaru::Game {

void DeclareHome() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<HomePage>("HomePage");
}

}  // namespace Tovaru::Game
