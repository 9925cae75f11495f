/*
 * Checks the clan events at two levels. The first tests feed JSON straight into the versus data,
 * its standings and the clan battle, and compare the computed results. The others run a whole core
 * against a test server, where requests can be refused, held or cut off and time is moved by hand.
 * Several of them save the core in the middle of a request and load that same save twice, to show
 * that nothing is paid, counted or charged double.
 */
#include <gmock/gmock.h>

#include "clans/core/extensions.h"
#include "clans/events/events_core.h"
#include "clans/events/versus/standings.h"
#include "clans/testing/clan_testing.h"
#include "services/clans/seed.h"

namespace Tovaru::Clans {
namespace {

using engine::Json;
using GameCore::Features::Events::EventsItemData;
using testing::Contains;
using testing::ElementsAre;
using testing::Pair;

// ---- What the server says ----

VersusEventData MapWith(std::string_view info, std::vector<std::string> clanIds = {"a", "b", "c"}) {
  // Builds the data as if the server had sent it, with "b" as the player's own clan. The player
  // list is made from the ids in the total points, so a test names its players only there.
  VersusEventData data = VersusEventData::Read(Json::Parse(info));
  std::vector<ClanPtr> clans;
  for (const std::string& id : clanIds) clans.push_back(std::make_shared<Clan>(id));
  data.SetClans(clans, "b");
  for (const std::string& id : data.UserTotalPoints.Ids())
    data.PlayerList.emplace_back(std::make_shared<GameServer::ServerPlayer>())->Id = id;
  return data;
}

TEST(VersusData, IsReadLenientlyAndAnswersZeroForWhatIsMissing) {
  // Each odd value stands for one rule of reading: 2 counts as true, a word where a number belongs
  // becomes 0, and a number in quotes is accepted even beyond 32 bits.
  const VersusEventData data =
      MapWith(R"({"battle_finished": 2, "boss_id": "x", "boss_damage": {"a": "5000000000", "b": "?"},
      "energy": {"regen": 0, "full_regen_time": -1, "buys_left": null},
      "results": {"point_bonus": [3, 7], "player_clan_points": [1, 2, -1]}})");
  EXPECT_TRUE(data.BattleFinished);
  EXPECT_EQ(data.CurrentBossId, 0);
  EXPECT_THAT(data.BossDamage.rows, ElementsAre(Pair("a", 5'000'000'000), Pair("b", 0)));
  // An energy regeneration of 0 is replaced by 10, while the missing number of buys is read as -1.
  EXPECT_EQ(std::tuple(data.Energy->EnergyRegenDate, data.Energy->FullRegenTime, data.Energy->BuysLeft),
            std::tuple(10, -1, -1));
  EXPECT_THAT(data.Results.HeldPoints, ElementsAre(2));
  // The own clan "b" has colour 1; the others follow in list order with 2 and 3.
  EXPECT_THAT(data.ClanColorIds.rows, ElementsAre(Pair("a", 2), Pair("b", 1), Pair("c", 3)));
  // An unknown user, a negative index and a point without scores must all be answerable without a
  // failure.
  EXPECT_EQ(data.UserPoints.Of("nobody").At(-1) + data.PointsScore.At(1) + StarsWithBonus(data, "a"), 0);
  EXPECT_FALSE(BarOf(data, 1).leader);
}

TEST(VersusStandings, OnlyWhoLeadsAloneGetsABonus) {
  const VersusEventData data = MapWith(R"({"results": {"point_bonus": [3, 7]},
      "points": {"clans_points": {"b": [10, 5], "a": [10, 4]}, "clans_total": {"b": 15, "a": 14}}})",
                                       {"a", "b"});
  // The first point is tied at 10, so its bonus of 3 goes to nobody. On the second "b" leads by 5
  // to 4 and gets 7, which makes 15 + 7 = 22, while "a" stays at its total of 14.
  EXPECT_EQ(StarsWithBonus(data, "b"), 22);
  EXPECT_EQ(StarsWithBonus(data, "a"), 14);
}

TEST(VersusStandings, TheBarPutsTheLeaderFirst) {
  const VersusEventData data = MapWith(R"({"points": {"clans_points":
      {"a": [5, 4, 2, 1, 9, 0], "b": [3, 4, 7, 1, 1, 0], "c": [0, 1, 2, 6, 1, 0]}}})");
  using Order = std::array<size_t, 3>;
  // One entry for each point: the leader's index, if there is one, and the order of the clans.
  // Point 2 is tied at 4 and point 6 has no scores, so neither has a leader and both are ordered
  // 2, 1, 0.
  const std::pair<std::optional<size_t>, Order> expected[] = {
      {0, {0, 1, 2}}, {{}, {2, 1, 0}}, {1, {1, 2, 0}}, {2, {2, 0, 1}}, {0, {0, 2, 1}}, {{}, {2, 1, 0}}};
  for (int32_t point = 1; point <= 6; ++point)
    EXPECT_EQ(std::pair(BarOf(data, point).leader, BarOf(data, point).order), expected[point - 1]) << point;
  // Clan "a" has 5 of the 5 + 3 + 0 scores on point 1, and 5 / 8 is 0.625. On point 6 the sum is
  // 0, and the share must come out as 0 rather than as a division by it.
  EXPECT_EQ(BarOf(data, 1).segments[0].share, 0.625f);
  EXPECT_EQ(BarOf(data, 6).segments[0].share, 0);
}

