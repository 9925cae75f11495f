// A game second with 200 offers, a tenth of which run. The aim is 0.1 ms.
#include <benchmark/benchmark.h>

#include "framework/meta/offers/offers_feature.h"
#include "framework/meta/offers/time_triggers.h"
#include "game/meta/offers/offer_factory.h"
#include "game/meta/offers/offers_manager.h"
#include "game/testing/manager_testing.h"

namespace Tovaru::Game {
namespace {

using engine::Json;
namespace Framework = GameCore::Features::Offers;

class TwoHundredOffers final : public ManagerTest {
 public:
  TwoHundredOffers() {
    Start();
    Json catalogue = Json::List(), runs = Json::List();
    for (int index = 0; index < 200; ++index) {
      const std::string id = "offer_" + std::to_string(index);
      const Json counter = Json::Object({{"type", 18}, {"save_id", id}, {"count", 3}});
      catalogue.Add(
          Json::Object({{"id", id}, {"triggers", Json::List({counter, Json::Object({{"type", 13}})})}}));
      // Numbers 0, 10, 20 up to 190 are entered as running, which makes 20 of the 200.
      if (index % 10 == 0) runs.Add(Json::Object({{"id", id}}));
    }
    offers.PrepareFromSave(Json::Object({{"vrsn", 1}, {"actvtns", runs}}));
    // The catalogue goes in as the text of a JSON patch. Its single "replace" swaps the whole list
    // under /offers, so the 200 offers made here are the ones configured.
    offers.ApplyConfigurationPatch(
        Json::List({Json::Object({{"op", "replace"}, {"path", "/offers"}, {"value", catalogue}})}).Write());
    Manager<OffersManager>(State<OffersState>()).PostInit();
  }
  // Both tick events belong to a second, first the one for lifetimes, then the one for triggers.
  void OneSecond() {
    offers.RegisterLifetimeEvent(Framework::TickLifetimeEvent(0, 0));
    offers.RegisterTriggerEvent(Framework::TickTriggerEvent(0, 0));
  }

 private:
  // googletest declares this as pure virtual. The empty body lets the fixture be created as a
  // plain object outside a test.
  void TestBody() override {}
  // Member initializers run before the constructor's body, so the feature is already added when
  // Start() is called.
  Framework::OffersFeature& offers = Add<Framework::OffersFeature>();
};

void SecondWith200Offers(benchmark::State& state) {
  TwoHundredOffers game;
  for (auto _ : state) game.OneSecond();
}
BENCHMARK(SecondWith200Offers)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Tovaru::Game
