/*
 * Turns a pull or a wheel turn beyond the list's resting place into one refresh. The state stays
 * OnRefresh until the owner, told by the started event, calls FinishRefresh. The circle loader
 * locks the scroll view for that time and, once hidden, unlocks it and sends the content back to
 * rest.
 */
#include "clans/widgets/parts/pull_to_refresh.h"

using engine::ui::ScrollView;

namespace Tovaru::Clans {

void CirclePullToRefreshLoader::OnStarted() {
  bag += loader->OnHide().Subscribe([this] {
    Scroll().SetEnabled(true);
    Scroll().MoveTo({}, 0.2f);
  });
}

void CirclePullToRefreshLoader::SetRefreshReady(float value) {
  // Letting go during a refresh sends 0 here, which would blank the turning circle.
  if (!loader->IsWork()) loader->GetObject().Get<engine::ui::Graphic>().SetAlpha(value);
}

void CirclePullToRefreshLoader::OnStartRefresh() {
  loader->Show();
  Scroll().SetEnabled(false);
}

void PullToRefresh::OnStarted() {
  bag += GetObject().Get<ScrollView>().OnMoved().Subscribe([this](engine::Vec2) { Follow(); });
}

float PullToRefresh::Pulled() const {
  return GetObject().Get<ScrollView>().Content()->Rect().AnchoredPosition().y;
}

void PullToRefresh::Follow() {
  if (!pressed || state != RefreshState::Default) return;
  // With an offset of 75, a pull of 37.5 gives 0, 56.25 gives 0.5 and 75 gives 1.
  const float ready = reloadOffset > 0 ? 2 * Pulled() / reloadOffset - 1 : 0;
  if (Loader()) Loader()->SetRefreshReady(std::clamp(ready, 0.0f, 1.0f));
  if (Pulled() >= reloadOffset) Begin();
}

// The view glides after a notch, so the one that brings it to its end does not find it there yet.
void PullToRefresh::OnScroll(const engine::ui::PointerEvent& event) {
  const bool isBusy = state != RefreshState::Default || !GetObject().Get<ScrollView>().IsEnabled();
  if (!isBusy && event.wheel.y < 0 && Pulled() > -0.5f) Begin();
}

// The loader comes first: the owner may be done before it returns.
void PullToRefresh::Begin() {
  state = RefreshState::OnRefresh;
  if (Loader()) Loader()->OnStartRefresh();
  started.Raise();
}

void PullToRefresh::FinishRefresh() {
  if (!OnRefresh()) return;
  // While the pull is still held the state becomes Refreshed, which Follow ignores, so the same
  // pull cannot begin a second refresh; Release brings back Default.
  state = pressed ? RefreshState::Refreshed : RefreshState::Default;
  if (Loader()) Loader()->OnFinishRefresh();
}

void PullToRefresh::Release() {
  if (!std::exchange(pressed, false)) return;
  if (state == RefreshState::Refreshed) state = RefreshState::Default;
  if (Loader()) Loader()->SetRefreshReady(0);
}

}  // namespace Tovaru::Clans