TEST(VersusStandings, ClansAndPlayersAreRanked) {
  const auto steps = [](const char* places) {
    std::string text;
    const VersusEventData data = MapWith(std::string(R"({"results": {"places": )") + places + "}}");
    for (const PodiumStep& step : PodiumOf(data)) text += step.clan->Id + std::to_string(step.place);
    return text;
  };
  // Clans that share a place both stand on it, and the next one keeps the place the server gave,
  // here 3. The second case shows that the steps go by place and not by list order.
  EXPECT_EQ(steps(R"({"a": 1, "b": 1, "c": 3})"), "a1b1c3");
  EXPECT_EQ(steps(R"({"a": 2, "b": 1, "c": 3})"), "b1a2c3");

  std::vector<std::tuple<int, int, bool>> rows;
  const VersusEventData data =
      MapWith(R"({"min_stars": 6, "players_points_total": {"1": 0, "2": 10, "3": 5, "4": 10, "5": 0}})");
  for (const Leader& each : LeadersOf(data))
    rows.emplace_back(each.position, each.contribution, each.isRewarded);
  // The points add up to 25, so 10 is 40 percent and 5 is 20. Equal scores of 10 share position 1
  // and the next position is 2, but the players without points get positions of their own, 3 and
  // 4. Only the two with 10 reach the 6 stars needed for a reward.
  EXPECT_EQ(rows,
            (decltype(rows){{1, 40, true}, {1, 40, true}, {2, 20, false}, {3, 0, false}, {4, 0, false}}));
  // Pins the exact figure: 53 of 100 points is given as 52.
  EXPECT_EQ(LeadersOf(MapWith(R"({"players_points_total": {"1": 53, "2": 47}})"))[0].contribution, 52);
}

TEST(ClanBattle, KeepsItsOrderAndTheNewerOfTwoScores) {
  Battle battle(Json::Parse(R"({"id": 4, "clans": [{"id": "a", "score": 10, "time_upd": 50}, null,
      {"id": "b", "score": 10, "time_upd": 40}, {"id": "gone", "score": 1}]})"));
  // The scores are equal, so the clan that reached its score earlier, at 40 against 50, comes
  // first.
  EXPECT_EQ(battle.ClansData().at(0).id, "b");
  // An answer about another battle is refused, which is why BattleEvent drops the old battle
  // before it loads a new id.
  EXPECT_FALSE(battle.Update(Json::Parse(R"({"id": 5})")));
  // The score of "a" is dated 49, older than the known 50, so its 10 stays. The one of "b" is
  // newer and replaces 10 by 3, even though it is lower. The clan "gone" is not in the answer and
  // leaves the list.
  EXPECT_TRUE(battle.Update(Json::Parse(R"({"id": 4, "clans": [{"id": "a", "score": 2, "time_upd": 49},
      {"id": "b", "score": 3, "time_upd": 60}]})")));
  ASSERT_EQ(battle.ClansData().size(), 2u);
  EXPECT_EQ(std::pair(battle.ClansData()[0].Score, battle.ClansData()[1].Score), std::pair(10.0, 3.0));
}

