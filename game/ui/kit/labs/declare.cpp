/*
 * Registers the row of a laboratory, its two faces and the tab that lists the rows, each under its
 * class name.
 */
#include "game/ui/kit/labs/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/kit/labs/lab_tab.h"

namespace Tovaru::Game {

void DeclareLabTab() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<NotLearnLabItem>("NotLearnLabItem");
  types.Add<LearnLabItem>("LearnLabItem");
  types.Add<LabItem>("LabItem");
  types.Add<LabTabsContainer>("LabTabsContainer");
}

}  // namespace Tovaru::Game
