/*
 * Slides the quests panel over the page behind it and out again, on a button, a back request or a
 * drag. Slides and drags both go through PlacePanel, which moves the panel and fades the two
 * layers together, so they cannot get out of step. Init starts the panel a full width away and
 * slides it in once the rewards config has loaded. OnHide gives the page behind its alpha back and
 * sets the hub moving again.
 */
#include "game/ui/progression/quests/quests_canvas.h"

#include "engine/data/translations.h"
#include "game/battle/ecs/game_systems.h"
#include "game/core/asset_config.h"
#include "game/meta/rewards/late_rewards.h"
#include "game/quests/quests_state.h"
#include "game/quests/view/events_config.h"

namespace Tovaru::Game::Quests {

namespace {

constexpr float kSlideSeconds = 0.3f, kMinScrollStep = 1;

void SetHubMoving(bool isMoving) {
  auto* game = FindThe<Systems::IGameController>();
  if (!game) return;
  game->SetPreBattleSystemsState(isMoving);
  game->SetBattleSystemsState(isMoving);
}

}  // namespace

engine::Task<> QuestsCanvas::Init() {
  const engine::Ref<QuestsCanvas> self = this;
  co_await UICanvas::Init();
  isClosing = false;
  const auto& seen = router->CurrentRouts();
  const auto behind = std::ranges::find_if(seen, [this](const auto& screen) { return screen != this; });
  if (behind != seen.end()) pageBehind = *behind;
  PlacePanel(Width());
  topContainer->Init(disp);
  Listen();

  co_await AssetConfig<EventsConfig>().rewardsConfig.Preload();
  // The canvas may be gone when the preload ends, so no member may be touched before this check.
  if (!self) co_return;
  if (const auto* state = FindThe<QuestsState>()) questsTabsContainer->Init(*state);
  SetHubMoving(false);
  SlideTo(0, engine::Ease::OutQuad);
}

void QuestsCanvas::Listen() {
  dispLocal.Clear();
  for (const auto* request : {&closeButton->OnClick(), &backButton->OnClick(), &OnBack()})
    disp += request->Subscribe([this] { GoBack(); });
  SetShown(scrollButton, false);
  // The measure is roughly in windows of the list, so the button appears about one window down.
  dispLocal += questsTabsContainer->OnScroll().Subscribe(
      [this](float measure) { SetShown(scrollButton, measure > kMinScrollStep); });
  dispLocal += scrollButton->OnClick().Subscribe([this] { questsTabsContainer->ScrollToTop(); });
  const auto& quests = The<QuestsManager>();
  // The bar here shows what a reset pays.
  for (const auto* reset : {&quests.OnResetQuests(), &quests.OnResetAdsQuests()})
    dispLocal += reset->Subscribe([](QuestPeriodType) { The<LateRewards>().ForgetMoney(); });
  dispLocal +=
      The<engine::Translations>().OnChanged().Subscribe([this] { questsTabsContainer->UpdateView(); });
}

void QuestsCanvas::GoBack() {
  // The flag swallows further requests while the panel is on its way out.
  if (IsGoingBack() || std::exchange(isClosing, true)) return;
  SlideTo(Width(), engine::Ease::InQuad).OnDone([this] {
    isClosing = false;
    if (router->CurrentRout().Get() == this) return UICanvas::GoBack();
    SlideTo(0, engine::Ease::OutQuad);  // something has opened above it meanwhile
  });
}

void QuestsCanvas::OnHide() {
  slide.Kill();
  // Emptying pageBehind here also keeps a later PlacePanel from fading that page again.
  if (const auto page = std::exchange(pageBehind, {})) page->CanvasGroup().SetAlpha(1);
  SetHubMoving(true);
  questsTabsContainer->Disable();
  dispLocal.Clear();
}

void QuestsCanvas::OnDrag(float delta) {
  slide.Kill();
  // A drag can catch a panel that is closing, and GoBack must then work again.
  isClosing = false;
  PlacePanel(std::clamp(delta, 0.0f, Width()));
}

void QuestsCanvas::OnEndDrag(float delta) {
  OnDrag(delta);
  // Past half the width the panel goes on out from where it was let go, otherwise it returns.
  if (delta > Width() * 0.5f) return GoBack();
  SlideTo(0, engine::Ease::OutQuad);
}

void QuestsCanvas::PlacePanel(float x) {
  container->Rect().SetAnchoredPosition({x, container->Rect().AnchoredPosition().y});
  // At rest the fader is full, and it stays so up to half the way. At three quarters it is 0.5 and
  // at the full width 0. The page behind gets the rest of 1.
  fader->SetAlpha(std::clamp(2 * (1 - x / Width()), 0.0f, 1.0f));
  if (pageBehind) pageBehind->CanvasGroup().SetAlpha(1 - fader->Alpha());
}

engine::Tween& QuestsCanvas::SlideTo(float x, engine::Ease ease) {
  slide.Kill();
  // Starting from the present position lets a new slide take over from a broken one or a drag
  // without a jump.
  slide = engine::Tween::Value(container->Rect().AnchoredPosition().x, x, kSlideSeconds,
                               [this](float at) { PlacePanel(at); });
  return slide.SetEase(ease).SetRealTime().SetTarget(*this);
}

float QuestControls::DeltaOf(const engine::ui::PointerEvent& event) const {
  // Both points are taken into the parent's units, since the panel's own space moves with the
  // drag. A finger 200 units to the right gives 100.
  const engine::Affine toUnits = GetObject().Parent()->ToWorld().Inverse();
  return (toUnits.Apply(event.point).x - toUnits.Apply(event.pressPoint).x) * 0.5f;
}

}  // namespace Tovaru::Game::Quests