// ---- Against the server ----

struct NotingGame final : IVersusEventGameModule, IVersusGeneratedEventState {
  void OnEventExecuted() override {}
  engine::Task<AsyncResultOf<IVersusGeneratedEventState*>> GenerateEvent() override {
    // Counts the generated maps, so that a test can tell whether an answer was taken for a new map
    // or for the one already known.
    ++maps;
    co_return this;
  }
  IVersusGeneratedEventState& CreateStateInstance() override { return *this; }
  // The count is part of the saved state, so loading a save may change it.
  Json ToJson() const override { return Json::Object({{"maps", maps}}); }
  void FromJson(const Json& saved) override { maps = saved["maps"].AsInt(); }
  const Point* GetPointById(int32_t) const override { return nullptr; }
  bool CanAttackPoint(const Point&) const override { return true; }
  std::string GetAttackRestrictLocalized(const Point&) const override { return ""; }
  std::string GetMapPointLocalization(const Point&) const override { return ""; }
  int32_t GetPointsReward(const Point*) const override { return 0; }
  // Keeps the id that the module hands to the game, because SendBattleFinished needs it later.
  void TryStartBattle(int32_t, const std::string& id, IVersusGeneratedEventState*) override { battleId = id; }
  void BattleEndConfirmSuccess(const VersusEventData& data) override {
    confirmed = data.Points.ClansTotalPoints.Of("1");
  }
  // Only the first place has a chest, so a claim for another place must leave the paid list as it
  // is.
  const VersusChest* GetChestByPlace(int32_t place) const override { return place == 1 ? &chest : nullptr; }
  Block<> ApplyReward(VersusChest& given) override { return paid.push_back(given.ClanPlace), Block<>(); }

  int32_t maps = 0, confirmed = 0;
  std::string battleId;
  VersusChest chest{1};
  std::vector<int32_t> paid;
};

// Runs the events module inside a test core, with NotingGame in the place of the game. The module
// copies the settings when it is made, so a test has to change them before Start.
struct EventsTest : ClanCoreTest {
  void Start() {
    engine::The<ClanExtensions>().events = [this](ClanCore& made) {
      auto module = std::make_unique<EventsCore>(made, settings);
      // The game's side has to be given before the module goes to the core. The tests below rely
      // on these numbers: a won point is locked for 3600 seconds, and refills cost 10, 20 and 30.
      module->VersusEvent().Initialize(side, {3600, 2, {10, 20, 30}});
      events = module.get();
      return module;
    };
    Begin();
    clans.Join();
    // Drops the requests of the start itself, so that a test counts only its own.
    clans.TakeSent();
  }
  VersusEvent& Versus() { return events->VersusEvent(); }
  // Plays one battle from start to report. The id is read only after the start, which is what sets
  // it, and a failed start ends this helper but not the test that called it.
  void Fight(int32_t point, bool win, int32_t score = 0) {
    ASSERT_TRUE(Await(Versus().Battles().StartBattle(point)).Success());
    Await(Versus().Battles().SendBattleFinished(point, side.battleId, win, score));
    clans.Settle();
  }
  void EndTheMap() {
    // One second past the end, so that the following request finds the map finished.
    PassTime(Versus().TimeLeft() + 1);
    Await(Versus().GetMainInfo());
  }

