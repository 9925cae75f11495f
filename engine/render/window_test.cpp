#include "engine/render/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/core/context.h"

namespace engine {
namespace {

class WindowTest : public testing::Test {
 protected:
  WindowTest() {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    window.Open({.width = 400, .height = 400, .headless = false});
  }

  const Context context;
  Window& window = The<Window>();
};

// The letters are what the key types; shortcuts ask for the name.
TEST_F(WindowTest, KeysOfOtherScriptsAreNamedAfterTheirPlace) {
  std::string names;
  const Subscription hearing =
      window.OnInput().Subscribe([&](const InputEvent& input) { names += input.key + " "; });
  const struct {
    SDL_Scancode place;
    SDL_Keycode letter;
  } keys[] = {{SDL_SCANCODE_V, 'v'},
              {SDL_SCANCODE_V, 0x43C},
              {SDL_SCANCODE_Q, 'a'},
              {SDL_SCANCODE_ESCAPE, SDLK_ESCAPE},
              {SDL_SCANCODE_LEFT, SDLK_LEFT}};
  for (const auto& [place, letter] : keys) {
    SDL_Event event{};
    event.key = {.type = SDL_KEYDOWN, .keysym = {.scancode = place, .sym = letter}};
    SDL_PushEvent(&event);
  }
  window.TakeInput();
  EXPECT_EQ(names, "V V A Escape Left ");
}

// The desktop sends it when no layout of the keyboard is Latin.
TEST_F(WindowTest, TheLetterOfAShortcutIsNotWritten) {
  std::string written;
  const Subscription hearing =
      window.OnInput().Subscribe([&](const InputEvent& input) { written += input.text; });
  const auto press = [](SDL_Keycode letter, Uint16 mod, const char* text) {
    SDL_Event event{};
    event.key = {.type = SDL_KEYDOWN, .keysym = {.scancode = SDL_SCANCODE_A, .sym = letter, .mod = mod}};
    SDL_PushEvent(&event);
    event = {.text = {.type = SDL_TEXTINPUT}};
    std::strcpy(event.text.text, text);
    SDL_PushEvent(&event);
  };
  press(0x444, KMOD_LCTRL, "ф");
  press(0x444, KMOD_NONE, "ы");
  press(SDLK_LCTRL, KMOD_LCTRL, "🏰");  // an input method's own, chosen while the key is held
  window.TakeInput();
  EXPECT_EQ(written, "ы🏰");
}

}  // namespace
}  // namespace engine
