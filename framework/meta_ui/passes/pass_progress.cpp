/*
 * Shows how far a pass has come, both as the points of the current level and as a line along the
 * stages. Inject stores the pass and the list and must come before UpdateViews, which reads them
 * through pointers. ProgressLineController hands both calls to its points view and to its base.
 */
#include "framework/meta_ui/passes/pass_progress.h"

namespace Tovaru::GameCore::Features::BattlePass {

void ProgressPointsController::Inject(const IBattlePassInstance& shown) {
  pass = &shown;
  ShowPassPicture(*pointsIcon, shown, &IBattlePassMainViewConfig::PointsIcon);
}

void ProgressPointsController::UpdateViews() {
  const int32_t needed = pass->CurrentCompletionPoints().value_or(1);
  bar.Fill(*smallProgressSlider, pass->ShareOfLevel(), animationTime);
  currentLevelText->SetText(std::to_string(std::min(pass->Level(), pass->StageCount())));
  pointsText->SetText(engine::Format("{0}/{1}", pass->IsComplete() ? needed : pass->Points(), needed));
}

float StageSpacing::FillOf(const IBattlePassInstance& pass, float lineLength) const {
  if (pass.IsComplete() || lineLength <= 0) return 1;
  // With the default sizes toFirst is 18 + 36 = 54 and step is 90. At level 3 with half of its
  // points, on a line of 540, the fill is (54 + 90 * 1.5) / 540 = 0.35.
  const float toFirst = sizeOffset + elementSize / 2, step = elementSize + elementsSpacingSize;
  if (pass.Level() <= 1) return toFirst * pass.ShareOfLevel() / lineLength;
  return (toFirst + step * (float(pass.Level() - 2) + pass.ShareOfLevel())) / lineLength;
}

void ProgressStageController::Inject(const IBattlePassInstance& shown, const Tracks::TrackList& stages) {
  pass = &shown;
  list = &stages;
}

void ProgressStageController::UpdateViews() { StartRoutine(FillAfterLayout()); }

engine::Routine ProgressStageController::FillAfterLayout() {
  // The length is read after the frame's layout, because a length still at zero would fill the
  // whole line.
  co_await engine::EndOfFrame();
  const float length = list->Along(GetObject().Rect().Size());
  line.Fill(GetObject().Get<engine::ui::Slider>(), spacing.FillOf(*pass, length), animationTime);
}

void ProgressLineController::Inject(const IBattlePassInstance& shown, const Tracks::TrackList& stages) {
  ProgressStageController::Inject(shown, stages);
  points->Inject(shown);
}

void ProgressLineController::UpdateViews() {
  points->UpdateViews();
  ProgressStageController::UpdateViews();
}

}  // namespace Tovaru::GameCore::Features::BattlePass
