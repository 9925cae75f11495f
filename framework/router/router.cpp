#include "framework/router/router.h"

#include "engine/core/wait.h"
#include "foundation/logger.h"
#include "framework/features/alerts_feature.h"
#include "framework/features/back_press_feature.h"
#include "framework/features/tqgc.h"
#include "framework/router/loading_screens.h"
#include "framework/router/router_controller.h"
#include "framework/router/router_keys.h"

namespace Tovaru::Managers::Router {

using engine::Task;
using engine::The;
using GameCore::TQGC;
using GameCore::Features::Alerts::AlertsFeature;
using GameCore::Features::BackPress::BackPressFeature;

namespace {

constexpr const char* kTag = "Router";

void LogSwitch(const char* name, bool state) {
  DebugUtils::Log(kTag, std::string(name) + (state ? " True" : " False"));
}

}  // namespace

class Router final : public IRouterStart {
 public:
  Task<> Init(const RouterConfig& initial) override {
    config = &initial;
    loadingScreens = std::make_unique<LoadingScreens>(initial);
    return Task<>::Done();
  }
  void PostInit() override {
    alerts = TQGC::GetFeature<AlertsFeature>();
    backPress = TQGC::GetFeature<BackPressFeature>();
  }

  const engine::Event<const RoutData&>& OnStartLoadRout() const override { return startLoad; }
  const engine::Observable<RoutRef>& CurrentRout() const override { return currentRout; }
  const engine::ReactiveList<RoutRef>& CurrentRouts() const override { return currentRouts; }
  bool IsLoadingActive() const override { return loadingScreens && loadingScreens->IsLoadingActive(); }
  bool IsOrderLoading() const override { return isOrderLoading; }

  void GoTo(RoutKey routKey, LoadingScreenKey loadingScreenKey, bool isFirstRout, RoutArgs routArgs) override {
    GoToAsync(std::move(routKey), std::move(loadingScreenKey), isFirstRout, std::move(routArgs)).Forget();
  }
  Task<RoutRef> GoToAsync(RoutKey, LoadingScreenKey, bool isFirstRout, RoutArgs) override;
  void GoBack() override;

  Task<bool> LoadScene(SceneKey sceneKey, LoadSceneMode mode) override;
  Task<bool> LoadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey, LoadSceneMode mode) override;
  Task<> ReloadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey, LoadSceneMode mode) override;
  Task<> UnloadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey) override;

  Task<> ShowLoadingScreen(LoadingScreenKey screenKey, bool useAnimation) override {
    return loadingScreens->Show(std::move(screenKey), useAnimation);
  }
  Task<> HideLoadingScreen(LoadingScreenKey key) override { return loadingScreens->Hide(std::move(key)); }
  Task<> CancelLoadingScreen() override { return loadingScreens->Cancel(); }

  void SetUserControlState(bool state) override {
    if (controller) controller->SetUserControlState(state);
  }
  void SetBackPressState(bool state) override {
    LogSwitch("SetBackPressState", state);
    backPressOn = state;
  }
  void SetTutorialBackPressState(bool state) override {
    LogSwitch("SetTutorialBackPressState", state);
    tutorialBackPressOn = state;
  }
  void SetDisableBackPressState(bool state) override {
    LogSwitch("SetDisableBackPressState", state);
    disableBackPress = state;
  }
  void SetRoutsViewState(bool state) override;

 protected:
  const std::any* FindRoutArg(const std::string& argKey) const override {
    auto at = args.find(argKey);
    return at == args.end() ? nullptr : &at->second;
  }

 private:
  Task<RoutRef> GoToLocalAsync(RoutKey routKey, LoadingScreenKey loadingScreenKey, bool isFirstRout, RoutArgs routArgs);
  Task<RoutRef> Open(RoutKey routKey, bool isFirstRout);
  Task<> CheckController();
  void ClearRouts();
  void ForgetRouts();
  RoutRef LeaveTop();
  void AddArgData(const RoutKey& routKey, const RoutArgs& routArgs);
  void RemoveArgData(const RoutKey& routKey);
  void ReSubscribeBackPress();
  bool OnBackPress();
  void ShowExitAlert();

  engine::Subscription offered = DI::Offer<IRouter>(this);
  const RouterConfig* config = nullptr;
  std::unique_ptr<LoadingScreens> loadingScreens;
  engine::Ref<AlertsFeature> alerts;
  engine::Ref<BackPressFeature> backPress;
  engine::Subscription backPresses;
  std::unique_ptr<AddressableSceneObject> controllerAsset;
  engine::Ref<RouterController> controller;

  std::vector<RoutRef> history;  // the current screen first; one may be in it more than once
  engine::ReactiveList<RoutRef> currentRouts;
  engine::Property<RoutRef> currentRout;
  engine::EventSource<const RoutData&> startLoad;
  bool routsViewState = true;

  std::unordered_map<std::string, std::any> args;
  std::unordered_map<RoutKey, std::vector<std::string>> argNames;

  std::map<SceneKey, std::unique_ptr<AddressableSceneAsset>> scenes;

  // The queue: navigations take a ticket and wait for their turn.
  int64_t counterTaskAll = 0, counterTask = 0;
  bool isRunning = false;
  RoutKey currentLoadRoutKey;
  bool isOrderLoading = false;

  bool exitAlertOpen = false;
  bool backPressOn = false;
  bool tutorialBackPressOn = false;  // the tutorial opens this gate
  bool disableBackPress = false;
};

