/*
 * Moves the player between screens and scenes. GoToAsync queues the navigations, GoToLocalAsync
 * wraps one of them in its loading screen, and Open prepares the container and puts it into
 * history. What is visible follows from history, newest first: ShowHistory stores it in
 * currentRouts, hides what dropped out and sets up again what came back. GoBack, Leave and Remove
 * change history and then call ShowHistory, directly or through TurnToTop. Scene work runs behind
 * a loading screen and makes the router forget screens that go with their scene.
 */
#include "framework/router/router.h"

#include "engine/core/hold.h"
#include "engine/core/log.h"
#include "engine/core/wait.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/core/tqgc.h"
#include "framework/router/loading_screens.h"
#include "framework/router/router_controller.h"

namespace Tovaru::Managers::Router {

using engine::Task;
using GameCore::TQGC;
using GameCore::Features::Alerts::AlertsFeature;
using GameCore::Features::BackPress::BackPressFeature;

namespace {

constexpr const char* kTag = "Router";

}  // namespace

class Router final : public IRouterStart {
 public:
  Task<> Init(const RouterConfig& initial) override {
    config = &initial;
    loadingScreens = std::make_unique<LoadingScreens>(initial);
    return Task<>::Done();
  }
  void PostInit() override {
    alerts = FindThe<AlertsFeature>();
    backPress = FindThe<BackPressFeature>();
  }

  const engine::Event<const RoutData&>& OnStartLoadRout() const override { return startLoad; }
  const engine::Observable<RoutRef>& CurrentRout() const override { return currentRout; }
  const engine::ReactiveList<RoutRef>& CurrentRouts() const override { return currentRouts; }
  bool IsLoadingActive() const override { return loadingScreens && loadingScreens->IsLoadingActive(); }
  bool IsOrderLoading() const override { return isOrderLoading; }

  void GoTo(RoutKey routKey, LoadingScreenKey loadingScreenKey, bool isFirstRout,
            RoutArgs routArgs) override {
    GoToAsync(std::move(routKey), std::move(loadingScreenKey), isFirstRout, std::move(routArgs)).Forget();
  }
  Task<RoutRef> GoToAsync(RoutKey, LoadingScreenKey, bool isFirstRout, RoutArgs) override;
  void GoBack() override;
  void Leave(const RoutContainer& screen) override;

