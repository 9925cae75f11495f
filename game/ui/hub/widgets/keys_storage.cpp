/*
 * Shows how full the storage of keys is and counts down while it is full. The view is renewed when
 * the route changes or the countdown completes, and the game's tick drives the timer. The
 * subscriptions go into the page's bag and live as long as it does.
 */
#include "game/ui/hub/widgets/keys_storage.h"

#include "framework/router/router.h"
#include "framework/time/time_module.h"
#include "game/api/routes.h"
#include "game/api/time_manager.h"
#include "game/meta/shop/shop_state.h"

namespace Tovaru::Game {

using namespace Managers::Router;

namespace {

void OpenKeysAlert() { The<IRouter>().GoTo(RoutKeys::Hub::keysAlert, LoadingScreenKeys::loading); }

}  // namespace

void KeysStorageContainer::InitOnHome(engine::Bag& disp) {
  disp += infoButton->OnClick().Subscribe(OpenKeysAlert);
  disp += dailyTimer->OnComplete().Subscribe([this] { UpdateView(); });
  disp += The<ITimeManager>().OnTick().Subscribe([this](float) { dailyTimer->Tick(); });
  disp += The<IRouter>().CurrentRout().Subscribe([this](const RoutRef&) { UpdateView(); });
}

void KeysStorageContainer::UpdateView() const {
  const KeysStorageInfo& storage = The<ShopState>().KeysStorage();
  const int64_t now = The<Chronometer::TimeModule>().TotalTime();
  // Rounded up so the countdown does not end too early: at 100 with 10.2 seconds left it ends at
  // 111.
  const auto end = int64_t(std::ceil(double(now) + storage.DailyTimer()));
  // A countdown without time would complete at once, and lead back here.
  storage.IsFull() && end > now ? dailyTimer->StartTimer(now, end) : dailyTimer->StopTimer();
  storageContainer->SetActive(!storage.IsFull());
  storageText->SetText(engine::Format("{0}/{1}", storage.Count(), storage.Config().maxKeys));
  unlimitedContainer->SetActive(true);
  content->SetActive(false);
}

bool KeysStorageContainer::ShowKeysAlert() {
  KeysStorageInfo& storage = The<ShopState>().KeysStorage();
  if (!storage.IsFull() || storage.ShowFullAlert()) return false;
  // Set before the alert opens, so further calls return false for as long as the flag stands.
  storage.SetFullAlertState(true);
  OpenKeysAlert();
  return true;
}

}  // namespace Tovaru::Game
