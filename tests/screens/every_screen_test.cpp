/*
 * Fails for each screen that no sample shows. Screens are gathered from the templates and from the
 * router's configuration, then those named by a sample are struck off.
 */
#include <gtest/gtest.h>

#include <set>

#include "app/testing/screen_kinds.h"
#include "engine/data/content.h"
#include "tests/screens/sample.h"

namespace app {
namespace {

using namespace engine;

// Looks at the components of the template's root. A type that is not registered is passed over.
bool IsScreen(const std::string& address) {
  const auto source = The<Assets<Template>>().LoadNow(address);
  const auto& components = source->tree["components"].AsList();
  return std::any_of(components.begin(), components.end(), [](const Json& each) {
    const auto* type = The<ComponentTypes>().Find(each["type"].Text());
    return type && MakesAScreen(*type->make());
  });
}

TEST(EveryScreen, HasASample) {
  PlayedGame game;
  std::set<std::string> screens, patterns;
  for (const std::string& path : The<Content>().List("templates", ".json")) {
    // Cuts off "templates/", 10 characters, and ".json", 5 more: "templates/hub/home/page.json"
    // becomes "hub/home/page".
    const std::string address = path.substr(10, path.size() - 15);
    if (IsScreen(address)) screens.insert(address);
    patterns.insert(The<Content>().ReadJson(path)["use"].Text());
  }
  std::erase_if(screens, [&](auto& each) { return patterns.contains(each); });  // seen in those that use it
  // Added after the patterns are struck off, so a routed screen needs a sample even if others are
  // built on it.
  const auto router = Tovaru::Managers::Router::RouterConfig::Load();
  for (const auto& group : router.Groups()) {
    for (const auto& rout : group.routs) screens.insert(rout.asset);
  }
  for (const auto& [name, sample] : AllSamples()) screens.erase(sample.screen);
  for (const std::string& screen : screens) {
    // Does not end the test, so one run names all that lack a sample.
    ADD_FAILURE() << screen << " has no sample; tests/screens/sample.h says how";
  }
}

}  // namespace
}  // namespace app