  Task<bool> LoadScene(SceneKey sceneKey, LoadSceneMode mode) override;
  Task<bool> LoadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey, LoadSceneMode mode) override;
  Task<> ReloadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey, LoadSceneMode mode) override;
  Task<> UnloadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey) override;

  // This and the two below need Init to have run; IsLoadingActive copes without it.
  Task<> ShowLoadingScreen(LoadingScreenKey screenKey, bool useAnimation) override {
    return loadingScreens->Show(std::move(screenKey), useAnimation);
  }
  Task<> HideLoadingScreen(LoadingScreenKey key) override { return loadingScreens->Hide(std::move(key)); }
  Task<> CancelLoadingScreen() override { return loadingScreens->Cancel(); }

  engine::Subscription HoldInput() override { return input.Take(); }
  engine::Subscription HoldBackKey() override { return backKey.Take(); }
  void SetRoutsViewState(bool state) override;

 protected:
  const std::any* FindRoutArg(const std::string& argKey) const override;

 private:
  Task<RoutRef> GoToLocalAsync(RoutKey routKey, LoadingScreenKey loadingScreenKey, bool isFirstRout,
                               RoutArgs routArgs);
  Task<RoutRef> Open(RoutKey routKey, bool isFirstRout);
  Task<> OfferRetry(Block<> tryAgain, std::string reason);
  Task<> Uncover(LoadingScreenKey key);
  Task<> CheckController();
  void ClearRouts();
  void ForgetRouts();
  void Remove(const RoutRef& container);
  void PutAway(const RoutRef& container);
  bool IsSeen(const RoutRef& container) const;
  bool IsInHistory(const RoutRef& container) const;
  RoutRef Top() const { return history.empty() ? RoutRef() : history.front().screen; }
  void TurnToTop();
  void ShowHistory();
  Task<> ComeBack(RoutRef container);
  using SceneWork = Task<bool> (Router::*)(SceneKey, LoadSceneMode);
  Task<bool> BehindScreen(LoadingScreenKey key, SceneWork work, SceneKey sceneKey, LoadSceneMode mode);
  Task<bool> LoadAndEnter(SceneKey sceneKey, LoadSceneMode mode);
  Task<bool> Reload(SceneKey sceneKey, LoadSceneMode mode);
  Task<bool> Unload(SceneKey sceneKey, LoadSceneMode);
  void ListenToBackPresses();
  bool OnBackPress();

  engine::Subscription offered = DI::Offer<IRouter>(this);
  const RouterConfig* config = nullptr;
  std::unique_ptr<LoadingScreens> loadingScreens;
  engine::Ref<AlertsFeature> alerts;
  engine::Ref<BackPressFeature> backPress;
  engine::Subscription backPresses;
  std::unique_ptr<AddressableSceneObject> controllerAsset;
  engine::Ref<RouterController> controller;

  // One opening of a screen. The arguments stay with the visit and not with the screen, since one
  // container can stand in several visits.
  struct Visit {
    RoutKey key;
    RoutArgs args;
    RoutRef screen;
  };
  std::vector<Visit> history;  // the current screen first; one may be in it more than once
  Visit opening;               // on its way
  RoutRef leftLast;            // with nothing below: it can be seen until another one takes its place
  engine::ReactiveList<RoutRef> currentRouts;
  engine::Property<RoutRef> currentRout;
  engine::EventSource<const RoutData&> startLoad;
  bool routsViewState = true;
  bool isGoingBack = false;

  std::map<SceneKey, std::unique_ptr<AddressableSceneAsset>> scenes;

  // The queue: navigations take a ticket and wait for their turn.
  int64_t counterTaskAll = 0, counterTask = 0;
  bool isRunning = false;
  RoutKey currentLoadRoutKey;
  bool isOrderLoading = false;

  engine::Hold backKey;
  // Before there is a controller this does nothing; CheckController applies the state later.
  engine::Hold input{[this](bool isHeld) {
    if (controller) controller->SetUserControlState(!isHeld);
  }};
};

// ---- Navigation ----

Task<RoutRef> Router::GoToAsync(RoutKey routKey, LoadingScreenKey loadingScreenKey, bool isFirstRout,
                                RoutArgs routArgs) {
  isOrderLoading = true;
  if (currentLoadRoutKey.Equals(routKey)) {
    DebugUtils::Error(kTag, "двойной переход на экран routKey =" + routKey.Text());
    co_return RoutRef();
  }
  // Tickets are served in order. Two calls take 0 and 1; the second waits until the first has
  // raised counterTask to 1. After the second it is 2, equal to counterTaskAll, and isOrderLoading
  // drops. A screen's Init must not await a navigation to another screen, as that would wait for
  // the very turn Init belongs to.
  const int64_t ticket = counterTaskAll++;
  co_await engine::Until([this, ticket] { return ticket == counterTask && !isRunning; });
  isRunning = true;
  currentLoadRoutKey = routKey;
  RoutRef opened;
  // Kept until the queue has moved on; thrown straight away, it would leave isRunning set and
  // block everyone waiting.
  std::exception_ptr error;
  try {
    opened = co_await GoToLocalAsync(routKey, loadingScreenKey, isFirstRout, std::move(routArgs));
  } catch (const engine::Cancelled&) {
    error = std::current_exception();
  } catch (...) {
    engine::LogCaught("The way to the screen " + routKey.Text() + " failed");  // whoever waits may not tell
    error = std::current_exception();
  }
  currentLoadRoutKey = {};
  isRunning = false;
  if (++counterTask == counterTaskAll) isOrderLoading = false;
  if (error) std::rethrow_exception(error);
  co_return opened;
}