  ClanEventsSettings settings{.versusEventEnabled = true, .eventViewConfig = {.mapPointIds = {1, 2}}};
  NotingGame side;
  EventsCore* events = nullptr;
  GameCore::Features::Events::EventsFeature& calendar = Add<GameCore::Features::Events::EventsFeature>();
};

engine::Task<> NoteAnswer(VersusEvent* event, std::vector<std::string>* heard, bool asksAgain = false) {
  heard->push_back((co_await event->GetMainInfo()).Success() ? "yes" : "no");
  // Asks from within the continuation of the first answer, at the moment when the shared request
  // is just being completed.
  if (asksAgain) co_await NoteAnswer(event, heard);
}

TEST_F(EventsTest, CallersShareARequestWhichIsRepeatedAndKeepsTheOldDataWhenItFails) {
  Start();
  const VersusDataPtr before = Versus().Data();
  ASSERT_EQ(before->ClanList.size(), 3u);
  std::vector<std::string> heard;
  const auto listening = Versus().OnEventStateChanged().Subscribe([&](auto&) { heard.push_back("changed"); });
  // Three refusals use up all the tries of one request. Since the three callers share it, each
  // hears a single "no".
  Refuse("battle/get-info", 500, 3);
  for (int i = 0; i < 3; ++i) NoteAnswer(&Versus(), &heard).Forget();
  clans.Settle();
  // The map's info arrives this time but its clans do not, and that too counts as a failure of the
  // whole.
  Refuse("clan/get-clans", 500);
  NoteAnswer(&Versus(), &heard).Forget();
  clans.Settle();
  EXPECT_THAT(std::exchange(heard, {}), ElementsAre("no", "no", "no", "no"));
  // The same object as before, not merely equal data; no "changed" was heard either.
  EXPECT_EQ(Versus().Data(), before);

  clans.TakeSent();
  // One refusal fewer than above, so the last try succeeds.
  Refuse("battle/get-info", 500, 2);
  NoteAnswer(&Versus(), &heard, true).Forget();
  NoteAnswer(&Versus(), &heard).Forget();
  clans.Settle();
  // Both callers are answered before the change is announced. The call made from inside an answer
  // starts a request of its own, hence the second "yes" and "changed".
  EXPECT_THAT(heard, ElementsAre("yes", "yes", "changed", "yes", "changed"));
  EXPECT_EQ(clans.CountSent("battle/get-info"), 2u);
}

