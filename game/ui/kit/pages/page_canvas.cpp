#include "game/ui/kit/pages/page_canvas.h"

#include "game/api/routes.h"
#include "game/api/sound.h"
#include "game/ui/kit/currencies/currency_container.h"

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

// A chest that no screen is going to show must not hold the bars for ever.
void PageCanvas::OnLateFrame() {
  if (CurrencyContainer::IsBlocked() && router->CurrentRout().Get() == this && !router->IsOrderLoading())
    CurrencyContainer::SetBlockUpdate(false);
}

void PageCanvas::PlaySfx(const SfxKey& key) {
  if (const LazyInject<ISfxManager> sounds; sounds) sounds->Play(key);
}

}  // namespace Tovaru::Game