Task<RoutRef> Router::GoToLocalAsync(RoutKey routKey, LoadingScreenKey loadingScreenKey, bool isFirstRout,
                                     RoutArgs routArgs) {
  RoutRef opened;
  // C++ allows no co_await in a handler, so the error waits here until the loading screen has
  // gone.
  std::exception_ptr error;
  std::string reason;
  bool wasCancelled = false;
  try {
    co_await ShowLoadingScreen(loadingScreenKey, true);
    // FindRoutArg looks here first, so the new screen can read its arguments in Init, before its
    // visit is in history.
    opening = {routKey, routArgs};
    opened = co_await Open(routKey, isFirstRout);
  } catch (const std::exception& thrown) {
    error = std::current_exception();
    reason = thrown.what();
    wasCancelled = dynamic_cast<const engine::Cancelled*>(&thrown);
  }
  // Open has emptied it already if it succeeded; after an error these arguments must not answer
  // for a screen that never opened.
  opening = {};
  if (opened) {
    currentRout.SetAndNotify(opened);
  } else if (history.empty()) {
    currentRout.Set({});
  }
  // Whatever happened, the player can see and go back again.
  co_await Uncover(loadingScreenKey);
  ListenToBackPresses();
  if (!error) co_return opened;
  // A cancelled way offers no retry. The lambda holds copies, as the alert may call it long after
  // this coroutine has ended.
  if (!wasCancelled)
    OfferRetry([=, this] { GoTo(routKey, loadingScreenKey, isFirstRout, routArgs); }, reason).Forget();
  std::rethrow_exception(error);
}

// When nothing else can be seen, and whoever has failed to get there has not gone elsewhere instead.
Task<> Router::OfferRetry(Block<> tryAgain, std::string reason) {
  // GoToAsync lowers isOrderLoading only after the failed way has ended, so a check made at once
  // would still find it set.
  co_await engine::NextFrame();
  if (history.empty() && !isOrderLoading && alerts)
    AddInitErrorAlert(*alerts, std::move(tryAgain), 0, reason);
}

Task<> Router::Uncover(LoadingScreenKey key) {
  try {
    // A failure here is logged and goes no further, or it would take the place of the navigation's
    // own result or error.
    co_await HideLoadingScreen(key);
  } catch (const std::exception&) {
    engine::LogCaught("A loading screen does not go");
  }
}

Task<> Router::CheckController() {
  if (controller) co_return;
  controllerAsset = std::make_unique<AddressableSceneObject>(config->RouterControllerAsset());
  engine::Ref<engine::Object> object = co_await controllerAsset->LoadAsync();
  object->SetName("--- Router Controller ---");
  controller = &object->Get<RouterController>();
  // Input may have been held before there was a controller to tell.
  controller->SetUserControlState(!input.IsHeld());
  controller->SetBufferData(config->RoutBuffer());
  controller->SetKeeper([this](const RoutRef& container) { return IsInHistory(container); });
}

