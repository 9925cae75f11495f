#pragma once
#include "engine/core/reactive.h"
#include "foundation/base/rout_args.h"
#include "framework/router/router_config.h"

namespace Tovaru::Managers::Router {

class RoutContainer;
using RoutRef = engine::Ref<RoutContainer>;

// Opens and closes every screen of the game:
//
//   router->GoTo(RoutKeys::Hub::quests);
//   router->GoTo(RoutKeys::Hub::offer, {}, false, {RoutArgKeys::Hub::Offer::offerId(offer.id)});
//
// Navigations run one at a time, in the order in which they were asked for.
class IRouter {
 public:
  virtual ~IRouter() = default;

  // A screen begins to open, or comes back.
  virtual const engine::Event<const RoutData&>& OnStartLoadRout() const = 0;
  virtual const engine::Observable<RoutRef>& CurrentRout() const = 0;  // told again after every navigation
  // Those seen together, topmost first.
  virtual const engine::ReactiveList<RoutRef>& CurrentRouts() const = 0;
  virtual bool IsLoadingActive() const = 0;
  virtual bool IsOrderLoading() const = 0;  // from the first request until the last one is done

  // isFirstRout: all earlier screens are left before it opens.
  virtual void GoTo(RoutKey routKey, LoadingScreenKey loadingScreenKey = {}, bool isFirstRout = false,
                    RoutArgs routArgs = {}) = 0;
  // None when the request was refused: that screen is opening already. Fails when it cannot be opened.
  virtual engine::Task<RoutRef> GoToAsync(RoutKey routKey, LoadingScreenKey loadingScreenKey = {},
                                          bool isFirstRout = false, RoutArgs routArgs = {}) = 0;
  // Both at once, also while others wait.
  virtual void GoBack() = 0;
  virtual void Leave(const RoutContainer& screen) = 0;  // goes back from this one, wherever it lies

  // With its start screen, behind a loading screen. False when there is no such scene, or it is there
  // already.
  virtual engine::Task<bool> LoadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey,
                                       LoadSceneMode mode) = 0;
  virtual engine::Task<> ReloadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey,
                                     LoadSceneMode mode) = 0;
  virtual engine::Task<> UnloadScene(SceneKey sceneKey, LoadingScreenKey loadingScreenKey) = 0;

  virtual engine::Task<> ShowLoadingScreen(LoadingScreenKey screenKey, bool useAnimation) = 0;
  // Without a key: the one shown last.
  virtual engine::Task<> HideLoadingScreen(LoadingScreenKey key = {}) = 0;
  virtual engine::Task<> CancelLoadingScreen() = 0;  // all of them, quickly

  // Its default value when the screen was opened without it.
  template <class T>
  T GetRoutArgData(const RoutArgKey<T>& argKey) const {
    const std::any* value = FindRoutArg(argKey.Name());
    return value ? std::any_cast<T>(*value) : T{};
  }

  // Until the token ends, the player can neither touch anything nor go back.
  [[nodiscard]] virtual engine::Subscription HoldInput() = 0;
  [[nodiscard]] virtual engine::Subscription HoldBackKey() = 0;  // that alone
  virtual void SetRoutsViewState(bool state) = 0;

 protected:
  virtual const std::any* FindRoutArg(const std::string& argKey) const = 0;
};

// Makes the router and registers it as IRouter in "core". Call Init, then PostInit once the features are
// ready.
class IRouterStart : public IRouter {
 public:
  static std::unique_ptr<IRouterStart> Make();
  virtual engine::Task<> Init(const RouterConfig& config) = 0;
  virtual void PostInit() = 0;
  virtual engine::Task<bool> LoadScene(SceneKey sceneKey, LoadSceneMode mode) = 0;  // the scene alone
  using IRouter::LoadScene;
};

void DeclareRouter();

}  // namespace Tovaru::Managers::Router
