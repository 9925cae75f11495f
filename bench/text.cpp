/*
 * Measures what one label costs from text to draw list. Each round empties the list, sets text and
 * style, fits the text into a box and draws it. Three of the benchmarks keep their context and
 * layout from round to round, so earlier work can be reused; the last makes both anew each time.
 */
#include <benchmark/benchmark.h>

#include "engine/core/context.h"
#include "engine/render/sprite.h"
#include "engine/render/typeset.h"

// Labels of a screen: drawn unchanged, with a new number every frame, and set for the first time.

namespace engine {
namespace {

// Turns the vertical axis over: y becomes 1280 - y, so 0 goes to 1280 and 1280 to 0, while x
// stays.
const Affine kUp{1, 0, 0, -1, 0, 1280};
constexpr const char* kSentence = "The rewards of this wave are lost, but your heroes keep their experience.";

void UnchangedLabel(benchmark::State& state) {
  Context context;
  const TextStyle style = *The<TextStyles>().Find("button");
  TextLayout layout;
  DrawList list;
  for (auto _ : state) {
    list.Clear();
    layout.Set("Upgrade", style);
    layout.Fit({300, 60});
    layout.Draw(list, kUp);
  }
}
BENCHMARK(UnchangedLabel);

void ChangedNumber(benchmark::State& state) {
  Context context;
  const TextStyle style = *The<TextStyles>().Find("number");
  TextLayout layout;
  DrawList list;
  int number = 0;
  for (auto _ : state) {
    list.Clear();
    // 7919 and 100000 have no common factor, so all 100000 numbers pass before one returns: 7919,
    // 15838, up to 95028, then 2947.
    layout.Set(std::to_string(number = (number + 7919) % 100000), style);
    layout.Fit({200, 50});
    layout.Draw(list, kUp);
  }
}
BENCHMARK(ChangedNumber);

void ChangedSentence(benchmark::State& state) {
  Context context;
  const TextStyle style = *The<TextStyles>().Find("body");
  TextLayout layout;
  DrawList list;
  int number = 0;
  for (auto _ : state) {
    list.Clear();
    layout.Set(kSentence + std::to_string(++number % 100), style);
    layout.Fit({500, 200});
    layout.Draw(list, kUp);
  }
}
BENCHMARK(ChangedSentence);

void FirstSentenceOfTheGame(benchmark::State& state) {
  for (auto _ : state) {
    // Made inside the loop, so building and destroying the context is part of the time.
    Context context;
    TextLayout layout;
    DrawList list;
    layout.Set(kSentence, *The<TextStyles>().Find("button"));
    layout.Fit({500, 200});
    layout.Draw(list, kUp);
  }
}
BENCHMARK(FirstSentenceOfTheGame)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