Task<RoutRef> Router::Open(RoutKey routKey, bool isFirstRout) {
  if (routKey.IsEmpty()) throw std::invalid_argument("A screen was asked for without its key");
  co_await CheckController();
  if (isFirstRout) ClearRouts();
  const RoutData* data = config->GetRout(routKey);
  if (!data) throw std::out_of_range("There is no screen \"" + routKey.Text() + "\"");
  startLoad.Raise(*data);
  const RoutRef container =
      co_await controller->GetOrCreateContainer(routKey, *data, int32_t(currentRouts.Size()));
  container->SetLoadStatus(true);
  // Cleared before Init, or the subscriptions of the last showing would double those that Init
  // makes.
  container->ClearDisp();
  container->SetRoutData(*data);
  try {
    co_await container->Init();
    // The screen may be destroyed while Init waits; Cancelled then ends the way without offering a
    // retry.
    if (!container) throw engine::Cancelled();
    if (!routsViewState) container->Hide();
    container->Show();
    co_await container->PostInit();
    if (!container) throw engine::Cancelled();
  } catch (...) {
    // Emptied before Remove, which may set up the screen below again: its Init would otherwise
    // find the arguments of the failed one first.
    opening = {};
    Remove(container);
    throw;
  }

  opening.screen = container;
  history.insert(history.begin(), std::exchange(opening, {}));
  // Entered by hand, so that ShowHistory finds it among those seen before. Otherwise it would take
  // the new screen for one that comes back and call its Init a second time.
  if (!IsSeen(container)) currentRouts.Insert(0, container);
  ShowHistory();
  // A pop-up leaves the screen that was left last visible behind it; a page or a first screen
  // takes its place. If that same screen has just been opened again, PutAway finds it in history
  // and does nothing.
  if (isFirstRout || data->hidePrevRout) PutAway(std::exchange(leftLast, {}));
  co_return container;
}

void Router::ClearRouts() {
  for (const Visit& visit : std::exchange(history, {})) {
    if (!visit.screen) continue;
    visit.screen->Hide();
    visit.screen->SetLoadStatus(false);
  }
  currentRouts.Clear();
}

// A screen that did not open listens to nothing any more, not even to back presses.
void Router::Remove(const RoutRef& container) {
  // Asked before the visits go, since Top changes with them. A new top has to be announced by
  // TurnToTop; otherwise only what is visible needs working out.
  const bool wasTop = Top() == container;
  std::erase_if(history, [&](const Visit& visit) { return visit.screen == container; });
  if (wasTop) {
    TurnToTop();
  } else {
    ShowHistory();
  }
  PutAway(container);
}

void Router::PutAway(const RoutRef& container) {
  // A screen with another visit in history is left alone; the last visit to go puts it away.
  if (!container || IsInHistory(container)) return;
  if (container->GetObject().IsSwitchedOn()) container->Hide();
  container->SetLoadStatus(false);
}

bool Router::IsSeen(const RoutRef& container) const {
  return std::ranges::find(currentRouts, container) != currentRouts.end();
}

bool Router::IsInHistory(const RoutRef& container) const {
  return std::ranges::find(history, container, &Visit::screen) != history.end();
}

void Router::GoBack() {
  if (isGoingBack) return;
  DebugUtils::Log(kTag, "StartBack");
  const RoutRef left = Top();
  if (left) {
    isGoingBack = true;  // its answer may be to go back, which is under way
    left->RequestBack();
    isGoingBack = false;
  }
  if (!history.empty()) history.erase(history.begin());
  if (left && history.empty()) {
    // With currentRouts emptied here, ShowHistory finds nothing to hide, and the last screen stays
    // visible until Open puts it away.
    leftLast = left;
    currentRouts.Clear();
  }
  TurnToTop();
  // It was visible before and still is, so ShowHistory did not set it up again.
  if (left && IsSeen(left)) ComeBack(left).Forget();  // it had been opened over itself, for something else
}

void Router::Leave(const RoutContainer& screen) {
  const auto visit = std::ranges::find_if(history, [&](const Visit& each) { return each.screen == &screen; });
  if (visit == history.end()) return;
  if (visit == history.begin()) return GoBack();
  const RoutRef container = visit->screen;
  history.erase(visit);
  ShowHistory();
  PutAway(container);
}

void Router::TurnToTop() {
  const RoutRef top = Top();
  DebugUtils::Log(kTag, "current " + (top ? top->GetObject().Name() : std::string()));
  if (top) {
    startLoad.Raise(*top->Data());
    top->Show();  // also when the screen above it had switched it off
  }
  ShowHistory();
  // Asked anew, since a screen that fails to come back during ShowHistory is removed, which can
  // change the top.
  currentRout.SetAndNotify(Top());
}

