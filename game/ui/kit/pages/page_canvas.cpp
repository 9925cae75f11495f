#include "game/ui/kit/pages/page_canvas.h"

#include "framework/alerts/alerts_feature.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/routes.h"
#include "game/api/sound.h"
#include "game/core/features.h"
#include "game/meta/offers/offers_manager.h"
#include "game/ui/kit/currencies/currency_container.h"
#include "game/ui/kit/rewards/chest_screen.h"

namespace Tovaru::Game {

engine::Task<> PageCanvas::Init() {
  const engine::Task<> screen = UICanvas::Init();
  hubContainer->InjectActivation(disp);
  return screen;
}

void PageCanvas::GoBack() {
  using namespace Managers::Router;
  if (IsGoingBack() || IsTutorialActive()) return;
  wayHome = router->GoToAsync(RoutKeys::Hub::hubBattlePage, LoadingScreenKeys::loading, true);
}

void PageCanvas::OnLateFrame() {
  if (router->CurrentRout().Get() != this || router->IsOrderLoading() || router->IsLoadingActive()) return;
  // Here, as the purchase of an offer may end on any screen, and in a later run.
  const auto chest = offers && !IsTutorialActive() ? offers->TakeUnseenChest() : std::nullopt;
  if (chest) return OpenChestScreen(*chest);
  // A chest that no screen is going to show must not hold the bars for ever.
  if (CurrencyContainer::IsBlocked()) CurrencyContainer::SetBlockUpdate(false);
}

void PageCanvas::PlaySfx(const SfxKey& key) {
  if (const LazyInject<ISfxManager> sounds; sounds) sounds->Play(key);
}

bool IsUncovered() {
  const auto* screens = GameCore::Features::Screens::CoreScreens();
  const auto* alerts = FindFeature<GameCore::Features::Alerts::AlertsFeature>();
  return !(screens && screens->IsAnyPanelOpened()) && !(alerts && alerts->IsHasAnyAlert());
}

}  // namespace Tovaru::Game
