/*
 * Tests that drive a battle card and a battle screen with a seeded server and a clock moved by
 * hand. The fixture registers two recording subclasses and the templates that name them, sets the
 * configuration, and only then begins the core and injects a card container. The tests move time,
 * upload scores or make requests fail, and look at what the subclasses noted. The order in the
 * fixture matters, because types, templates and template names must be known before anything is
 * built from them.
 */
#include "clans/events_ui/cards/event_cards.h"

#include <gmock/gmock.h>

#include "clans/events_ui/declare.h"
#include "clans/testing/clan_testing.h"
#include "engine/data/content.h"
#include "services/clans/seed.h"

namespace Tovaru::Clans {
namespace {

using engine::The;
using Rating = std::map<int32_t, std::string>;

// Takes the place of a game's own card: it counts the external checks and keeps the last title
// given for each position, so a reload overwrites instead of adding.
struct TestCard final : BattleEventCard {
  void ExternalCheck() override { ++checks; }
  void OnClanLoaded(int32_t position, const ClanPtr& clan, const BattleClanData&) override {
    rating[position] = clan->Title;
  }
  int32_t checks = 0;
  Rating rating;
};

struct TestBattleScreen final : BattleEventFragment {
  void OnClanLoaded(int32_t position, const ClanPtr& clan, const BattleClanData&) override {
    rating[position] = clan->Title;
  }
  Rating rating;
};

// One battle begins in 100 seconds and lasts for 1000; the next one is announced long before.
struct EventCardsTest : ClanCoreTest {
  EventCardsTest() {
    The<engine::ComponentTypes>().Add<TestCard>("TestCard");
    The<engine::ComponentTypes>().Add<TestBattleScreen>("TestBattleScreen");
    The<engine::Content>().Add(std::make_shared<std::map<std::string, std::string>>(std::map<std::string,
                                                                                             std::string>{
        {"templates/card.json", R"({"name": "Card", "rect": "fill", "components": [{"type": "TestCard"}]})"},
        {"templates/battle_screen.json",
         R"({"name": "Battle", "use": "fragments/fragment", "components": [{"type": "TestBattleScreen"}]})"}}));
    DeclareClanEventScreens();
    The<ClanExtensions>().events = [](ClanCore& made) {
      return std::make_unique<EventsCore>(
          made, ClanEventsSettings{.battleEventEnabled = true, .battleEventCard = "card"});
    };
    config.configuration.externalFragments.battleEvent = "battle_screen";
    params.At("events").At("battle").Set("time_to_alert", 3600);
    clans.ChangeSeed([](services::ClanSeed& seed) { seed.clanBattles = {{100, 1000}, {4000, 1000}}; });
    Begin();
    clans.Join();
    clans.Validate();
    auto& errors = engine::Instantiate("states/shared_error", canvas).Get<GameCore::ErrorController>();
    container = &canvas->AddChild("Cards").Add<EventCardsContainer>();
    container->Inject(*core, fragments, errors);
    driver.Step(2);
  }
  // Searched anew on each call, so it turns null once the container has destroyed the card.
  TestCard* Card() const { return container->GetObject().FindBelow<TestCard>(); }
  BattleEvent& Event() const { return FindEventsCore()->BattleEvent(); }
  void Pass(int64_t seconds) {
    PassTime(seconds);
    driver.Wait(4);
  }
  void Score() {
    game.score += 25;
    Await(core->UpdateScore());
  }

  // A system apart from Screens::CoreScreens(), through which the last test opens its screen.
  FragmentsSystem fragments{nullptr, std::make_shared<Screens::FragmentCatalogue>()};
  EventCardsContainer* container = nullptr;
};

TEST_F(EventCardsTest, ACardFollowsItsBattleAndGoesWhenThatIsPaid) {
  ASSERT_TRUE(Card());
  Pass(110);
  EXPECT_EQ(Card()->State(), CardState::InBattle);
  Score();
  // The clock goes from 110 to 1110 here, past the end at 100 + 1000 = 1100, while the next battle
  // begins only at 4000.
  Pass(1000);
  EXPECT_EQ(Card()->State(), CardState::EndBattle);
  EXPECT_EQ(Card()->rating, (Rating{{1, "Iron Wolves"}}));
  Event().TakeBattleReward();
  driver.Wait(2);
  EXPECT_FALSE(Card());
}

TEST_F(EventCardsTest, AFailureOffersToTryAgainUnlessErrorsAreBlocked) {
  container->BlockErrors();
  // Two refusals: the first is used up while errors are blocked, the second brings up the Retry
  // button, so the request made by the tap gets through.
  Refuse("clan-user/battle-info", 500, 2);
  Event().SynchronizeBattle(true);
  clans.Settle();
  EXPECT_FALSE(driver.Sees("Retry"));
  container->UnblockErrors();
  EXPECT_EQ(Card()->checks, 1);
  Event().SynchronizeBattle(true);
  driver.Tap("Retry");
  driver.WaitForNo("Retry");
  EXPECT_TRUE(Event().IsSynchronizeSuccess());
}

TEST_F(EventCardsTest, TheGamesScreenIsGivenTheRating) {
  Pass(110);
  Score();
  Screens::CoreScreens()->OpenFragment(ClanFragmentKind::BattleEvent);
  driver.Step(2);
  Event().SynchronizeBattle(true);
  clans.Settle();
  EXPECT_EQ(driver.Get("Battle").Get<TestBattleScreen>().rating, (Rating{{1, "Iron Wolves"}}));
}

}  // namespace
}  // namespace Tovaru::Clans