// What is seen follows from the history: its top, and below each pop-up what that was opened over.
void Router::ShowHistory() {
  std::vector<RoutRef> seen;
  // Take pop-up B over page A over page C, where A hides what is below it. The walk collects B and
  // A and stops, so B gets order 1 and A gets 0, and C is hidden if it was visible before.
  for (const Visit& visit : history) {
    if (!visit.screen) continue;
    if (std::ranges::find(seen, visit.screen) == seen.end()) seen.push_back(visit.screen);
    if (visit.screen->Data()->hidePrevRout) break;
  }
  auto order = int32_t(seen.size());  // however long the history is: panels lie above
  for (const RoutRef& each : seen) each->SetSortOrder(--order);
  // Copied before Reset, so that the loops can compare old with new: what has gone is hidden, what
  // has appeared is set up.
  const std::vector<RoutRef> before = currentRouts.Items();
  currentRouts.Reset(seen);
  for (const RoutRef& each : before) {
    if (!each || IsSeen(each)) continue;
    each->Hide();
    PutAway(each);
  }
  for (const RoutRef& each : seen) {
    if (std::ranges::find(before, each) == before.end()) ComeBack(each).Forget();
  }
}

// Hidden screens let go of what they show, so it is set up as when it opened.
Task<> Router::ComeBack(RoutRef container) {
  container->Show();
  container->SetLoadStatus(true);
  container->ClearDisp();
  try {
    co_await container->Init();
    if (!container) co_return;
    if (!IsSeen(container)) co_return container->OnHide();  // again, before it was ready
    co_await container->PostInit();
  } catch (const engine::Cancelled&) {
    // It has gone.
  } catch (...) {
    engine::LogCaught("The way back to a screen failed");
    // This turns to the screen below if there is one, so that the player is not left on one that
    // is half set up.
    Remove(container);
  }
}

void Router::SetRoutsViewState(bool state) {
  routsViewState = state;
  // Goes from the top down and ends at the first page, so only the pop-ups above it are touched.
  // The copy keeps the loop steady if showing or hiding changes the list.
  for (const RoutRef& container : std::vector(currentRouts.Items())) {
    if (!container || container->Data()->hidePrevRout) return;
    state ? container->Show() : container->Hide();
  }
}

// ---- Arguments ----

// Names are known to all, so a pop-up may ask for what the page below was opened with. What a screen was
// opened with before counts again once the player is back there.
const std::any* Router::FindRoutArg(const std::string& argKey) const {
  std::vector<const Visit*> visits{&opening};
  for (const Visit& visit : history) visits.push_back(&visit);
  for (auto visit = visits.begin(); visit != visits.end(); ++visit) {
    const auto isSameScreen = [&](const Visit* newer) { return newer->key == (*visit)->key; };
    // Say history holds a shop with "tab", then home, then an older shop with "tab" and "from".
    // Asked for "from", the newer shop and home lack it and the older shop is skipped, so the
    // answer is null. Once the newer shop is left, the older one answers.
    if (std::any_of(visits.begin(), visit, isSameScreen)) continue;
    const auto at = std::ranges::find((*visit)->args, argKey, &RoutArg::name);
    // Points into opening or history, so it lasts only as long as that visit does.
    if (at != (*visit)->args.end()) return &at->value;
  }
  return nullptr;
}

// ---- Scenes ----

// The screens go, and with them whatever remembers them.
void Router::ForgetRouts() {
  history.clear();
  currentRouts.Clear();
  currentRout.SetAndNotify({});
}

Task<bool> Router::LoadScene(SceneKey sceneKey, LoadSceneMode mode) {
  const SceneData* data = config->GetScene(sceneKey);
  if (!data) co_return false;
  if (auto known = scenes.find(sceneKey); known != scenes.end() && known->second->AssetExist())
    co_return false;
  // A single scene replaces the others, so the screens and their controller are dropped before the
  // load. CheckController makes a new controller on the next navigation.
  if (mode == LoadSceneMode::Single) {
    ForgetRouts();
    controllerAsset = nullptr;
    controller = nullptr;
  }
  auto asset = std::make_unique<AddressableSceneAsset>(data->sceneAsset);
  asset->SetLoadSceneMode(mode);
  engine::Ref<engine::Scene> scene = co_await asset->LoadAsync();
  // Entered only after the load, so a failed one leaves no new entry and can be tried again.
  scenes[sceneKey] = std::move(asset);
  if (data->isMain && scene) The<engine::Scenes>().SetActive(*scene);
  co_return true;
}

