/*
 * Plays the tutorial as a player would who taps what it points at, and checks which lessons he
 * meets, what they block and what is left after a restart. PlayUntil drives it: it taps the
 * target, notes the step in the list of taps, and between lessons ends battles and leaves pages by
 * code until the next lesson starts. Tests compare that list with the lessons expected. Some put
 * their own episodes in place of the real ones while the game loads, and the last ones check the
 * content itself.
 */
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "engine/core/clock.h"
#include "engine/core/text.h"
#include "engine/data/content.h"
#include "engine/render/window.h"
#include "framework/router/rout_container.h"
#include "game/api/routes.h"
#include "game/app/app_controller.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/lifecycle/battle_controller.h"
#include "game/core/asset_config.h"
#include "game/meta/chests/chests_manager.h"
#include "game/meta/slots/slots_state.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/tutorial/summon_mops_action.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/ui/tutorial/tutorial_canvas.h"
#include "game/ui/tutorial/tutorial_controller.h"

namespace Tovaru::Game {
namespace {

using app::PlayedGame;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Names = std::vector<std::string>;

// A player who taps what the tutorial points at, and nothing else while a lesson is on.
class TutorialTest : public testing::Test {
 protected:
  void Begin(const char* language = "en") {
    game.emplace(PlayedGame::Options{.player = TestPlayer::New, .language = language});
    Launch();
  }
  // The episodes stay in the fixture, so a later Restart puts them in again.
  void BeginWith(std::string json) {
    ownEpisodes = std::move(json);
    Begin();
  }
  void Restart() {
    game->Restart();
    Launch();
  }
  void Launch() {
    The<engine::Window>().SetDrawing(false);
    const auto& start = Drive().Get("Root/Application").Get<AppController>().RecentInitializationEvent();
    // Replaces the episodes at the moment the config is loaded, before the tutorial picks its
    // episode; the const_cast is needed because AssetConfig hands out a const object. With no own
    // episodes the real ones stay.
    const engine::Subscription loading = start.Subscribe([this](const auto& reached) {
      if (reached != InitializationEvent::LoadConfig || ownEpisodes.empty()) return;
      const_cast<TutorialConfig&>(AssetConfig<TutorialConfig>()).episodes =
          engine::Read<std::vector<TutorialEpisodeData>>(engine::Json::Parse(ownEpisodes));
    });
    Drive().WaitUntil([&] { return start.Get() == InitializationEvent::GameInitialized; }, "the game");
    Drive().WaitUntil([] { return State().CurrentEpisode() || State().IsComplete(); }, "the tutorial");
  }

  engine::Driver& Drive() { return *game->driver; }
  static TutorialState& State() { return The<TutorialState>(); }
  static BattleManager& Battles() { return The<BattleManager>(); }
  // Gives episode and step as "castle/tab", the form used in kLessons, and an empty text when no
  // lesson is left.
  static std::string Step() {
    const TutorialEpisode* episode = State().CurrentEpisode();
    return episode && !State().IsComplete() ? episode->data.id + "/" + episode->currentStep->data.id : "";
  }
  // Empty while a page is on its way, so that PlayFreely does nothing in between.
  static std::string Screen() {
    const auto& router = The<Managers::Router::IRouter>();
    const bool isOpen = router.CurrentRout().Get() && !router.IsOrderLoading() && !router.IsLoadingActive();
    return isOpen ? router.CurrentRout().Get()->Data()->identifier : "";
  }
  bool IsPointing() { return Drive().Find("Target") && Drive().Sees("Target"); }

  // Until the step points at something; without a step, to the end.
  void PlayUntil(const std::string& last = "") {
    // Each turn skips 0.2 s, so the limit is about 300 s of play.
    for (int turns = 0; !State().IsComplete(); ++turns) {
      ASSERT_LT(turns, 1500) << "It is stuck at " << Step() << " on " << Screen();
      // Returns with the step still untapped, so the caller can tap, restart or look at it.
      if (IsPointing() && Step() == last) return;
      if (IsPointing()) {
        TapTarget();
      } else if (!IsTutorialActive()) {
        // While a lesson is on without a target it just waits; acting then would go behind the
        // tutorial's back.
        PlayFreely();
      }
      Drive().Skip(0.2);
    }
    ASSERT_EQ(last, "");
  }

