/*
 * Registers the component classes of the quest screen with the engine's ComponentTypes, each under
 * a text name. The names are separate from the classes, so renaming a class does not change what
 * it is registered as.
 */
#include "game/ui/progression/quests/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/progression/quests/quest_item.h"
#include "game/ui/progression/quests/quests_canvas.h"

namespace Tovaru::Game {

void DeclareQuestsScreen() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<Quests::QuestsCanvas>("QuestsCanvas");
  types.Add<Quests::QuestControls>("QuestControls");
  types.Add<Quests::QuestsTabsContainer>("QuestsTabsContainer");
  // The one pair here whose name differs from its class.
  types.Add<Quests::SelectTabButton>("QuestsTabButton");
  types.Add<Quests::QuestsTabItem>("QuestsTabItem");
  types.Add<Quests::ScrollHandler>("ScrollHandler");
  types.Add<Quests::QuestsResetContainer>("QuestsResetContainer");
  types.Add<Quests::QuestTimerContainer>("QuestTimerContainer");
  types.Add<Quests::QuestItemContainer>("QuestItemContainer");
  types.Add<Quests::QuestItem>("QuestItem");
  types.Add<Quests::QuestProgressContainer>("QuestProgressContainer");
  types.Add<Quests::QuestTakeButton>("QuestTakeButton");
}

}  // namespace Tovaru::Game
