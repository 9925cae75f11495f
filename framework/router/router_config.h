#pragma once
#include "engine/ui/canvas.h"
#include "foundation/assets/addressable_asset.h"
#include "foundation/base/configs_provider.h"
#include "foundation/base/keys.h"

namespace Tovaru::Managers::Router {

inline const LoadingScreenKey kStartLoadingScreen = "start";  // the one that the root scene shows

// A screen that the router can open. Its template's topmost object has a RoutContainer.
struct RoutData {
  std::string identifier;  // what a RoutKey holds
  std::string title;
  std::string asset;
  bool hidePrevRout = true;  // the screen below is hidden while this one is open
  engine::ui::CanvasMode renderMode = engine::ui::CanvasMode::Overlay;
  bool isUnloaded = true;  // it may go some time after it was left

  static void Fields(auto& self, auto& field) {
    field("identifier", self.identifier, {.required = true});
    field("title", self.title);
    field("asset", self.asset, {.required = true});
    field("hidePrevRout", self.hidePrevRout);
    field("renderMode", self.renderMode);
    field("isUnloaded", self.isUnloaded);
  }
};

struct RoutGroupData {  // only for the eye: lookups see all groups as one
  std::string title;
  std::vector<RoutData> routs;

  static void Fields(auto& self, auto& field) {
    field("title", self.title);
    field("routs", self.routs, {.required = true});
  }
};

struct SceneData {
  std::string identifier;
  std::string sceneAsset;
  bool isMain = false;  // becomes the active scene
  RoutKey startRoutKey;

  static void Fields(auto& self, auto& field) {
    field("identifier", self.identifier, {.required = true});
    field("sceneAsset", self.sceneAsset, {.required = true});
    field("isMain", self.isMain);
    field("startRoutKey", self.startRoutKey);
  }
};

struct LoadingScreenData {
  std::string identifier;
  std::string asset;

  static void Fields(auto& self, auto& field) {
    field("identifier", self.identifier, {.required = true});
    field("asset", self.asset, {.required = true});
  }
};

// Screens stay loaded for the next time, but not all of them for ever. Times are seconds.
struct RoutBufferData {
  int64_t checkTimer = 20;
  int64_t maxLifeTime = 120;      // since it was left
  int32_t releaseCount = 2;       // at a time
  int32_t maxContainerCount = 6;  // up to here nothing goes

  static void Fields(auto& self, auto& field) {
    field("checkTimer", self.checkTimer, {.min = 0});
    field("maxLifeTime", self.maxLifeTime, {.min = 0});
    field("releaseCount", self.releaseCount, {.min = 0});
    field("maxContainerCount", self.maxContainerCount, {.min = 0});
  }
};

// The scenes, routes and loading screens of the game.
class RouterConfig final : public Providers::Configs::BaseConfig {
 public:
  static RouterConfig Load();  // config/router.json, and a group from each file in config/routes

  // None, with a line in the log, when there is no such thing. A missing loading screen key is no mistake.
  const SceneData* GetScene(const SceneKey& key) const;
  const RoutData* GetRout(const RoutKey& key) const;
  const LoadingScreenData* GetLoadingScreen(const LoadingScreenKey& key) const;

  const RoutBufferData& RoutBuffer() const { return routBuffer; }
  const LoadingScreenKey& StartAppLoadingKey() const { return startAppLoadingKey; }
  const std::string& RouterControllerAsset() const { return routerControllerAsset; }
  const std::vector<RoutGroupData>& Groups() const { return routGroups; }

  // What does not fit together, as sentences that name the thing.
  std::vector<std::string> FindMisfits() const;

  static void Fields(auto& self, auto& field) {
    field("scenes", self.scenes);
    field("routGroups", self.routGroups);
    field("routBuffer", self.routBuffer);
    field("startAppLoadingKey", self.startAppLoadingKey);
    field("loadingScreens", self.loadingScreens);
    field("routerControllerAsset", self.routerControllerAsset, {.required = true});
  }

 private:
  std::vector<SceneData> scenes;
  std::vector<RoutGroupData> routGroups;
  RoutBufferData routBuffer;
  LoadingScreenKey startAppLoadingKey;
  std::vector<LoadingScreenData> loadingScreens;
  std::string routerControllerAsset;
};

}  // namespace Tovaru::Managers::Router
