/*
 * Puts the look of one chest under a root and spawns the looks of a chest's rewards in a row.
 * Looks are found by name in the event's view configuration, by clan place or by reward type, and
 * an empty name spawns nothing. In landscape the row then settles its scroll position at the end
 * of the frame.
 */
#include "clans/events_ui/parts/chest_views.h"

#include "clans/widgets/clan_screens.h"
#include "engine/core/wait.h"
#include "engine/ui/layout.h"

namespace Tovaru::Clans {

void ShowChestView(engine::Object& root, const VersusEventViewConfig& views, const VersusChest* chest) {
  for (auto* earlier : root.AllBelow<VersusEventChestViewController>(true)) earlier->GetObject().Destroy();
  const std::string look = chest ? views.chestObjects.Find(chest->ClanPlace) : "";
  // A null chest also ends here, with the root already cleared, so the dereference below is valid.
  if (look.empty()) return;
  engine::Object& view = engine::Instantiate(look, &root);
  view.Rect().Fill();
  view.Get<VersusEventChestViewController>().Initialize(*chest);
}

void VersusEventAwardsSpawnController::Initialize(const VersusEventViewConfig& views,
                                                  const VersusChest& chest) {
  for (const auto& reward : chest.Rewards) {
    const std::string look = views.awards.Find(reward->Type());
    if (!look.empty())
      engine::Instantiate(look, awardsRoot.Get()).Get<VersusEventBaseAwardObject>().SetData(*reward);
  }
  if (InLandscapeOrientation()) StartRoutine(FixStartPosition());
}

// A row that does not fit begins with its first reward.
engine::Routine VersusEventAwardsSpawnController::FixStartPosition() {
  co_await engine::EndOfFrame();
  // The widths compared next depend on the rewards just spawned, so the layout has to be done
  // first.
  engine::The<engine::ui::Layouts>().FinishNow(GetObject());
  if (scrollRect->Content()->Rect().Size().x > scrollRect->Rect().Size().x)
    scrollRect->SetNormalizedPosition({0, 1});
}

}  // namespace Tovaru::Clans