  void TapTarget() {
    // Noted before the tap, which may already lead to the next step. onLesson thus finds the
    // current step in the list.
    tapped.push_back(Step());
    if (onLesson) onLesson();
    Drive().Tap("Target");
  }

  void PlayFreely() {
    const std::string screen = Screen();
    // The dog steps belong to a running battle, so it is not cut short there.
    if (screen == "battle" && Battles().IsBattle() && !Step().starts_with("dog/arr") && Step() != "dog/tap") {
      auto& controller = The<BattleController>();
      // With 1 the first battle is lost and later ones are won, as the counter goes on below zero.
      const bool loses = battlesToLose-- > 0;
      controller.SetBattleResult(loses ? BattleResult::Defeat : BattleResult::Win);
      if (!loses)
        The<ActivitiesState>().Storyline().SetPassedLocation(The<BattleState>().Info()->CurrentLocation(),
                                                             false);
      controller.ShowReward(0).Forget();
    } else if (screen == "end_battle") {
      Battles().CloseBattle();
    } else if (screen == "chest_rewards" || screen == "dog_upgrade_info_alert") {
      Drive().Key("Escape");
    } else if (screen == "hub_battle_page" && !Battles().IsBattle()) {
      // A lesson may be about to start on the home page, so it gets a moment and the state is
      // asked again before a battle begins.
      Drive().Wait(0.2f);
      if (!IsTutorialActive() && !State().IsComplete())
        Battles().StartBattle(The<ActivitiesState>().Storyline().GetNextLocation());
    }
  }

  void ExpectAFreeHome() {
    game->WaitForHome();
    EXPECT_TRUE(State().IsComplete());
    EXPECT_FALSE(IsTutorialActive());
    EXPECT_EQ(The<engine::Clock>().TimeScale(), 1);
  }

