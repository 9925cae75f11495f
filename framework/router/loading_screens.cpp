/*
 * Loads, fades and keeps the screens that cover a change of scene or page. Show notes the key, has
 * GetOrCreate find or load the screen, and fades it in; Hide and Cancel both end in Remove, which
 * fades it out and leaves the object inactive for the next time. The map caches the objects, while
 * shown holds the order in which they came. Both can change while a coroutine waits, so references
 * are checked again afterwards.
 */
#include "framework/router/loading_screens.h"

#include "engine/core/haste.h"
#include "engine/render/window.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui_tweens.h"

namespace Tovaru::Managers::Router {

engine::Task<> LoadingScreenContainer::Fade(float alpha, bool atOnce) {
  auto& group = GetObject().GetOrAdd<engine::ui::Group>();
  engine::Tween::KillAll(group);  // it may still be coming when it has to go
  engine::Tween fade = engine::ui::Fade(group, alpha, atOnce ? 0.01f : fadeDuration);
  fade.SetEase(engine::Ease::InQuint).SetRealTime();
  return fade.Done();
}

void LoadingScreenContainer::OnFrame() {
  if (!hidesAll || GetObject().GetOrAdd<engine::ui::Group>().Alpha() < 1) return;
  // An alert or a choice of the start may lie over it, for as long as the player likes.
  const auto& window = engine::The<engine::Window>();
  // The middle of the window stands for the whole: haste is asked for if nothing, or a part of
  // this screen, lies there.
  const engine::Object* top =
      engine::The<engine::ui::Canvases>().ObjectAt({float(window.Width()) / 2, float(window.Height()) / 2});
  if (!top || top->IsBelow(GetObject())) engine::The<engine::Haste>().Ask();
}

LoadingScreens::LoadingScreens(const RouterConfig& config)
    : config(config), firstScreen(engine::The<engine::Scenes>().FindFirst<LoadingScreenContainer>()) {
  screens[kStartLoadingScreen] = firstScreen;
}

LoadingScreens::~LoadingScreens() {
  for (auto& [key, screen] : screens) {
    // These were kept across scenes, so no change of scene would end them.
    if (screen && !(screen == firstScreen)) screen->GetObject().Destroy();
  }
}

engine::Task<LoadingScreens::Screen> LoadingScreens::GetOrCreate(LoadingScreenKey key) {
  Screen screen = screens[key];
  if (!screen) {
    const LoadingScreenData* data = config.GetLoadingScreen(key);
    if (!data) throw std::runtime_error("There is no loading screen \"" + key.Text() + "\"");
    engine::Asset<engine::Template> source =
        co_await engine::The<engine::Assets<engine::Template>>().Load(data->asset);
    screen = screens[key];  // two may have asked for it
    if (!screen) {
      engine::Object& object = engine::Instantiate(*source);
      object.KeepAcrossScenes();
      screen = screens[key] = &object.Get<LoadingScreenContainer>();
      // Starts invisible, so that the fade in Show begins from 0.
      object.GetOrAdd<engine::ui::Group>().SetAlpha(0);
    }
  }
  co_await screen->Init();
  co_return screen;
}

engine::Task<> LoadingScreens::Show(LoadingScreenKey key, bool useAnimation) {
  if (key.IsEmpty() || std::find(shown.begin(), shown.end(), key) != shown.end()) co_return;
  // Noted before the wait, so a second Show of the same key returns at once instead of loading it
  // too.
  shown.push_back(key);
  Screen screen;
  try {
    screen = co_await GetOrCreate(key);
  } catch (...) {
    std::erase(shown, key);  // or it could never be shown again
    throw;
  }
  if (!screen) co_return;
  screen->GetObject().SetActive(true);
  isActive = true;
  co_await screen->Fade(1, !useAnimation);
}

engine::Task<> LoadingScreens::Remove(LoadingScreenKey key, bool atOnce) {
  Screen screen = screens[key];
  if (!screen) co_return;
  co_await screen->Fade(0, atOnce);
  // The screen may have been destroyed during the fade.
  if (screen) screen->GetObject().SetActive(false);
  std::erase(shown, key);
  isActive = false;
}

engine::Task<> LoadingScreens::Hide(LoadingScreenKey key) {
  if (key.IsEmpty() && shown.empty()) return engine::Task<>::Done();
  return Remove(key.IsEmpty() ? shown.back() : key, false);
}

engine::Task<> LoadingScreens::Cancel() {
  // A copy, since Remove erases from shown while this loop runs.
  const auto keys = shown;
  for (const LoadingScreenKey& key : keys) {
    co_await Remove(key, true);
  }
}

}  // namespace Tovaru::Managers::Router