// ---- Navigation ----

Task<RoutRef> Router::GoToAsync(RoutKey routKey, LoadingScreenKey loadingScreenKey, bool isFirstRout,
                                RoutArgs routArgs) {
  isOrderLoading = true;
  if (currentLoadRoutKey.Equals(routKey)) {
    DebugUtils::Error(kTag, "двойной переход на экран routKey =" + routKey.Text());
    co_return RoutRef();
  }
  const int64_t ticket = counterTaskAll++;
  co_await engine::Until([this, ticket] { return ticket == counterTask && !isRunning; });
  isRunning = true;
  currentLoadRoutKey = routKey;
  RoutRef opened;
  std::exception_ptr error;
  try {
    Task<RoutRef> going = GoToLocalAsync(routKey, loadingScreenKey, isFirstRout, std::move(routArgs));
    opened = co_await going;
  } catch (...) {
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
  SetDisableBackPressState(true);
  SetBackPressState(false);
  RoutRef opened;
  std::exception_ptr error;
  try {
    Task<> covering = ShowLoadingScreen(loadingScreenKey, true);
    co_await covering;
    AddArgData(routKey, routArgs);
    Task<RoutRef> opening = Open(routKey, isFirstRout);
    opened = co_await opening;
  } catch (...) {
    error = std::current_exception();
  }
  if (opened) {
    currentRout.SetAndNotify(opened);
  } else {
    RemoveArgData(routKey);
  }
  // Whatever happened, the player can see and go back again.
  Task<> uncovering = HideLoadingScreen(loadingScreenKey);
  co_await uncovering;
  ReSubscribeBackPress();
  SetBackPressState(true);
  SetDisableBackPressState(false);
  if (!error) co_return opened;
  if (isFirstRout && alerts) {  // all other screens are gone already
    AddInitErrorAlert(*alerts, [this, routKey, loadingScreenKey, routArgs] { GoTo(routKey, loadingScreenKey, true, routArgs); });
  }
  std::rethrow_exception(error);
}

Task<> Router::CheckController() {
  if (controller) co_return;
  controllerAsset = std::make_unique<AddressableSceneObject>(config->RouterControllerAsset());
  Task<engine::Ref<engine::Object>> loading = controllerAsset->LoadAsync();
  engine::Ref<engine::Object> object = co_await loading;
  object->SetName("--- Router Controller ---");
  controller = &object->Get<RouterController>();
  controller->SetBufferData(config->RoutBuffer());
  controller->SetKeeper([this](const RoutContainer& container) {
    return std::any_of(history.begin(), history.end(), [&](const RoutRef& each) { return each == &container; });
  });
}

Task<RoutRef> Router::Open(RoutKey routKey, bool isFirstRout) {
  if (routKey.IsEmpty()) throw std::invalid_argument("A screen was asked for without its key");
  Task<> checking = CheckController();
  co_await checking;
  if (isFirstRout) ClearRouts();
  const RoutData* data = config->GetRout(routKey);
  if (!data) throw std::out_of_range("There is no screen \"" + routKey.Text() + "\"");
  const int32_t sortOrder = config->GetRoutSortOrder(*data) + int32_t(history.size());
  startLoad.Raise(*data);
  Task<RoutRef> getting = controller->GetOrCreateContainer(routKey, *data, sortOrder);
  const RoutRef container = co_await getting;
  container->SetLoadStatus(true);
  container->ClearDisp();
  container->SetRoutData(*data);
  Task<> init = container->Init();
  co_await init;
  if (!container) throw engine::Cancelled();
  if (!routsViewState) container->Hide();
  container->Show();
  Task<> postInit = container->PostInit();
  co_await postInit;
  if (!container) throw engine::Cancelled();

  if (!history.empty() && data->hidePrevRout) {
    // The same screen may be opened over itself: then there is nothing to hide.
    if (history.front() && !(history.front() == container)) history.front()->Hide();
    if (!currentRouts.IsEmpty()) currentRouts.RemoveAt(0);
  }
  history.insert(history.begin(), container);
  currentRouts.Insert(0, container);
  if (data->overrideSortOrder) container->SetSortOrder(data->sortOrder);
  co_return container;
}

void Router::ClearRouts() {
  for (const RoutRef& container : std::vector(history)) {
    if (!container) continue;
    container->Hide();
    container->SetLoadStatus(false);
  }
  history.clear();
  currentRouts.Clear();
}

void Router::GoBack() {
  if (const RoutRef current = currentRout.Get()) RemoveArgData(current->Data()->identifier);
  currentRout.SetAndNotify(LeaveTop());
}

RoutRef Router::LeaveTop() {
  DebugUtils::Log(kTag, "StartBack");
  const RoutRef top = history.empty() ? RoutRef() : history.front();
  if (!top) return {};
  top->RequestBack();
  if (history.empty()) return {};
  history.erase(history.begin());
  if (!currentRouts.IsEmpty()) currentRouts.RemoveAt(0);
  const RoutRef next = history.empty() ? RoutRef() : history.front();
  DebugUtils::Log(kTag, "current " + (next ? next->GetObject().Name() : std::string()));
  if (!next) return {};
  startLoad.Raise(*next->Data());
  next->Show();
  if (top && !(top == next)) {
    top->Hide();
    top->SetLoadStatus(false);
  }
  const auto& seen = currentRouts.Items();
  if (std::find(seen.begin(), seen.end(), next) == seen.end()) currentRouts.Insert(0, next);
  return next;
}

void Router::SetRoutsViewState(bool state) {
  routsViewState = state;
  for (const RoutRef& container : std::vector(history)) {
    if (!container || container->Data()->hidePrevRout) return;
    state ? container->Show() : container->Hide();
  }
}

// ---- Arguments ----

void Router::AddArgData(const RoutKey& routKey, const RoutArgs& routArgs) {
  RemoveArgData(routKey);
  auto& names = argNames[routKey];
  for (const auto& [name, value] : routArgs) {
    args[name] = value;
    names.push_back(name);
  }
}

void Router::RemoveArgData(const RoutKey& routKey) {
  auto at = argNames.find(routKey);
  if (at == argNames.end()) return;
  for (const std::string& name : at->second) args.erase(name);
  argNames.erase(at);
}

// ---- Scenes ----

// The screens go, and with them whatever remembers them.
void Router::ForgetRouts() {
  history.clear();
  currentRouts.Clear();
  currentRout.SetAndNotify({});
}

Task<bool> Router::LoadScene(SceneKey sceneKey, LoadSceneMode mode) {
  if (mode == LoadSceneMode::Single) {
    ForgetRouts();
    controllerAsset = nullptr;
    controller = nullptr;
  }
  const SceneData* data = config->GetScene(sceneKey);
  if (!data || scenes.count(sceneKey)) co_return false;
  auto asset = std::make_unique<AddressableSceneAsset>(data->sceneAsset);
  asset->SetLoadSceneMode(mode);
  Task<engine::Ref<engine::Scene>> loading = asset->LoadAsync();
  engine::Ref<engine::Scene> scene = co_await loading;
  scenes[sceneKey] = std::move(asset);
  if (data->isMain && scene) The<engine::Scenes>().SetActive(*scene);
  co_return true;
}

Task<bool> Router::LoadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey, LoadSceneMode mode) {
  Task<> covering = ShowLoadingScreen(loadingScreenKey, true);
  co_await covering;
  Task<bool> loading = LoadScene(sceneKey, mode);
  const bool loaded = co_await loading;
  if (loaded) {
    Task<RoutRef> going = GoToAsync(config->GetScene(sceneKey)->startRoutKey, {}, true, {});
    co_await going;
  }
  Task<> uncovering = HideLoadingScreen({});
  co_await uncovering;
  co_return loaded;
}

