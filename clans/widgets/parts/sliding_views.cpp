/*
 * Moves sheets, edge marks and foldable blocks with tweens. The components keep the wanted state
 * in a flag; a new request stops the motion under way before its own begins, and what is switched
 * on or off at the end follows the flag as it is by then. The sheet also waits for the end of the
 * frame before it moves, since its place under the screen depends on the height of its content.
 */
#include "clans/widgets/parts/sliding_views.h"

#include "engine/ui/ui_tweens.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/core/tqgc.h"

using engine::Tween;
using engine::Vec2;
using engine::ui::LayoutElement;

namespace Tovaru::Clans {

// ---- The sheet ----

void BottomPanelController::OnCreated() {
  contentCanvasGroup->SetAlpha(0);
  if (backgroundCanvasGroup) backgroundCanvasGroup->SetAlpha(0);
  for (const auto& button : closeButtons) bag += button->OnClick().Subscribe([this] { ClosePanel(); });
}

// It may have been closed as it was switched off.
void BottomPanelController::OnActivated() {
  // A close while inactive returns before the routine starts, so the content has kept its alpha;
  // that shows that the closing move has yet to run.
  if (!panelIsOpen && contentCanvasGroup->Alpha() > 0) StartRoutine(MoveAfterLayout());
}

void BottomPanelController::OpenPanel(Block<> whenClosed) {
  if (std::exchange(panelIsOpen, true)) return;
  onClose = std::move(whenClosed);
  move.Kill();  // or a closing that is under way would switch it off
  panelRoot->SetActive(true);
  if (auto* backPress = FindThe<GameCore::Features::BackPress::BackPressFeature>())
    backKey = backPress->AddListener([this] { return IsActive() && (ClosePanel(), true); });
  if (!IsActive()) return;
  StopRoutines();
  StartRoutine(MoveAfterLayout());
}

void BottomPanelController::ClosePanel() {
  if (!std::exchange(panelIsOpen, false)) return;
  backKey.End();
  // The callback is taken out before it is called, as it may open the panel again with a new one.
  // In that case panelIsOpen is true once more and the closing move is left out.
  DelegateUtils::SafeInvoke(std::exchange(onClose, nullptr));
  if (panelIsOpen || !IsActive()) return;
  StopRoutines();
  StartRoutine(MoveAfterLayout());
}

engine::Routine BottomPanelController::MoveAfterLayout() {
  co_await engine::EndOfFrame();
  const bool opens = panelIsOpen;
  // Content 400 high starts at y -400 and rises to 0; a closing one moves from wherever it is to
  // -400.
  if (opens) panelContent->Rect().SetAnchoredPosition(PositionUnderScreen());
  move.Kill();
  engine::Sequence steps;
  steps.Append(Tween::MoveAnchored(*panelContent, opens ? Vec2() : PositionUnderScreen(), transitionTime));
  for (const auto& group : {contentCanvasGroup, backgroundCanvasGroup}) {
    if (group) steps.Join(engine::ui::Fade(*group, opens ? 1 : 0, transitionTime));
  }
  if (layoutElement) {
    const Vec2 size{layoutElement->Preferred().x, opens ? openedHeight : closedHeight};
    steps.Join(Tween::Change(*layoutElement, &LayoutElement::Preferred, &LayoutElement::SetPreferred, size,
                             transitionTime));
  }
  move = steps.SetRealTime().SetTarget(*this).OnDone([this] { panelRoot->SetActive(panelIsOpen); });
  opens ? PostOpenPanelRoutine() : PostClosePanelRoutine();
}

// ---- Marks ----

void SlideMark(engine::Object& mark, bool in, bool force) {
  Tween::KillAll(mark);
  // A mark 60 wide goes out to x 60 and comes in to x 0.
  const Vec2 place{in ? 0 : mark.Rect().Size().x, 0};
  if (force) return mark.Rect().SetAnchoredPosition(place);
  Tween::MoveAnchored(mark, place, 0.2f)
      .SetEase(in ? engine::Ease::OutQuad : engine::Ease::InQuad)
      .SetRealTime();
}

void EdgeAnchoredMark::Slide(bool in, bool force) {
  // OwnRowMarks calls Show or Hide on both marks each frame; this return keeps an unchanged mark
  // from starting its slide anew.
  if (std::exchange(showed, in) == in && !force) return;
  slide.Kill();
  const float height = Rect().SizeDelta().y;
  const Vec2 place = in ? Vec2() : Vec2{Rect().AnchoredPosition().x, anchoredToTop ? height : -height};
  // A mark is switched on before it slides in. One that slides out stays on until the tween ends,
  // or its way out would not be seen.
  if (in || force) GetObject().SetActive(in);
  if (force) {
    Rect().SetAnchoredPosition(place);
    return progressed.Raise(in ? 1 : 0);
  }
  slide = Tween::MoveAnchored(GetObject(), place, 0.2f).SetRealTime();
  slide.OnUpdate([this](float elapsed) { progressed.Raise(elapsed); }).OnDone([this] {
    GetObject().SetActive(showed);
  });
}

// ---- What rolls ----

void SimpleContentRolldown::ToggleRoll(bool force) {
  roll.Kill();
  opened = !opened;
  // The content's height is read next and sets the scale of the whole roll, so pending layout has
  // to be finished first.
  The<engine::ui::Layouts>().FinishNow(GetObject());
  const float height = contentRect->Rect().Size().y;
  auto shareOf = [height](float length) { return height > 0 ? length / height : 0; };
  auto show = [this, height](float share) {
    if (contentCanvasGroup) contentCanvasGroup->SetAlpha(std::min(share, 1.0f));
    contentRootLayoutElement->SetPreferred({contentRootLayoutElement->Preferred().x, height * share});
  };
  const float from = shareOf(std::max(0.0f, contentRootLayoutElement->Preferred().y));
  // Both ends are shares of the content's height: with content 200 high and a least height of 50,
  // the block rolls between 0.25 and 1.
  const float to = opened ? 1 : shareOf(std::max(0.0f, contentRootLayoutElement->Min().y));
  roll = Tween::Value(from, to, 0.2f, show).SetRealTime().SetTarget(*this).OnDone([this] {
    ended.Raise(opened);
  });
  if (force) roll.Complete();
}

void RollableItem::OnCreated() {
  if (rolldownButton) bag += rolldownButton->OnClick().Subscribe([this] { SetRollup(false, true); });
  if (rollupButton) bag += rollupButton->OnClick().Subscribe([this] { SetRollup(true, true); });
}

void RollableItem::SetRollup(bool isRollup, bool force) {
  if (std::exchange(isRolledUp, isRollup) == isRollup && !force) return;
  // The flag is stored before this because ShowButtons goes by it. The old tweens have to stop, or
  // an unfinished resize would pull against the new one.
  CancelTweenAnimations();
  isRollup ? RollUp() : RollDown();
}

void RollableItem::RollDown() {
  engine::ui::Fade(*rolldownCanvas, rollDownAlpha, 0.1f).SetRealTime().OnDone([this] { ShowButtons(); });
  Resize(engine::ui::WantedSizeOf(*content, engine::ui::Axis::Vertical).preferred);
}

void RollableItem::RollUp() {
  ShowButtons();
  // The two directions fade to opposite values: a rollDownAlpha of 0.2 leaves the canvas at 0.2
  // when unfolded and at 0.8 when folded.
  engine::ui::Fade(*rolldownCanvas, 1 - rollDownAlpha, 0.3f).SetDelay(0.15f).SetRealTime();
  Resize(unrolledHeight);
}

void RollableItem::CancelTweenAnimations() {
  if (layoutElement) Tween::KillAll(*layoutElement);
  if (rolldownCanvas) Tween::KillAll(*rolldownCanvas);
}

void RollableItem::ShowButtons() {
  if (rolldownButton) rolldownButton->GetObject().SetActive(isRolledUp);
  // Without switchButton the rollup button is left as it is, while the rolldown button still comes
  // and goes.
  if (rollupButton && switchButton) rollupButton->GetObject().SetActive(!isRolledUp);
}

void RollableItem::Resize(float height) {
  const Vec2 size{layoutElement->Min().x, height};
  Tween::Change(*layoutElement, &LayoutElement::Min, &LayoutElement::SetMin, size, 0.3f).SetRealTime();
}

}  // namespace Tovaru::Clans