TEST_F(EventsTest, AWinLocksItsPointUntilItsTimeOrTheNextMap) {
  Start();
  // The first report of the win is refused, yet it must reach the server without the test sending
  // it again.
  Refuse("battle/finish", 500);
  Fight(1, true, 2);
  EXPECT_EQ(Versus().Data()->Points.ClansTotalPoints.Of("1"), 3) << "it is told again";
  Fight(2, false);
  // The win locks point 1 for 3600 seconds, of which a few have passed; the lost battle on point 2
  // locks nothing.
  EXPECT_NEAR(Versus().Battles().LockLeft(1), 3590, 3);
  EXPECT_EQ(Versus().Battles().LockLeft(2), 0);
  // Two battles have cost one energy each, from 5 down to 3.
  EXPECT_EQ(Versus().Energy().CurrentEnergy, 3);
  Await(Versus().Battles().ConfirmBattleEnd());
  EXPECT_EQ(side.confirmed, 3);

  Json section = events->ToJson();
  // An unreadable saved state clears what was known, so the lock seen below can come only from the
  // good save loaded after it.
  events->FromJson(Json::Parse(R"({"vrssEvnt": {"state": {"versus_event_info": "{"}}})"));
  EXPECT_EQ(Versus().Battles().LockLeft(1), 0);
  Json& info = section.At("vrssEvnt").At("state").At("versus_event_info");
  info = Json::Parse(info.Text()).Set("event_id", 0).Write();  // an earlier version knew only the end
  side.maps = 0;
  events->FromJson(section);
  Await(Versus().GetMainInfo());
  // Moves the end time by a few seconds without making it another map: the lock stays and no
  // second map is generated.
  engine::The<engine::WallClock>().Advance(-5);  // the server's dates follow
  Await(Versus().GetMainInfo());
  EXPECT_GT(Versus().Battles().LockLeft(1), 3500);
  EXPECT_EQ(side.maps, 1);

  // An end time this far off does mean the next map, so the lock is gone and another map is
  // generated.
  Respond("battle/get-info", R"({"info": {"end_time": 9000000000}})");
  Await(Versus().GetMainInfo());
  EXPECT_EQ(Versus().Battles().LockLeft(1), 0);
  EXPECT_EQ(side.maps, 2);
}

TEST_F(EventsTest, ABattleThatEndsAfterTheMapIsNotReported) {
  Start();
  Await(Versus().Battles().StartBattle(1));
  // Exactly to the end, with no second more: the last moment already counts as over.
  PassTime(Versus().TimeLeft());
  Await(Versus().Battles().SendBattleFinished(1, side.battleId, true, 1));
  EXPECT_EQ(clans.CountSent("battle/finish"), 0u);
  EXPECT_EQ(Versus().Battles().LockLeft(1), 0);
}

TEST_F(EventsTest, ARefillIsPaidOnlyWhenTheServerHasGivenIt) {
  Start();
  Fight(1, false);
  game.hardCurrency = 100;
  Refuse("battle/buy-energy", 500);
  // The refusal comes before the payment, so the 100 are untouched.
  EXPECT_EQ(Await(Versus().Refills().PurchaseEnergy(0)).ErrorCode, kLocalFailure);
  EXPECT_EQ(game.hardCurrency, 100);
  for (int32_t index = 0; index < 4; ++index) {
    // The first purchase fills the energy lost in the last battle, and the second finds it full.
    // It still succeeds, but must cost nothing.
    for (int repeat = 0; repeat < 2; ++repeat)  // full energy is not sold
      EXPECT_TRUE(Await(Versus().Refills().PurchaseEnergy(index)).Success());
    EXPECT_EQ(Versus().Energy().CurrentEnergy, index < 3 ? 5 : 4);
    Fight(1, false);
  }
  // Three refills were paid, 10 + 20 + 30 = 60 of the 100. The fourth round left the energy at 4
  // and took nothing.
  EXPECT_EQ(game.hardCurrency, 40);
  // An index beyond the list gets the last price.
  EXPECT_EQ(Versus().Refills().GetEnergyResetPriceById(5), 30);
}

TEST_F(EventsTest, APrizeIsPaidOnceAndByThePlaceOfItsOwnMap) {
  Start();
  Fight(1, true, 5);
  EXPECT_FALSE(Await(Versus().Prize().GetReward()).Success()) << "the map still runs";
  EndTheMap();
  const VersusDataPtr map = Versus().Data();
  EXPECT_TRUE(Await(Versus().Prize().GetReward()).Result);
  EXPECT_THAT(side.paid, ElementsAre(1));

  const auto takeInCalendar = [this](EventsItemData item) {
    Respond("events/check-reward", "{}");
    Respond("events/event-reward", R"({"successful": true})");
    EXPECT_TRUE(Await(calendar.TakeReward(std::move(item))).Success());
  };
  // The end date differs by 5 seconds but the event is the same, so this is the prize already paid
  // on the map.
  takeInCalendar({.eventId = map->EventId, .place = 1, .endDate = map->EndTime - 5});
  Respond("battle/grab-reward", R"({"successful": true})");
  // Even though the server would now agree, the map's own claim finds the prize taken.
  EXPECT_FALSE(Await(Versus().Prize().GetReward()).Result);
  takeInCalendar({.place = 2, .endDate = 7});
  EXPECT_THAT(side.paid, ElementsAre(1)) << "and the second place has no chest";
  // Another end date means another map, whose first place is paid in its own right.
  takeInCalendar({.place = 1, .endDate = 8});
  EXPECT_THAT(side.paid, ElementsAre(1, 1));
}

struct PrizeTest : EventsTest {
  void LoseItsAnswers(const char* command, const std::function<Outcome()>& take);
};

TEST_F(PrizeTest, OnTheMapIsNotLostWithItsAnswer) {
  LoseItsAnswers("battle/grab-reward", [this] { return WithoutResult(Versus().Prize().GetReward()); });
}

TEST_F(PrizeTest, InTheCalendarIsNotLostWithItsAnswer) {
  LoseItsAnswers("events/event-reward",
                 [this] { return calendar.TakeReward({.eventId = Versus().Data()->EventId, .place = 1}); });
}

// Loses the answer to a claim in two ways, and is shared by the claim on the map and the one in
// the calendar. At first the connection fails and nothing may be paid. Then the claim is saved
// while its answer is held back, and that save is loaded twice.
void PrizeTest::LoseItsAnswers(const char* command, const std::function<Outcome()>& take) {
  Start();
  Fight(1, true, 5);
  EndTheMap();
  answers.Replace(command, engine::Answers::NoConnection(), 1);
  EXPECT_FALSE(Await(take()).Success());
  clans.Settle();
  EXPECT_THAT(side.paid, ElementsAre()) << "the server still owes it";

  answers.Hold(command);
  const Outcome taking = take();
  driver.WaitUntil([&] { return answers.Held(command) > 0; }, "the claim");
  const Json midClaim = core->ToJson();
  // With this command cut off as well, the open claim cannot be settled, not even days later, and
  // the chest has to wait.
  answers.Replace("close-deal", engine::Answers::NoConnection());
  driver.Wait(41);
  EXPECT_FALSE(Await(taking).Success());
  PassTime(3 * 24 * 3600);
  Await(Versus().GetMainInfo());
  EXPECT_THAT(side.paid, ElementsAre());

  answers.Restore("close-deal");
  // Both restarts load the same save, made in the middle of the claim. The paid list is not
  // emptied in between, so a single 1 after the second restart proves that it paid nothing more.
  for (int restart = 0; restart < 2; ++restart) {
    core->InitState(midClaim);
    clans.Validate();
    EXPECT_THAT(side.paid, ElementsAre(1));
  }
}

TEST_F(EventsTest, AnOpenClaimOfAnEarlierVersionIsPaidOnce) {
  Start();
  for (int restart = 0; restart < 2; ++restart) {
    events->FromJson(Json::Parse(R"({"vrssEvnt": {"state": {"open_claim": {"end_date": 9, "place": 1}}}})"));
    clans.Validate();
    // Again one list for both restarts: the second load of the same open claim must add nothing.
    EXPECT_THAT(side.paid, ElementsAre(1));
  }
  EXPECT_TRUE(Versus().Prize().IsRewardTaken({0, 9}));
}

TEST_F(EventsTest, AResultThatTheServerHasNotHeardIsToldAtTheNextStart) {
  Start();
  Await(Versus().Battles().StartBattle(1));
  answers.Replace("battle/finish", engine::Answers::NoConnection());
  Versus().Battles().SendBattleFinished(1, side.battleId, true, 2).Forget();
  // Saved right after the report was begun, as if the game had been closed before any answer.
  const Json killed = core->ToJson();
  driver.Wait(25);
  answers.Restore("battle/finish");
  for (int restart = 0; restart < 2; ++restart) {
    core->InitState(killed);
    EXPECT_GT(Versus().Battles().LockLeft(1), 0) << "it is in the same save";
    clans.Validate();
    Await(Versus().GetMainInfo());
    // The win is loaded and told twice, but the total stays 3 and does not grow with the second
    // restart.
    EXPECT_EQ(Versus().Data()->Points.ClansTotalPoints.Of("1"), 3);
  }
}

TEST_F(EventsTest, AStartWhoseAnswerIsLostCostsItsEnergyOnce) {
  Start();
  answers.Hold("battle/start");
  const Outcome starting = Versus().Battles().StartBattle(1);
  // Long enough for the start to be sent, so that the save holds it without its answer.
  driver.Wait(1);
  const Json killed = core->ToJson();
  driver.Wait(10);
  EXPECT_FALSE(Await(starting).Success());
  answers.Restore("battle/start");
  core->InitState(killed);
  Fight(1, false);
  Fight(1, false);
  // Three starts were asked for, but only 2 of the 5 energy are gone, so the one with the lost
  // answer was not charged in addition.
  EXPECT_EQ(Versus().Energy().CurrentEnergy, 3);
}

TEST_F(EventsTest, SwitchedOffItAsksNothing) {
  settings.versusEventEnabled = false;
  Start();
  EXPECT_EQ(Await(Versus().GetMainInfo()).ErrorMessage, "Event disabled from config!");
  EXPECT_FALSE(Await(Versus().Battles().StartBattle(1)).Success() ||
               Await(Versus().Refills().BuyFullEnergy(0)).Success());
  // The refusals come from the module itself, before anything is sent.
  EXPECT_THAT(clans.TakeSent(), ElementsAre());
}

TEST_F(EventsTest, AClanBattleIsAnnouncedFollowedAndPaidOnce) {
  settings.battleEventEnabled = true;
  params.At("events").Set("battle", Json::Parse(R"({"time_to_alert": 3600, "pers_prizes_count": 1})"));
  // The battle begins 4000 seconds from now and lasts 1000. That is outside the alert time of 3600
  // at first, and inside it after 500 seconds have passed.
  clans.ChangeSeed([](services::ClanSeed& seed) { seed.clanBattles = {{4000, 1000, 1}}; });
  Start();
  clans.Validate();
  BattleEvent& event = events->BattleEvent();
  EXPECT_FALSE(event.EventInProcess());
  PassTime(500);
  EXPECT_TRUE(event.EventInProcess());

  // Now about 4100 seconds in, the battle runs and the score counts for it; the next 1000 lead
  // past its end at 5000.
  PassTime(3600);
  game.score += 25;
  Await(core->UpdateScore());
  PassTime(1000);
  clans.Validate();
  ASSERT_TRUE(event.Battle() && event.Battle()->FinalBattleDataWasLoaded);
  clans.TakeSent();
  // The validation has just loaded the battle, so an unforced call within the two minutes sends
  // nothing.
  event.SynchronizeBattle(false);
  clans.Settle();
  EXPECT_EQ(clans.CountSent("clan-user/battle-info"), 0u);

  Refuse("clan-user/grab-battle-reward", 500);
  Await(event.TakeTopReward());
  // A failed request settles nothing, so the player may claim again. Only an answer from the
  // server marks the reward as taken.
  EXPECT_TRUE(event.CanTakeTopReward());
  // The second round finds both rewards taken, and each may appear only once among the game's
  // calls.
  for (int i = 0; i < 2; ++i) {
    Await(event.TakeTopReward());
    event.TakeBattleReward();
    clans.Settle();
  }
  EXPECT_THAT(game.calls, Contains("GiveClanTopReward 1").Times(1));
  EXPECT_THAT(game.calls, Contains("GiveClanBattleReward 1").Times(1));
  // The battle is over and nothing is owed any more, which ends the event.
  EXPECT_FALSE(event.EventInProcess());
  EXPECT_EQ(events->ToJson()["bttlEvnt"]["rwrd_id"], Json(event.Battle()->Id()));

  Await(core->LeaveClan());
  // Leaving the clan sets the battle id to -1, which drops the battle and empties the leaders
  // without asking the server about them.
  EXPECT_FALSE(event.Battle());
  EXPECT_THAT(event.LeaderTop(), ElementsAre());
}

}  // namespace
}  // namespace Tovaru::Clans