Task<> Router::ReloadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey, LoadSceneMode mode) {
  Task<> covering = ShowLoadingScreen(loadingScreenKey, true);
  co_await covering;
  scenes.erase(sceneKey);
  Task<bool> loading = LoadScene(sceneKey, mode);
  co_await loading;
  Task<> uncovering = HideLoadingScreen({});
  co_await uncovering;
}

Task<> Router::UnloadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey) {
  Task<> covering = ShowLoadingScreen(loadingScreenKey, true);
  co_await covering;
  ForgetRouts();
  if (controller) controller->UnloadRouts();
  scenes.erase(sceneKey);
  Task<> uncovering = HideLoadingScreen({});
  co_await uncovering;
}

// ---- Back presses ----

// As the newest listener the router is asked before everybody who came earlier.
void Router::ReSubscribeBackPress() {
  if (backPress) backPresses = backPress->AddListener([this] { return OnBackPress(); });
}

bool Router::OnBackPress() {
  if (!tutorialBackPressOn || exitAlertOpen || disableBackPress) return true;
  if (!backPressOn) {
    ShowExitAlert();
    return true;
  }
  const RoutRef current = currentRout.Get();
  if (!current) return false;
  current->RequestBack();
  return true;
}

void Router::ShowExitAlert() {
  exitAlertOpen = true;
  if (alerts) AddExitAlert(*alerts, [] { TQGC::Quit(); }, [this] { exitAlertOpen = false; });
}

std::unique_ptr<IRouterStart> IRouterStart::Make() { return std::make_unique<Router>(); }

void DeclareRouter() {
  auto& types = The<engine::ComponentTypes>();
  types.Add<RouterController>("RouterController");
  types.Add<LoadingScreenContainer>("LoadingScreenContainer");
  The<engine::TypeTable<Providers::Configs::BaseConfig>>().Add<RouterConfig>("RouterConfig");
}

}  // namespace Tovaru::Managers::Router
