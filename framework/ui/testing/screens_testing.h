#pragma once
#include "engine/testing/driver.h"
#include "foundation/adapters/analytics_service.h"
#include "framework/testing/feature_testing.h"
#include "framework/ui/panels/core_screens.h"

namespace Tovaru::GameCore {

// A feature that is nothing but the interfaces that a test gives it.
template <class... Roles>
struct FakeFeature : Feature, Roles... {
  explicit FakeFeature(FeatureDependencyType kind) : Feature(kind, "Fake") {}
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override { co_return {}; }
};

// The framework's widgets, panels and toasts without the game: a canvas with the roots, and the features that
// they need. Add further features, then Begin.
class ScreensTest : public FeatureTest {
 protected:
  ScreensTest();
  void Begin(ApplicationSettings settings = {}, Adapters::IAnalyticsAdapter* analytics = nullptr);

  // A template that exists in this test only: another one, or none, with these members in place of its own.
  void AddTemplate(const std::string& address, const std::string& base, std::string_view members);
  engine::Object& Make(const std::string& address) { return engine::Instantiate(address, canvas); }
  template <class T>
  T& Make(const std::string& address) {
    return Make(address).Get<T>();
  }
  static Features::Screens::ICoreScreensSystem& Screens() { return *Features::Screens::CoreScreens(); }

  engine::Program program{{.headless = true}};
  engine::Driver driver{program};
  engine::Object* canvas = nullptr;
  engine::Bag bag;

 private:
  std::shared_ptr<std::map<std::string, engine::Json>> templates;
};

}  // namespace Tovaru::GameCore
