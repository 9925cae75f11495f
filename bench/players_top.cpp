// A page of any top among 100,000 players must be answered within 20 ms. The last page, asked for by the last
// player, is the hardest.
#include <benchmark/benchmark.h>

#include "engine/core/context.h"
#include "services/players/commands.h"

namespace {

void LastPageOfATop(benchmark::State& state, const char* period, const char* country) {
  engine::Context context;
  services::Server server;
  services::AddPlayerCommands(server);
  server.Transact([&](services::Database& db) {
    // Player p1 gets the score 100000 and p100000 gets 1. No two scores are equal, so the order is
    // definite and p100000 stands last.
    db.Run(R"(WITH RECURSIVE numbers (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 100000)
              INSERT INTO players (id, private_key, created_at, country, score)
              SELECT 'p' || n, 'key', 0, 'us', 100001 - n FROM numbers)");
    // The time minus its remainder by 86400 is the start of the day in UTC: 100000 becomes 86400.
    // Each player's whole score is entered as gained on that day.
    db.Run(R"(INSERT INTO gains SELECT 'daily', id, ?1 - ?1 % 86400, country, score FROM players
              WHERE id LIKE 'p%')",
           server.UnixSeconds());
  });
  services::Request request;
  request.fields = {{"player_id", "p100000"}, {"type", period}, {"country", country}, {"page", "5000"}};
  // The route is looked up once, before the loop, and its handler is then called directly, so the
  // time holds only the transaction and the answer.
  const services::Server::Route top = server.Routes().at("/players/top/get-timed-top");
  for (auto _ : state) {
    server.Transact([&](services::Database&) { benchmark::DoNotOptimize(top.run(request).body.size()); });
  }
}

BENCHMARK_CAPTURE(LastPageOfATop, AllTime, "all_time", "")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LastPageOfATop, AllTimeInCountry, "all_time", "us")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LastPageOfATop, Daily, "daily", "")->Unit(benchmark::kMillisecond);

}  // namespace