  std::optional<PlayedGame> game;
  std::string ownEpisodes;  // in place of the real ones
  int battlesToLose = 0;
  Names tapped;
  std::function<void()> onLesson;
};

// The order in which the lessons come after a lost first battle. TutorialLeftAt counts through it
// by index, so a new lesson belongs at its place in the order.
const Names kLessons{"first_battle/welcome",  "first_battle/loot", "first_battle/upgrade",
                     "first_battle/hold_out", "castle/tab",        "castle/damage",
                     "castle/defence",        "castle/health",     "castle/home",
                     "mine/building",         "mine/take",         "mine/close",
                     "second_try/battle",     "chest/open",        "hero/tab",
                     "hero/select",           "hero/choose",       "hero/home",
                     "onwards/battle",        "dog/tap",           "double_speed/alert"};

struct TutorialInALanguage : TutorialTest, testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(Each, TutorialInALanguage, testing::Values("en", "ru"));

TEST_P(TutorialInALanguage, LeadsThroughEveryLessonAfterALostFirstBattle) {
  Begin(GetParam());
  battlesToLose = 1;
  // Runs before each tap. Drawing is on just for the picture, and 100 + the number of taps gives
  // names that sort, from 101 for the first lesson to 121 for the last.
  onLesson = [&] {
    Drive().Wait(1);
    EXPECT_THAT(Drive().Faults(), IsEmpty()) << Step();
    const char* folder = std::getenv("SCREEN_PICTURES");
    if (!folder) return;
    The<engine::Window>().SetDrawing(true);
    Drive().Step();
    Drive().SaveScreenshot(
        engine::Format("{0}/tutorial/{1}_{2}.png", folder, GetParam(), 100 + tapped.size()));
    The<engine::Window>().SetDrawing(false);
  };
  PlayUntil();
  EXPECT_EQ(tapped, kLessons);
  ExpectAFreeHome();
  const auto& upgrades = The<MetaUpgradeManager>();
  EXPECT_EQ(upgrades.GetProperty("damage")->Level(), upgrades.GetProperty("attackSpeed")->Level() + 1);
  EXPECT_EQ(upgrades.GetProperty("health")->Level(), upgrades.GetProperty("damage")->Level());
  EXPECT_NE(The<SlotsState>().HeroesSelect().at(0), "");
  game->Leave();
}

TEST_F(TutorialTest, WhoWinsAtOnceGoesFromTheMineToTheChest) {
  Begin();
  PlayUntil("first_battle/hold_out");
  Drive().Tap("Target");
  const BattleInfo& battle = game->PlayBattle([] {
    for (const char* key : {"damage", "attackSpeed", "health"}) The<BattleUpgradeManager>().Upgrade(key);
  });
  ASSERT_EQ(battle.Result().Get(), BattleResult::Win);
  Drive().WaitFor("Stage/Next");
  Drive().Wait(0.5f);
  Drive().Tap("Stage/Next");
  PlayUntil("chest/open");
  // PlayUntil stops before chest/open is tapped, so the last tap shows that second_try was left
  // out.
  EXPECT_EQ(tapped.back(), "mine/close");
}

TEST_F(TutorialTest, AnOverlayPausesTheBattleAndSwallowsTheBackKeyAndSkippingEndsItAll) {
  Begin();
  PlayUntil("first_battle/welcome");
  EXPECT_TRUE(Battles().IsPausing());
  // The back key does nothing while the overlay is up; after Skip the same key opens the pause.
  Drive().Key("Escape");
  Drive().Wait(0.5f);
  EXPECT_EQ(Screen(), "battle");
  Drive().Tap("Skip");
  EXPECT_FALSE(Battles().IsPausing());
  Drive().Key("Escape");
  Drive().WaitUntil([] { return Screen() == "pause"; }, "the pause");
  game->CloseBattle();
  ExpectAFreeHome();
  // A second start shows that the skipping was saved.
  Restart();
  ExpectAFreeHome();
}

TEST_F(TutorialTest, TheDarkMeetsTheLightOnWholePixelsInEveryWindow) {
  Begin();
  PlayUntil("first_battle/upgrade");
  for (const auto& [width, height] : {std::pair(607, 1080), {719, 1281}, {1001, 1777}}) {
    Drive().Resize(width, height);
    for (const engine::Vec2 corner : Drive().Get("Spotlight").Rect().WorldCorners()) {
      // A corner between two pixels would show a seam, so its coordinates may be off by 0.002 at
      // most, as float rounding needs.
      EXPECT_NEAR(corner.x, std::round(corner.x), 0.002f) << width;
      EXPECT_NEAR(corner.y, std::round(corner.y), 0.002f) << width;
    }
  }
}

TEST_F(TutorialTest, EndedByACodeBetweenTwoLessonsItTeachesNoMoreAndLetsTheNewsThrough) {
  Begin();
  battlesToLose = 1;
  PlayUntil("second_try/battle");
  Drive().Tap("Target");
  game->WaitForBattle();
  game->CloseBattle();
  game->WaitForHome();
  State().SetComplete(true);
  StorylineState& story = The<ActivitiesState>().Storyline();
  story.SetPassedLocation(1, true);
  for (const int32_t location : {0, 1}) story.GetLocation(location)->SetRewardState(true);
  The<Managers::Router::IRouter>().GoTo(Managers::Router::RoutKeys::Hub::hubBattlePage, {}, true);
  Drive().WaitFor("HellModeInfo");
  EXPECT_FALSE(IsTutorialActive());
  EXPECT_TRUE(State().Episodes().back().IsComplete());
}

struct TutorialLeftAt : TutorialTest, testing::WithParamInterface<std::pair<int, int>> {};
// Start and stride: 0, 3, 6 to 18, then 1 to 19, then 2 to 20. Together the runs name each of the
// 21 lessons once.
INSTANTIATE_TEST_SUITE_P(Each, TutorialLeftAt,
                         testing::Values(std::pair(0, 3), std::pair(1, 3), std::pair(2, 3)));

// Three runs share the lessons between them. What a restart skips is not met again.
TEST_P(TutorialLeftAt, AnyStepItGoesOnToTheEnd) {
  Begin();
  battlesToLose = 1;
  for (size_t i = size_t(GetParam().first); i < kLessons.size(); i += size_t(GetParam().second)) {
    SCOPED_TRACE(kLessons[i]);
    // An ASSERT leaves just the function it stands in, so without this check the loop would go on
    // after PlayUntil has failed.
    ASSERT_NO_FATAL_FAILURE(PlayUntil(kLessons[i]));
    Restart();
  }
  PlayUntil();
  ExpectAFreeHome();
  // One level each: the restarts have neither lost the free upgrade nor given it twice.
  for (const char* free : {"damage", "health"})
    EXPECT_EQ(The<MetaUpgradeManager>().GetProperty(free)->Level(), 1) << free;
}

// ---- The driver, with episodes of the test's own ----

std::string Episode(const std::string& id, const std::string& steps) {
  return R"({ "id": ")" + id + R"(", "stepDatas": [)" + steps + "] }";
}
// Ends without a comma, so it closes a step; what Alert puts before it has to end with one.
const std::string kAtHome = R"("trigger": "OpenRout", "routKey": "hub_battle_page")";
std::string Alert(const std::string& id, const std::string& more = "") {
  return R"({ "id": ")" + id + R"(", "asset": "tutorial/steps/hold_out", )" + more + kAtHome + " }";
}

TEST_F(TutorialTest, ARestartBeginsAtTheFirstStepBehindTheLastCompleteEpisodeAndTheNextAtItsEntryPoint) {
  Names list;
  for (const char* id : {"1", "2", "3", "4", "5"})
    list.push_back(Episode(id, Alert("first") + "," + Alert("entry", R"("entryPoint": true,)")));
  BeginWith("[" + engine::Join(list, ",") + "]");
  // Completing the third also completes the two before it. The restart then begins with 4 at its
  // first step, while 5 is entered at its entry point and its first step is not met.
  State().Episodes()[2].Complete();
  Restart();
  EXPECT_TRUE(State().Episodes()[0].IsComplete() && State().Episodes()[1].IsComplete());
  PlayUntil();
  EXPECT_THAT(tapped, ElementsAre("4/first", "4/entry", "5/entry"));
}

TEST_F(TutorialTest, WithNothingLeftToTeachTheHomePageIsFree) {
  // The first step marks the episode as complete, so leaving at the last one counts as having
  // learnt it.
  BeginWith("[" + Episode("only", Alert("first", R"("markAsComplete": true,)") + "," + Alert("last")) + "]");
  PlayUntil("only/last");
  Restart();
  ExpectAFreeHome();
  BeginWith("[]");
  ExpectAFreeHome();
}

TEST_F(TutorialTest, NeitherALostOverlayNorALostTargetNorAScreenOutOfReachHoldsThePlayer) {
  // Of these four steps one has no overlay, one no target, and the last waits for a page he is not
  // on; just the third can be tapped.
  const std::string steps =
      R"({ "id": "lost", "asset": "tutorial/none", "event": "HubMining", )" + kAtHome +
      R"(}, { "id": "aimless", "asset": "tutorial/steps/mine", "event": "OpenChest", )" + kAtHome + "}," +
      Alert("seen") + R"(, { "id": "elsewhere", "trigger": "OpenRout", "routKey": "mining" })";
  BeginWith("[" + Episode("only", steps) + "]");
  game->AllowError("tutorial/none");
  PlayUntil();
  EXPECT_THAT(tapped, ElementsAre("only/seen"));
  ExpectAFreeHome();
}

TEST_F(TutorialTest, StepsAreSkippedForWhoIsAheadOfThemAndATimerTakesItsSeconds) {
  const std::string ahead = R"({ "id": "way", "trigger": "SkipOpenRout", "routKey": "mining" },)" +
                            Alert("there") + R"(, { "id": "wait", "event": "Timer", "delayTime": 5, )" +
                            kAtHome + "}";
  const std::string heroes = R"({ "id": "check", "trigger": "CheckOpenHeroes" },)" + Alert("never");
  BeginWith("[" + Episode("ahead", ahead) + "," + Episode("heroes", heroes) + "]");
  // With a hero chosen the heroes episode has nothing to check, so its alert does not come.
  The<SlotsState>().SelectHero("knight", 0);
  PlayUntil("ahead/there");
  Drive().Tap("Target");
  // 3.9 s is short of the delay of 5 s, and 3.9 + 1.5 = 5.4 s is past it.
  Drive().Skip(3.9);
  EXPECT_EQ(Step(), "ahead/wait");
  Drive().Skip(1.5);
  ExpectAFreeHome();
}

TEST_F(TutorialTest, TheSpeedButtonEndsItsOwnLesson) {
  BeginWith("[" +
            Episode("double_speed", R"({ "id": "never", "trigger": "BattleX2", "routKey": "battle" })") +
            "]");
  The<HubConfig>().conditions.battleSpeedLocationIndex = -1;
  game->StartBattle(0);
  EXPECT_TRUE(State().IsComplete());
  EXPECT_FALSE(IsTutorialActive());
}

TEST_F(TutorialTest, TheSummoningCommandMarksOnlyItsSkill) {
  Begin();
  PlayUntil("first_battle/welcome");
  SummonMopsTutorialAction("call_dog").Execute(false).Forget();
  Names marked;
  World& world = The<Systems::IGameController>().GetWorld();
  for (Entity skill : Filter<Components::ExecuteTutorialTriggerTag>(world))
    marked.emplace_back(skill.Get<Components::Skill>().Id());
  EXPECT_THAT(marked, ElementsAre("call_dog"));
}

// ---- The content ----

TEST_F(TutorialTest, ItsContentFitsTogetherAndEachMistakeIsTold) {
  Begin();
  const auto faultsOf = [](const TutorialConfig& config) {
    return config.FindFaults(
        [](const std::string& key) { return The<Managers::Router::RouterConfig>().GetRout(key); },
        [](const std::string& address) {
          // The template is looked up before it is built, and building it is the way to see
          // whether it holds a TutorialCanvas.
          return The<engine::Content>().Has("templates/" + address + ".json") &&
                 engine::Instance(engine::Instantiate(address, &The<TutorialController>().GetObject()))
                     .Get()
                     ->Find<TutorialCanvas>();
        });
  };
  // A copy, so the mistakes made below do not reach the game's own config.
  TutorialConfig config = AssetConfig<TutorialConfig>();
  EXPECT_THAT(faultsOf(config), IsEmpty());
  EXPECT_EQ(config.episodes.back().id, The<BattleRewardConfig>().x2TutorialBlockId);

  config.episodes[0].stepDatas[0].routKey = "moon";
  config.episodes[0].stepDatas[1].asset = "tutorial/guide";
  config.episodes[0].stepDatas[2].id = "welcome";
  config.episodes[1].id = "first_battle";
  // Each change gives one fault, reported in the order in which they were made.
  EXPECT_THAT(faultsOf(config),
              ElementsAre(HasSubstr("no screen \"moon\""), HasSubstr("no overlay"),
                          "first_battle: welcome stands there twice", "first_battle stands there twice"));
}

TEST_F(TutorialTest, TheChestOfTheFirstLocationAlwaysHoldsAHero) {
  Begin();
  StorylineState& story = The<ActivitiesState>().Storyline();
  story.SetPassedLocation(0, false);
  ChestsManager& chests = The<ChestsManager>();
  const std::string id = chests.GetLocationChestId(story.Locations()[0].Data().chestReward->chestTier);
  // The chest is drawn at random, so one lucky draw proves nothing; 500 are tried.
  for (int draw = 0; draw < 500; ++draw) {
    const auto entries = chests.GenerateRewardChest(id, false, false).value();
    ASSERT_TRUE(std::ranges::any_of(entries, [](auto& each) { return each.rewardType == RewardType::Hero; }));
  }
}

}  // namespace
}  // namespace Tovaru::Game
