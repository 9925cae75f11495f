#include "engine/render/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/core/context.h"

namespace engine {
namespace {

// The letters are what the key types; shortcuts ask for the name.
TEST(WindowTest, KeysOfOtherScriptsAreNamedAfterTheirPlace) {
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  const Context context;
  Window& window = The<Window>();
  window.Open({.width = 400, .height = 400, .headless = false});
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

}  // namespace
}  // namespace engine
