#pragma once
#include "engine/ui/element.h"
#include "framework/router/router_config.h"

namespace Tovaru::Managers::Router {

// The topmost component of a loading screen.
class LoadingScreenContainer : public engine::Component {
 public:
  virtual engine::Task<> Init() { return engine::Task<>::Done(); }
  engine::Task<> Fade(float alpha, bool atOnce);  // in real time
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    field("fadeDuration", self.fadeDuration, {.min = 0});
    field("hidesAll", self.hidesAll);
  }

 private:
  float fadeDuration = 0.6f;
  bool hidesAll = false;  // nothing is seen through it, so what loads behind it may go faster than the screen
};

// The loading screens that are shown, in the order in which they came. The one that the first scene brings is
// known as "start".
class LoadingScreens {
 public:
  explicit LoadingScreens(const RouterConfig& config);
  ~LoadingScreens();

  engine::Task<> Show(LoadingScreenKey key, bool useAnimation);
  engine::Task<> Hide(LoadingScreenKey key);  // without a key: the one shown last
  engine::Task<> Cancel();
  bool IsLoadingActive() const { return isActive; }

 private:
  using Screen = engine::Ref<LoadingScreenContainer>;
  engine::Task<Screen> GetOrCreate(LoadingScreenKey key);
  engine::Task<> Remove(LoadingScreenKey key, bool atOnce);

  const RouterConfig& config;
  const Screen firstScreen;  // belongs to its scene
  std::map<LoadingScreenKey, Screen> screens;
  std::vector<LoadingScreenKey> shown;
  bool isActive = false;
};

}  // namespace Tovaru::Managers::Router
