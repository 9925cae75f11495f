/*
 * Reads the scenes, routes and loading screens from content, finds them by key and checks that
 * they fit together. Load merges router.json with the files in config/routes into one list of
 * groups. The getters search these vectors from front to back and return pointers into them, so a
 * result holds only while the config lives and its lists stay unchanged. Load does not call
 * FindMisfits, which only reports and changes nothing.
 */
#include "framework/router/router_config.h"

#include <set>

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/data/content.h"
#include "engine/scene/templates.h"

namespace Tovaru::Managers::Router {

namespace {

// The first match wins, so of two equal identifiers the later one is never found.
template <class T>
const T* Find(const std::vector<T>& items, const BaseKey& key) {
  auto at = std::find_if(items.begin(), items.end(),
                         [&](const T& item) { return key.Equals(BaseKey(item.identifier)); });
  return at == items.end() ? nullptr : &*at;
}

}  // namespace

RouterConfig RouterConfig::Load() {
  engine::Content& content = engine::The<engine::Content>();
  auto config = content.ReadRecord<RouterConfig>("config/router.json");
  // The files are added behind any groups that router.json holds itself, so its routes win over
  // equal identifiers in files.
  for (const std::string& path : content.List("config/routes", ".json")) {
    config.routGroups.push_back(content.ReadRecord<RoutGroupData>(path));
  }
  return config;
}

const SceneData* RouterConfig::GetScene(const SceneKey& key) const {
  const SceneData* found = Find(scenes, key);
  if (!found) engine::LogInfo("Сцены с указанным ключом не существует: " + key.Text());
  return found;
}

const RoutData* RouterConfig::GetRout(const RoutKey& key) const {
  for (const RoutGroupData& group : routGroups) {
    if (const RoutData* found = Find(group.routs, key)) return found;
  }
  engine::LogInfo("Роута с указанным ключом не существует: " + key.Text());
  return nullptr;
}

const LoadingScreenData* RouterConfig::GetLoadingScreen(const LoadingScreenKey& key) const {
  if (key.IsEmpty()) return nullptr;
  const LoadingScreenData* found = Find(loadingScreens, key);
  if (!found) engine::LogInfo("Экрана загрузки с указанным ключом не существует: " + key.Text());
  return found;
}

std::vector<std::string> RouterConfig::FindMisfits() const {
  std::vector<std::string> faults;
  auto expect = [&](bool isTrue, std::string_view sentence, const auto&... values) {
    if (!isTrue) faults.push_back(engine::Format(sentence, values...));
  };
  auto expectTemplate = [&](const std::string& address, const std::string& where) {
    const auto& templates = engine::The<engine::Assets<engine::Template>>();
    expect(templates.Exists(address), "{0}: there is no template \"{1}\"", where, address);
  };
  // Kind and identifier together: a scene and a route may share "a", but two routes may not, even
  // in different groups.
  std::set<std::string> names;
  auto name = [&](const std::string& kind, const std::string& identifier) {
    const std::string where = kind + " \"" + identifier + "\"";
    expect(!identifier.empty(), "{0}: it needs an identifier", where);
    expect(names.insert(where).second, "{0}: it stands there twice", where);
    return where;
  };

  expectTemplate(routerControllerAsset, "routerControllerAsset");
  for (const RoutGroupData& group : routGroups) {
    for (const RoutData& rout : group.routs) {
      // name runs before the body of expectTemplate, so a bad identifier is reported ahead of a
      // missing template.
      expectTemplate(rout.asset, name("rout", rout.identifier));
    }
  }
  for (const LoadingScreenData& screen : loadingScreens) {
    expectTemplate(screen.asset, name("loading screen", screen.identifier));
  }
  for (const SceneData& scene : scenes) {
    const std::string where = name("scene", scene.identifier);
    expectTemplate(scene.sceneAsset, where);
    // Needs the names of all routes, so the route loop has to come first.
    expect(names.contains("rout \"" + scene.startRoutKey.Text() + "\""),
           "{0}: there is no rout \"{1}\" to start with", where, scene.startRoutKey.Text());
  }
  // A listed "loading" still fails, because the key itself has to match as well.
  expect(startAppLoadingKey == kStartLoadingScreen && Find(loadingScreens, startAppLoadingKey),
         "startAppLoadingKey: it has to be \"{0}\", and one of the loading screens",
         kStartLoadingScreen.Text());
  return faults;
}

}  // namespace Tovaru::Managers::Router
