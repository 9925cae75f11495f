/*
 * Times two parts of the interface inside a whole played game with drawing switched off: opening
 * the settings panel, and a frame of an endless list in motion. Both reach the home page first and
 * then advance frame by frame through the program's Step(). The list gets its rows from an adapter
 * that counts the views it makes, and that count shows whether scrolling still creates any after a
 * warm-up.
 */
#include <benchmark/benchmark.h>

#include "app/testing/played_game.h"
#include "engine/render/window.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "framework/ui/lists/infinite_list.h"
#include "framework/ui/panels/core_screens.h"

using namespace engine;
using Tovaru::GameCore::Features::Screens::CoreScreens;

// The call and the first frame, without drawing. To stay under 3 ms.
static void OpenSettings(benchmark::State& state) {
  app::PlayedGame game;
  game.WaitForHome();
  The<Window>().SetDrawing(false);
  // A template and a hidden copy of it keep its assets loaded.
  std::vector<Asset<Template>> templates;
  for (const char* address : {"fragments/panel", "settings/settings"}) {
    templates.push_back(The<Assets<Template>>().LoadNow(address));
    Instantiate(address).SetActive(false);
  }
  for (auto _ : state) {
    CoreScreens()->OpenSettings();
    game.program->Step();
    // Closing and its frame run with the clock stopped, so only opening is counted and each round
    // starts with the panel closed.
    state.PauseTiming();
    CoreScreens()->CloseCurrentPanel();
    game.program->Step();
    state.ResumeTiming();
  }
}
BENCHMARK(OpenSettings)->Unit(benchmark::kMillisecond);

namespace {
struct Rows final : Tovaru::InfiniteScroll::InfiniteAdapter {
  bool IsValidIndex(int32_t index) const override { return index >= 0 && index < 10'000; }
  // The comma counts the view first, then returns the new one.
  Object& InstantiateItemView(const Object&) override { return ++made, Instantiate("lists/row"); }
  void BindItem(Object& view, int32_t index, int32_t) override {
    view.Child("Title")->Get<ui::Label>().SetText(std::to_string(index));
  }
  int made = 0;
};
}  // namespace

// A frame of fast scrolling through 10,000 items. To stay under 1 ms, without new views.
static void ScrollEndlessList(benchmark::State& state) {
  app::PlayedGame game;
  game.WaitForHome();
  The<Window>().SetDrawing(false);
  Object& canvas = CreateObject("Canvas");
  canvas.Add<ui::Canvas>();
  auto& list =
      Instantiate("lists/endless", &canvas).Get<Tovaru::InfiniteScroll::VerticalInfiniteController>();
  auto rows = std::make_shared<Rows>();
  list.SetAdapter(rows);
  list.Initiate(0);
  int frame = 0;
  auto scroll = [&] {
    // The speed is set anew in each frame, so the list does not slow down. Frames 1 to 4999 scroll
    // with 6000, frames 5000 to 9999 with -6000, and so on in turn.
    list.Scroll().SetVelocity({0, ++frame / 5000 % 2 ? -6000.0f : 6000.0f});
    game.program->Step();
  };
  while (frame < 200) scroll();
  // Views made during the first 200 frames are taken off at the end, so the counter shows only
  // those made while measuring.
  const int warm = rows->made;
  for (auto _ : state) scroll();
  state.counters["new views"] = rows->made - warm;
}
BENCHMARK(ScrollEndlessList)->Unit(benchmark::kMicrosecond);
