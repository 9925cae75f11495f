/*
 * Moves one page of a stack sideways, lets a swipe drag it, and looks after its button back to the
 * top and its overlays. Show, Hide and OnDrag share one slide and kill the one before, so each can
 * take over from where the container is. Requests to close go to the stack, which is reached
 * through Stack() because that gives null once the fragment has ended.
 */
#include "framework/ui/panels/fragment.h"

#include "engine/ui/ui_tweens.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/core/tqgc.h"
#include "framework/save/deals.h"
#include "framework/ui/panels/fragments_controller.h"

using engine::Ease;
using engine::Tween;
using engine::Vec2;

namespace Tovaru::GameCore::Features::Screens {

namespace {
constexpr float kMinScroll = 200;  // from here on the way back to the top is offered
constexpr float kCloseDragShare = 0.5f;
constexpr float kScrollToTopSeconds = 0.2f;
}  // namespace

void Fragment::OnStarted() {
  // One that slides out, or whose root is hidden, leaves the key to what the player sees.
  if (auto* backPress = FindThe<BackPress::BackPressFeature>())
    bag += backPress->AddListener([this] { return IsActive() && !isLeaving && ProcessBackPress(); });
  if (!scroll) return;
  bag += scroll->OnMoved().Subscribe(
      [this](Vec2) { SetCanScrollToTop(scroll->Content()->Rect().AnchoredPosition().y > kMinScroll); });
}

FragmentsController* Fragment::Stack() const { return HasEnded() ? nullptr : stack.Get(); }

// ---- Coming and going ----

Tween Fragment::Slide(Vec2 to, Ease ease) {
  // Two slides at once would both write the container's position.
  slide.Kill();
  return slide = Tween::MoveAnchored(*container, to, openCloseDuration).SetEase(ease).SetRealTime();
}

void Fragment::Show(bool moveToStartPosition) {
  // A drag by the full width puts the page just outside on the right; without it the page slides
  // back from where it is, as after a short swipe.
  if (moveToStartPosition) OnDrag(container->Rect().Size().x);
  Slide({}, Ease::OutQuad);
}

void Fragment::Hide(Block<> onHide) {
  const engine::RectTransform& rect = container->Rect();
  Slide({rect.Size().x, rect.AnchoredPosition().y}, Ease::InQuad).OnDone([onHide] {
    DelegateUtils::SafeInvoke(onHide);
  });
}

void Fragment::OnDrag(float delta) {
  slide.Kill();
  engine::RectTransform& rect = container->Rect();
  // At a width of 1000, a swipe of -40 stays at 0 and one of 1200 stops at 1000.
  rect.SetAnchoredPosition({std::max(0.0f, std::min(delta, rect.Size().x)), rect.AnchoredPosition().y});
}

void Fragment::OnEndDrag(float delta) {
  OnDrag(delta);
  // At a width of 1000 a swipe of 501 closes, while one of exactly 500 slides back.
  const bool isFarEnough = delta > GetObject().Rect().Size().x * kCloseDragShare;
  isFarEnough ? CloseRequest() : Show(false);
}

bool Fragment::ProcessBackPress() {
  CloseRequest();
  return true;
}

void Fragment::CloseRequest() {
  if (Stack()) stack->Close(this);
}

void Fragment::CloseAllRequest() {
  if (Stack()) stack->CloseAll();
}

// ---- Back to the top ----

void Fragment::SetScrollControl(ScrollButtonControl* button) {
  scrollControl = button;
  if (!button) return;
  // The button may be clicked after the fragment is gone, so the callback holds a reference it can
  // test instead of a bare this.
  button->SetClickCallback([self = engine::Ref<Fragment>(this)] {
    if (self) self->ScrollToTopRequest();
  });
  // Later updates come only when the state changes, so a new button has to be given the present
  // one here.
  UpdateScrollControl();
}

void Fragment::UpdateScrollControl() {
  if (scrollControl) canScrollToTop ? scrollControl->Show() : scrollControl->Hide();
}

void Fragment::SetCanScrollToTop(bool on) {
  if (std::exchange(canScrollToTop, on) != on) UpdateScrollControl();
}

void Fragment::ScrollToTopRequest() {
  // Also turns away a second request while the first still scrolls, since the view is disabled
  // until then.
  if (!scroll || !scroll->IsEnabled()) return;
  SetCanScrollToTop(false);
  // Stays off until OnScrollToTopFinished; an override that does not call the base must enable the
  // view itself.
  scroll->SetEnabled(false);
  engine::ui::Scroll(*scroll, {0, 1}, kScrollToTopSeconds).SetRealTime().SetTarget(*this).OnDone([this] {
    OnScrollToTopFinished();
  });
}

void Fragment::OnScrollToTopFinished() {
  if (scroll) scroll->SetEnabled(true);
}

// ---- Overlays ----

template <class Overlay>
Overlay* Fragment::Need(engine::Ref<Overlay>& overlay, const std::string& address) {
  // Created on first need and kept for the next time. It sits inside the container, so it slides
  // with the page; without a template the result is null and nothing is shown.
  if (!overlay && !address.empty()) overlay = engine::Instantiate(address, container.Get()).Find<Overlay>();
  return overlay.Get();
}

void Fragment::ShowLoader(const LoaderRequest& request) {
  if (error) error->Hide();  // the page tries again without being asked
  if (Stack() && Need(loader, stack->LoaderTemplate())) loader->ShowRequest(this, request);
}

void Fragment::HideLoader() {
  if (loader) loader->HideRequest(this);
}

void Fragment::ShowError(Block<> repeat, const std::string& titleKey, const std::string& messageKey) {
  if (Stack() && Need(error, stack->ErrorTemplate())) error->Show(std::move(repeat), titleKey, messageKey);
}

void Fragment::ShowError(Block<> repeat, const AsyncResult& failure) {
  ShowError(std::move(repeat), LocalizationKeys::ErrorCommonTitle,
            FailureKey(failure, LocalizationKeys::ErrorCommonDescription));
}

}  // namespace Tovaru::GameCore::Features::Screens
