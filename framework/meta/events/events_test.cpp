/*
 * Runs the events feature on mock data and checks its three counters, its marks for viewed events
 * and taken rewards, its save section and its calls to handlers. The fixture adds the feature and
 * starts it; the tests then ask for the main info, mark events and compare the counters before and
 * after. A further test needs no fixture and reads an answer straight from JSON.
 */
#include <gmock/gmock.h>

#include "framework/meta/events/events_feature.h"
#include "framework/testing/feature_testing.h"

namespace Tovaru::GameCore::Features::Events {
namespace {

using engine::Json;
using engine::The;
using testing::ElementsAre;

// Stands in for a game's handler of event type 1 and counts the calls that reach it. The tests
// switch isAvailable to see whether the route is asked first.
struct Handler final : IEventRouteHandler, IEventRewardHandler {
  int32_t EventTypeId() const override { return 1; }
  bool IsRouteAvailable() const override { return isAvailable; }
  void OpenEvent(const EventsItemData&) override { ++opened; }
  void TakeEventReward(const EventsItemData&) override { ++granted; }
  bool isAvailable = true;
  int opened = 0, granted = 0;
};

struct EventsTest : FeatureTest {
  // Members are initialised before the constructor body runs, so the feature has been added by the
  // time Start is called.
  EventsTest() { Start(); }
  // The order is history, current, future, and the expected triples below follow it.
  std::vector<int32_t> Counters() {
    return {calendar.GetHistoryEventCounter(), calendar.GetCurrentEventCounter(),
            calendar.GetFutureEventCounter()};
  }
  EventsFeature& calendar = Add<EventsFeature>(EventsFeatureConfig{.useNetworkMock = true});
};

// Starts from 2, 1 and 5. Viewing one future event turns 5 into 4, and taking one reward of the
// history turns 2 into 1.
TEST_F(EventsTest, CountersFallWithMarksOfWhichTheViewedAreForgottenWithTheirEvents) {
  EXPECT_THAT(Counters(), ElementsAre(0, 0, 0));
  // The counters are zero until the info has been asked for. The mock's answer is there as soon as
  // this call returns, so nothing has to wait for it.
  calendar.GetMainInfo().Forget();
  EXPECT_THAT(Counters(), ElementsAre(2, 1, 5));
  calendar.SetEventViewed(calendar.Data()->futureEvents[1].Key());
  // No event has this key. The mark changes no counter and is absent from the section saved below.
  calendar.SetEventViewed({99, 1});
  calendar.SetRewardTaken(calendar.Data()->historyEvents[1].Key());
  EXPECT_THAT(Counters(), ElementsAre(1, 1, 4));
  const Json section = calendar.GenerateSaveData();
  EXPECT_EQ(section.Write(), R"({"viewed_events":[{"event_id":4,"end_date":1700176400}],)"
                             R"("events_with_taked_rewards":[{"event_id":1,"end_date":1699913600}]})");
  // Writing again after reading must give an equal section, so no mark is lost or doubled on the
  // way.
  calendar.PrepareFromSave(section);
  EXPECT_EQ(calendar.GenerateSaveData(), section);

  The<engine::WallClock>().Advance(-5);  // somebody has set it right, and all dates follow
  // Fetches the events again under the changed clock. The counts stay at 1, 1 and 4, so the marks
  // still find their events.
  calendar.GetMainInfo().Forget();
  EXPECT_THAT(Counters(), ElementsAre(1, 1, 4));
}

// Here the save holds bare end dates in place of pairs of id and end. They still have to lower the
// counters, one in the history and one in the future.
TEST_F(EventsTest, AnEarlierVersionHasMarkedThemByTheirEnds) {
  calendar.PrepareFromSave(
      Json::Parse(R"({"viewed_events":[1700172800],"events_with_taked_rewards":[1699998200, 7]})"));
  calendar.GetMainInfo().Forget();
  EXPECT_THAT(Counters(), ElementsAre(1, 1, 4));
  // The save names no id 2: the end date 7 alone is enough for the reward to count as taken.
  EXPECT_TRUE(calendar.IsContainsInRewardsTaken({2, 7}));
}

TEST_F(EventsTest, AHandlerServesItsTypeUntilItIsUnregistered) {
  Handler handler;
  // Registered twice but unregistered once below, after which no call may arrive.
  for (int i = 0; i < 2; ++i) calendar.RegisterRouteHandler(&handler);
  calendar.RegisterRewardHandler(&handler);
  for (int i = 0; i < 2; ++i)
    EXPECT_TRUE(calendar.TakeReward({.eventType = 1, .endDate = 5}).Result().Success());
  // Both requests succeed, yet the handler grants once: asking again for a reward already taken is
  // no failure.
  EXPECT_EQ(handler.granted, 1);

  calendar.OpenEvent({.eventType = 1});
  calendar.OpenEvent({.eventType = 0});
  handler.isAvailable = false;
  calendar.OpenEvent({.eventType = 1});
  // Available again, so that the next call can fail to arrive only because the handler is
  // unregistered.
  handler.isAvailable = true;
  calendar.UnregisterRouteHandler(&handler);
  calendar.OpenEvent({.eventType = 1});
  EXPECT_EQ(handler.opened, 1);
}

TEST(EventsDataTest, WhatAnAnswerLeavesOutHasItsMeaningAndNonsenseIsRefused) {
  const auto data =
      EventsData::FromJson(Json::Parse(R"({"history": [{"start_date": 7, "got_reward": null}, 3]})"));
  // Of the two entries the bare 3 is dropped. This is an assertion that stops the test, because
  // the next lines index the first element.
  ASSERT_EQ(data->historyEvents.size(), 1u);
  // Without an end date the event takes its start date, 7, as its end.
  EXPECT_EQ(data->historyEvents[0].endDate, 7);
  EXPECT_FALSE(data->historyEvents[0].canTakeReward);
  EXPECT_TRUE(data->futureEvents.empty());
  for (const char* text : {"5", "[]", R"({"current_event": "soon"})"})
    EXPECT_FALSE(EventsData::FromJson(Json::Parse(text))) << text;
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Events
