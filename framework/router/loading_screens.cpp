#include "framework/router/loading_screens.h"

#include "engine/ui/ui_tweens.h"
#include "framework/router/router_keys.h"

namespace Tovaru::Managers::Router {

engine::Task<> LoadingScreenContainer::Fade(float alpha, bool atOnce) {
  auto& group = GetObject().GetOrAdd<engine::ui::Group>();
  engine::Tween::KillAll(group);  // it may still be coming when it has to go
  engine::Tween fade = engine::ui::Fade(group, alpha, atOnce ? 0.01f : fadeDuration);
  fade.SetEase(engine::Ease::InQuint).SetRealTime();
  return fade.Done();
}

LoadingScreens::LoadingScreens(const RouterConfig& config)
    : config(config), firstScreen(engine::The<engine::Scenes>().FindFirst<LoadingScreenContainer>()) {
  screens[LoadingScreenKeys::start] = firstScreen;
}

LoadingScreens::~LoadingScreens() {
  for (auto& [key, screen] : screens) {
    if (screen && !(screen == firstScreen)) screen->GetObject().Destroy();
  }
}

engine::Task<LoadingScreens::Screen> LoadingScreens::GetOrCreate(LoadingScreenKey key) {
  Screen screen = screens[key];
  if (!screen) {
    const LoadingScreenData* data = config.GetLoadingScreen(key);
    if (!data) throw std::runtime_error("There is no loading screen \"" + key.Text() + "\"");
    engine::Task<engine::Asset<engine::Template>> loading =
        engine::The<engine::Assets<engine::Template>>().Load(data->asset);
    engine::Asset<engine::Template> source = co_await loading;
    screen = screens[key];  // two may have asked for it
    if (!screen) {
      engine::Object& object = engine::Instantiate(*source);
      object.KeepAcrossScenes();
      screen = screens[key] = &object.Get<LoadingScreenContainer>();
      object.GetOrAdd<engine::ui::Group>().SetAlpha(0);
    }
  }
  engine::Task<> init = screen->Init();
  co_await init;
  co_return screen;
}

engine::Task<> LoadingScreens::Show(LoadingScreenKey key, bool useAnimation) {
  if (key.IsEmpty() || std::find(shown.begin(), shown.end(), key) != shown.end()) co_return;
  shown.push_back(key);
  Screen screen;
  try {
    engine::Task<Screen> getting = GetOrCreate(key);
    screen = co_await getting;
  } catch (...) {
    std::erase(shown, key);  // or it could never be shown again
    throw;
  }
  if (!screen) co_return;
  screen->GetObject().SetActive(true);
  isActive = true;
  engine::Task<> fade = screen->Fade(1, !useAnimation);
  co_await fade;
}

engine::Task<> LoadingScreens::Remove(LoadingScreenKey key, bool atOnce) {
  Screen screen = screens[key];
  if (!screen) co_return;
  engine::Task<> fade = screen->Fade(0, atOnce);
  co_await fade;
  if (screen) screen->GetObject().SetActive(false);
  std::erase(shown, key);
  isActive = false;
}

engine::Task<> LoadingScreens::Hide(LoadingScreenKey key) {
  if (key.IsEmpty() && shown.empty()) return engine::Task<>::Done();
  return Remove(key.IsEmpty() ? shown.back() : key, false);
}

engine::Task<> LoadingScreens::Cancel() {
  const auto keys = shown;
  for (const LoadingScreenKey& key : keys) {
    engine::Task<> removing = Remove(key, true);
    co_await removing;
  }
}

}  // namespace Tovaru::Managers::Router
