/*
 * Links the window to the engine's services. The screen takes the window's size now and at each
 * resize, with or without a real window. A headless program stops there, after telling Http to
 * finish before the frame; otherwise programs may be started, and clipboard, screen sleep and
 * pixel density come from SDL.
 */
#include "engine/program/desktop.h"

#include <SDL.h>

#include "engine/core/loop.h"
#include "engine/net/http.h"
#include "engine/platform/clipboard.h"
#include "engine/platform/processes.h"
#include "engine/platform/screen.h"
#include "engine/platform/screen_sleep.h"
#include "engine/render/window.h"

namespace engine {

namespace {

class DesktopClipboard : public Clipboard {
 public:
  std::string Text() const override {
    char* text = SDL_GetClipboardText();
    std::string result = text ? text : "";
    // SDL allocated the text, so SDL has to free it, after the copy is made.
    SDL_free(text);
    return result;
  }
  void SetText(std::string value) override { SDL_SetClipboardText(value.c_str()); }
};

// A game that is minimised lets the desktop sleep and lock.
class DesktopScreenSleep : public ScreenSleep {
 public:
  DesktopScreenSleep() {
    bag += The<Loop>().OnPause().Subscribe(SDL_EnableScreenSaver);
    // Pausing leaves isPrevented alone, so resuming brings back what was last asked for, including
    // a change made during the pause.
    bag += The<Loop>().OnResume().Subscribe([this] { Prevent(isPrevented); });
  }
  void Prevent(bool on) override {
    isPrevented = on;
    on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
  }

 private:
  bool isPrevented = false;
  Bag bag;
};

void Fit() { The<Screen>().Resize(The<Window>().Width(), The<Window>().Height()); }

struct ScreenSize {
  void FollowWindow() {
    Fit();
    resizes = The<Window>().OnResize().Subscribe(Fit);
  }
  Subscription resizes;
};

}  // namespace

void ConnectDesktop() {
  The<ScreenSize>().FollowWindow();
  if (The<Window>().IsHeadless()) {
    The<Http>().FinishBeforeFrame(true);
    return;
  }
  The<Processes>().Allow(true);
  // A clipboard that is already in the context stays, and so does a ScreenSleep.
  if (!FindThe<Clipboard>()) Context::Current().Put<Clipboard>(std::make_unique<DesktopClipboard>());
  if (!FindThe<ScreenSleep>()) Context::Current().Put<ScreenSleep>(std::make_unique<DesktopScreenSleep>());
  float dots = 0;
  const bool isKnown = SDL_GetDisplayDPI(0, &dots, nullptr, nullptr) == 0;
  // 0 stands for an unknown density and replaces the default of 160.
  The<Screen>().SetDotsPerInch(isKnown ? dots : 0);
}

}  // namespace engine
