/*
 * Compares the cost of reading and writing one large JSON text. The tree's parser runs against the
 * bare rapidjson parser as a yardstick, and a third benchmark turns the parsed tree back into
 * text. They share the string from Save(), which is built on the first call and kept, and each
 * reports bytes per second over its length.
 */
#include "engine/data/json.h"

#include <benchmark/benchmark.h>
#include <rapidjson/document.h>

// The text of a large save: many small records, some names, whole and real numbers. Making the tree must cost
// at most twice the time of the parser's own document; freeing them is not counted.
static const std::string& Save() {
  static const std::string text = [] {
    engine::Json heroes = engine::Json::List();
    // The list's size ends the loop and i numbers the records: number 7 is "hero_7" with level 7,
    // exp 9.59, is_open false and the cards 7, 8 and 9.
    for (int i = 0; heroes.Size() < 6500; ++i) {
      heroes.Add(engine::Json::Object({{"id_hero", "hero_" + std::to_string(i)},
                                       {"level", i % 50},
                                       {"exp", i * 1.37},
                                       {"is_open", i % 3 == 0},
                                       {"last_upgrade_time", 1714558830 + i},
                                       {"description", "Stands at the gate \"until\" the last wave has gone"},
                                       {"cards", engine::Json::List({i, i + 1, i + 2})}}));
    }
    return engine::Json::Object({{"heroes", heroes}}).Write();
  }();
  return text;
}

static void ParseTree(benchmark::State& state) {
  for (auto _ : state) {
    engine::Json tree = engine::Json::Parse(Save());
    state.PauseTiming();
    // Frees the parsed tree while the clock stands. Left to the end of the scope, that work would
    // fall after ResumeTiming and be counted.
    tree = engine::Json();
    state.ResumeTiming();
  }
  state.SetBytesProcessed(int64_t(state.iterations() * Save().size()));
}
BENCHMARK(ParseTree)->Unit(benchmark::kMicrosecond);

static void ParserAlone(benchmark::State& state) {
  for (auto _ : state) {
    auto document = std::make_unique<rapidjson::Document>();
    document->Parse(Save().data(), Save().size());
    state.PauseTiming();
    document.reset();
    state.ResumeTiming();
  }
  state.SetBytesProcessed(int64_t(state.iterations() * Save().size()));
}
BENCHMARK(ParserAlone)->Unit(benchmark::kMicrosecond);

static void WriteTree(benchmark::State& state) {
  const engine::Json tree = engine::Json::Parse(Save());
  for (auto _ : state) benchmark::DoNotOptimize(tree.Write());
  state.SetBytesProcessed(int64_t(state.iterations() * Save().size()));
}
BENCHMARK(WriteTree)->Unit(benchmark::kMicrosecond);
