/*
 * Lets the player choose between hard and normal mode: both buttons lead to SetHardModeState,
 * which stores the choice in the story and shows the items that match.
 */
#include "game/ui/hub/modes/hard_mode_info.h"

#include "game/meta/story/storyline_state.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

void HardModeInfoCanvas::OnOpen() {
  StorylineState& story = The<ActivitiesState>().Storyline();
  story.SetShowHardModeState(true);
  disp += enable->OnClick().Subscribe([this] { SetHardModeState(true); });
  disp += disable->OnClick().Subscribe([this] { SetHardModeState(false); });
  // Stores the mode the story already has, to bring the items in line.
  SetHardModeState(story.IsHardMode());
}

void HardModeInfoCanvas::SetHardModeState(bool isActive) const {
  The<ActivitiesState>().Storyline().SetActiveState(isActive);
  for (const auto& item : hardModeItems) SetShown(item, isActive);
  for (const auto& item : normalModeItems) SetShown(item, !isActive);
}

}  // namespace Tovaru::Game
