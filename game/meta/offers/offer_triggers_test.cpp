/*
 * Feeds events to triggers built from JSON and compares the marks they leave, one character per
 * event. Each call of Fires builds a new trigger on the saved OffersState, so what one call
 * counted is there in the next. Restart between the calls shows that the counts survive in the
 * save. The last test reads a whole offer instead.
 */
#include "game/meta/offers/offer_factory.h"
#include "game/testing/manager_testing.h"

namespace Tovaru::Game {
namespace {

using engine::Json;

class OfferTriggersTest : public ManagerTest {
 protected:
  using Events = std::initializer_list<std::reference_wrapper<const OfferTriggerEvent>>;

  // Built anew, it hears these. An x for each on which it fires.
  std::string Fires(const char* json, Events heard) {
    // The factory is gone after this line; the trigger keeps its own share of the state.
    const auto trigger = OfferTriggerFactory(State<OffersState>()).Create(Json::Parse(json));
    if (!trigger) return "none";
    std::string marks;
    for (const OfferTriggerEvent& event : heard) marks += trigger->TriggersOnEvent(event) ? 'x' : '.';
    return marks;
  }

  const ChestOpenTriggerEvent chest{};
  const BattleStartTriggerEvent battle{};
};

TEST_F(OfferTriggersTest, EachFiresOnItsOwnEventOnly) {
  const BuyPackOfStatsTriggerEvent aim("aim"), stone("stone");
  const LocationPassedTriggerEvent first(0), third(2);
  const WavePassedTriggerEvent wave(0, 4), next(0, 5), elsewhere(1, 4);
  const PropertyLevelUpTriggerEvent damage("damage", 3), more("damage", 4), health("health", 3);
  const SlotLevelUpTriggerEvent slot(1, 2), swapped(2, 1);
  // The place of the x is the place of the event in the list below: for group stone it is the
  // second of twelve.
  const char* const cases[][2]{
      {R"({"type": 12, "group_id": "stone"})", ".x.........."},
      {R"({"type": 13, "location_index": 2})", "...x........"},
      {R"({"type": 14, "location_index": 0, "wave_index": 4})", "....x......."},
      {R"({"type": 15, "property_id": "damage", "property_level": 3})", ".......x...."},
      {R"({"type": 16, "slot_index": 1, "slot_level": 2})", "..........x."},
      {R"({"type": 3})", "none"},
      {R"({"type": 21})", "none"},
      {R"({"type": 19, "save_id": "a"})", "none"},
      {"[17]", "none"}};
  for (const auto& [json, marks] : cases)
    EXPECT_EQ(
        Fires(json, {aim, stone, first, third, wave, next, elsewhere, damage, more, health, slot, swapped}),
        marks)
        << json;
}

TEST_F(OfferTriggersTest, ACounterFiresOnceAndCountsOnOverRestarts) {
  const char* third = R"({"type": 17, "save_id": "chests", "count": 3})";
  // The battle does not count, which leaves the counter at 2.
  EXPECT_EQ(Fires(third, {chest, battle, chest}), "...");
  Restart();
  EXPECT_EQ(save.root["offers_state"]["triggers"],
            Json::Parse(R"([{"trigger_id": "chests", "trigger_value": {"chests": {"counter": 2}}}])"));

  State<OffersState>();
  Restart();  // a run that was saved before the offers were built
  // 2 saved and 1 new make 3; the chest after the next restart makes 4, past the count.
  EXPECT_EQ(Fires(third, {chest}), "x");
  Restart();
  EXPECT_EQ(Fires(third, {chest}), ".");
}

TEST_F(OfferTriggersTest, StepsFireInTheirTurnAndSeveralOnOneEvent) {
  const char* steps =
      R"({"type": 19, "save_id": "steps", "inner": [{"type": 13, "location_index": 2}, {"type": 3},
    {"type": 17, "save_id": "a", "count": 2}, {"type": 17, "save_id": "b", "count": 1}]})";
  const LocationPassedTriggerEvent passed(2);
  // The first two chests come before their turn and are lost. Passing location 2 ends the first
  // step, and the last chest gives "a" 1 of its 2.
  EXPECT_EQ(Fires(steps, {chest, chest, passed, chest}), "....");
  Restart();
  // This chest completes "a" and goes on to "b", which needs just one, so the last step is done on
  // the same event. Type 3 was left out, which makes three steps of the four written.
  EXPECT_EQ(Fires(steps, {chest, passed, chest}), "x..");
}

TEST_F(OfferTriggersTest, AWarFiresOnceHoweverOftenItIsShown) {
  const char* war = R"({"type": 20, "save_id": "war"})";
  const VersusEventTriggerEvent now({1, 5000}), moved({1, 4995}), next({2, 5000});
  EXPECT_EQ(Fires(war, {now, now}), "x.");
  Restart();
  // The id is the same while the end has moved, so the first is the war already saved.
  EXPECT_EQ(Fires(war, {moved, next}), ".x");
}

TEST_F(OfferTriggersTest, AnOfferKeepsTheRewardsThatThisVersionKnows) {
  const auto offer =
      OfferFactory(State<OffersState>()).Create(Json::Parse(R"({"fabric_reward_type": "boomcrossbow",
    "items": [{"rewards": [{"reward_type": 99}, {"reward_type": 1}]}]})"));
  EXPECT_EQ(static_cast<MixedOffer&>(*offer).FabricReward, OfferFabricRewardType::BoomCrossbow);
  const auto rewards = RewardsOf(offer->GetItemByUserType({}));
  ASSERT_EQ(rewards.size(), 1u);
  EXPECT_EQ(rewards[0]->Type(), RewardType::Chest);
}

}  // namespace
}  // namespace Tovaru::Game