// The loading screen goes, also when the work fails.
Task<bool> Router::BehindScreen(LoadingScreenKey key, SceneWork work, SceneKey sceneKey, LoadSceneMode mode) {
  bool done = false;
  std::exception_ptr error;
  try {
    co_await ShowLoadingScreen(key, true);
    done = co_await (this->*work)(sceneKey, mode);
  } catch (...) {
    error = std::current_exception();
  }
  // An empty key means the loading screen shown last. If the navigation in LoadAndEnter has hidden
  // it already and no other is shown, nothing happens.
  co_await Uncover({});
  if (error) std::rethrow_exception(error);
  co_return done;
}

Task<bool> Router::LoadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey, LoadSceneMode mode) {
  return BehindScreen(loadingScreenKey, &Router::LoadAndEnter, sceneKey, mode);
}

Task<> Router::ReloadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey, LoadSceneMode mode) {
  co_await BehindScreen(loadingScreenKey, &Router::Reload, sceneKey, mode);
}

Task<> Router::UnloadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey) {
  co_await BehindScreen(loadingScreenKey, &Router::Unload, sceneKey, {});
}

Task<bool> Router::LoadAndEnter(SceneKey sceneKey, LoadSceneMode mode) {
  if (!co_await LoadScene(sceneKey, mode)) co_return false;
  // GetScene finds the data here, as LoadScene returns false without it. The start screen opens as
  // a first one, which clears the history, and takes its turn in the queue.
  co_await GoToAsync(config->GetScene(sceneKey)->startRoutKey, {}, true, {});
  co_return true;
}

Task<bool> Router::Reload(SceneKey sceneKey, LoadSceneMode mode) {
  // Erased first, or LoadScene would find the scene loaded and return false.
  scenes.erase(sceneKey);
  if (!controller) ForgetRouts();  // they stood in that scene
  return LoadScene(sceneKey, mode);
}

Task<bool> Router::Unload(SceneKey sceneKey, LoadSceneMode) {
  // Comes first, as the keeper answers from history and would still claim these screens during
  // UnloadRouts.
  ForgetRouts();
  if (controller) controller->UnloadRouts();
  scenes.erase(sceneKey);
  return Task<bool>::Done(true);
}

// ---- Back presses ----

// Panels and alerts lie over the screens, also those that opened before the latest screen did.
void Router::ListenToBackPresses() {
  if (backPress && !backPresses.IsActive())
    backPresses = backPress->AddLowestListener([this] { return OnBackPress(); });
}

bool Router::OnBackPress() {
  // Returning true swallows the press: nothing may leave a screen during a navigation, under a
  // hold or while the player is asked about leaving.
  if (isOrderLoading || input.IsHeld() || backKey.IsHeld() || backPress->IsAskingToLeave()) return true;
  const RoutRef current = currentRout.Get();
  if (!current) return false;
  // Only asks the screen to close; whether it goes is up to whoever listens to OnBack.
  current->RequestBack();
  return true;
}

std::unique_ptr<IRouterStart> IRouterStart::Make() { return std::make_unique<Router>(); }

void DeclareRouter() {
  auto& types = The<engine::ComponentTypes>();
  types.Add<RouterController>("RouterController");
  types.Add<LoadingScreenContainer>("LoadingScreenContainer");
  The<engine::TypeTable<Providers::Configs::BaseConfig>>().Add<RouterConfig>("RouterConfig");
}

}  // namespace Tovaru::Managers::Router
