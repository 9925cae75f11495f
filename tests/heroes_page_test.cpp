/*
 * Plays the heroes page as a user does, by taps on named parts of the screen, and then compares
 * what is shown with what the managers hold. The fixture brings a late player to the page and
 * counts how often the hub's field is opened again. A change of the army reaches the slots at once
 * but the field only later, so many tests are about when that rebuild comes, what covers it and
 * what must not be disturbed by it. The last two tests look at the texts of skills and times
 * without tapping anything.
 */
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "engine/data/translations.h"
#include "game/api/hero_stat_alert_data.h"
#include "game/api/routes.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/battle/flow/lifecycle/requests.h"
#include "game/battle/flow/locations/locations_controller.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/new_board_manager.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/ui/progression/hero_alert/hero_view_model.h"
#include "game/ui/progression/heroes/heroes_canvas.h"

namespace Tovaru::Game {
namespace {

using namespace Managers::Router;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// The tests count on what this player starts with: knight and archer in the first two slots, the
// third slot still for sale, and four open heroes. Members are destroyed in reverse order, so
// phases goes before rebuilds, which its callback writes, and before game, which driver refers to.
struct HeroesPageTest : testing::Test {
  HeroesPageTest() {
    game.WaitForHome();
    driver.Tap("HeroesTab");
    driver.WaitFor("Heroes/Page/InfoButton");
    // Subscribed only once the page is there, so that openings of the field on the way to it are
    // not counted.
    phases = The<BattleState>().Phase().SubscribeToChanges(
        [this](FieldPhase phase) { rebuilds += phase == FieldPhase::Opening; });
  }

  // The ids come in the order in which AllBelow meets the cards, and the tests compare that order
  // too.
  std::vector<std::string> Cards(const std::string& grid) const {
    std::vector<std::string> keys;
    for (const HeroItem* card : driver.Get(grid).AllBelow<HeroItem>()) keys.push_back(card->IdHero());
    return keys;
  }
  static std::vector<std::string> Army() { return The<SlotManager>().GetSelectHeroesId(); }
  static double Held(CurrencyType type) { return The<MetaCurrencyManager>().GetCurrency(type); }
  // Sets an exact balance by spending all that is held and then adding the amount, so a test can
  // tell from a rest of 0 that a price was charged once.
  static void Hold(CurrencyType type, double amount) {
    The<MetaCurrencyManager>().Buy({type, Held(type)});
    The<MetaCurrencyManager>().AddCurrency(type, amount);
  }
  template <class Tag>
  static size_t CountOnField() {
    return Filter<Tag>(The<Systems::IGameController>().GetWorld()).ToVector().size();
  }
  // Heroes are counted only when the hub has stopped changing and half a second has passed,
  // because a count in the middle of a rebuild could meet the old field. The enemies' spawner is
  // checked as well: a field with the right heroes but no spawner would be only half built.
  void ExpectField(size_t heroes) const {
    driver.WaitUntil([] { return !The<BattleManager>().IsHubChanging(); }, "the new army");
    driver.Wait(0.5f);
    EXPECT_EQ(CountOnField<Components::HeroTag>(), heroes);
    EXPECT_EQ(CountOnField<Components::SpawnEnemyHubTag>(), 1u) << "no enemies come";
  }
  // The pause gives the panel below the card time to open before its button is tapped. The card
  // stays selected when the alert closes, so a test can tap Panel/Info again without selecting it
  // first.
  void OpenAlertOf(const std::string& hero) {
    driver.Tap(hero + "/Select");
    driver.Wait(0.4f);
    driver.Tap(hero + "/Panel/Info");
    driver.WaitFor("HeroAlert/Panel");
  }

  app::PlayedGame game{{.player = TestPlayer::Late}};
  engine::Driver& driver = *game.driver;
  int rebuilds = 0;
  engine::Subscription phases;
};

TEST_F(HeroesPageTest, OpenHeroesStandByRarityAndALentOneComesAndGoes) {
  EXPECT_THAT(Cards("Available"), ElementsAre("healer", "archer", "knight", "axeman"));
  EXPECT_THAT(Cards("Unavailable"), Contains("paladin"));
  EXPECT_EQ(driver.Text("axeman/Select/Open/Cards"), "MAX");
  EXPECT_EQ(driver.Text("healer/Select/Open/Cards"), "1 / 2");

  // The loan is for level 1 and lasts 5 seconds, short enough for the test to see it run out.
  The<RewardsManager>().TakeReward(
      TemporaryHeroReward("paladin", 1, 5, TypeOfCrystalsCoefficient::TemporaryHero, 0));
  // The lent hero is sorted in among the open ones, here as the second, and not added at the end.
  EXPECT_THAT(Cards("Available"), ElementsAre("healer", "paladin", "archer", "knight", "axeman"));
  driver.Tap("paladin/Select");
  driver.WaitForText("2 s");
  // When the loan ends, the card moves back to the other grid, and the panel that was open on it
  // has to go as well.
  driver.WaitUntil([&] { return std::ranges::count(Cards("Unavailable"), "paladin"); },
                   "the end of the loan");
  EXPECT_FALSE(driver.Find("paladin/Panel"));
  EXPECT_THAT(Cards("Available"), ElementsAre("healer", "archer", "knight", "axeman"));
}

TEST_F(HeroesPageTest, ALentHeroWhoIsWonStaysInHisSlot) {
  The<RewardsManager>().TakeReward(
      TemporaryHeroReward("paladin", 3, 3600, TypeOfCrystalsCoefficient::TemporaryHero, 1));
  The<SlotManager>().SelectHero("paladin");
  EXPECT_EQ(driver.Text("Slot[0]/SlotButton/HeroLevel/Text"), "3");
  // Lent at level 3 but won at level 1: the fall from 3 to 1 shows that the slot now holds the
  // player's own hero, while the army stays as it was.
  The<RewardsManager>().TakeReward(HeroReward("paladin", 5));
  EXPECT_THAT(Army(), ElementsAre("paladin", "archer"));
  EXPECT_EQ(driver.Text("Slot[0]/SlotButton/HeroLevel/Text"), "1");
}

// Gifts and offers bring heroes, too, whom no chest has shown.
TEST_F(HeroesPageTest, WhoHasBeenSeenHereIsNotNewInAChest) {
  The<RewardsManager>().TakeReward(HeroReward("paladin", 5));
  EXPECT_TRUE(The<NewBoardManager>().IsNew(RewardType::Hero, "paladin"));
  // The page was already open when the gift came, and the hero still counts as new. It takes a
  // fresh visit to mark him as seen, hence the way out and back.
  driver.Tap("BattleTab");
  driver.WaitFor("Home");
  driver.Tap("HeroesTab");
  driver.WaitFor("Heroes/Page/InfoButton");
  EXPECT_FALSE(The<NewBoardManager>().IsNew(RewardType::Hero, "paladin"));
}

TEST(HeroesPage, ItsSlotsOpenFromLeftToRight) {
  app::PlayedGame game({.player = TestPlayer::Fresh});
  engine::Driver& driver = *game.driver;
  game.WaitForHome();
  // Exactly the price of both slots together, so the 0 at the end shows that each was charged once
  // and that the refused taps cost nothing.
  The<MetaCurrencyManager>().ReplaceCurrency(CurrencyType::Hard, 380);
  The<IRouter>().GoTo(RoutKeys::Hub::hubHeroesPage);
  driver.WaitFor("Heroes/Page/InfoButton");
  driver.Wait(1);
  // Waits until the answer has gone again. Two taps in a row give the same words, and without this
  // the second could pass on the message of the first.
  const auto tap = [&](const char* part, const char* answer) {
    driver.Tap(part);
    driver.WaitForText(answer);
    driver.WaitForNoText(answer);
  };
  tap("Slot[2]/SlotButton", "Open the slot on its left first");
  tap("Slot[2]/Buy", "Open the slot on its left first");
  tap("Slot[1]/SlotButton", "Buy this slot with the button below it");
  driver.Tap("Slot[1]/Buy");
  driver.Wait(1);
  tap("Slot[2]/SlotButton", "Buy this slot with the button below it");
  driver.Tap("Slot[2]/Buy");
  EXPECT_TRUE(The<SlotManager>().CheckIsOpenSlot(2));
  EXPECT_EQ(The<MetaCurrencyManager>().GetCurrency(CurrencyType::Hard), 0);
}

TEST_F(HeroesPageTest, OneCardIsSelectedAtATimeAndKeepsItsPlace) {
  const engine::Vec2 place = driver.Center("knight/Select");
  driver.Tap("archer/Select");
  driver.Wait(0.5f);
  EXPECT_EQ(driver.Center("knight/Select").x, place.x);
  driver.Tap("knight/Select");
  EXPECT_FALSE(driver.Find("archer/Panel"));
  EXPECT_TRUE(driver.Find("knight/Panel/Remove"));
  // A tap beside the cards closes the open panel.
  driver.TapAt(driver.Center("Heroes/Page/Ribbon"));
  EXPECT_FALSE(driver.Find("knight/Panel"));
  // The wizard is not among the open heroes, so his card must not unfold.
  driver.Tap("wizard/Select");
  EXPECT_FALSE(driver.Find("wizard/Panel"));
  EXPECT_THAT(Cards("Available"), ElementsAre("healer", "archer", "knight", "axeman"));
}

TEST_F(HeroesPageTest, AFullArmyGivesUpItsFirstHeroAndTheHubIsRebuiltOnce) {
  // Both open slots are taken. The newcomer gets the first one, so the knight leaves and the
  // archer keeps her place.
  driver.Tap("axeman/Select");
  driver.Wait(0.4f);
  driver.Tap("axeman/Panel/Choose");
  EXPECT_THAT(Army(), ElementsAre("axeman", "archer"));
  EXPECT_TRUE(driver.Find("axeman/Select/Open/InSlot"));
  EXPECT_FALSE(driver.Find("knight/Select/Open/InSlot"));
  // A tap on a filled slot empties it. The empty slot stays in the list as an empty string, so the
  // others keep their positions.
  driver.Tap("Slot[1]/SlotButton");
  EXPECT_THAT(Army(), ElementsAre("axeman", ""));
  driver.Wait(0.3f);
  // The army has changed twice, but 0.3 seconds after the last change no rebuild has begun.
  // Leaving the page starts it, and both changes share the one that is counted below.
  EXPECT_EQ(rebuilds, 0);

  driver.Tap("Heroes/Page/TabBar/Tabs/BattleTab");
  driver.Step(3);
  EXPECT_TRUE(The<IRouter>().IsLoadingActive());
  driver.WaitUntil([] { return !The<IRouter>().IsLoadingActive(); }, "the end of the rebuild");
  EXPECT_EQ(rebuilds, 1);
  EXPECT_TRUE(The<BattleManager>().IsLocationOpen());
  EXPECT_TRUE(The<BattleManager>().IsHubSpawn());
}

TEST_F(HeroesPageTest, ADoubleTapTakesAHeroOutForGood) {
  driver.Tap("knight/Select");
  driver.Wait(0.4f);
  // Once he is out, the panel offers Choose instead of Remove. The second tap must not press it
  // and put him straight back, yet a later single tap must work.
  driver.TapTwice("knight/Panel/Remove");
  EXPECT_THAT(Army(), ElementsAre("", "archer"));
  driver.Tap("knight/Panel/Choose");
  EXPECT_THAT(Army(), ElementsAre("knight", "archer"));
}

TEST_F(HeroesPageTest, ARebuildThatComesLateLeavesTheBattleAlone) {
  driver.Tap("Slot[1]/SlotButton");
  // The battle starts while the rebuild for the emptied slot is still due. The two seconds of
  // waiting let it come due during the battle, where it must neither ask for a location nor spawn
  // the hub.
  The<BattleManager>().StartBattle(0);
  game.WaitForBattle();
  driver.Wait(2);
  EXPECT_TRUE(The<BattleManager>().IsBattle());
  for (const engine::LogLine& line : driver.Lines())
    EXPECT_THAT(line.text, Not(HasSubstr("A location is asked for")));
  EXPECT_FALSE(The<BattleManager>().IsHubSpawn());
}

TEST_F(HeroesPageTest, SlotsShowWhatTheyAddAndAreRaisedAndBought) {
  // The archer has a power of 48, and her slot adds 15 and then 20 per cent.
  EXPECT_EQ(driver.Text("Slot[1]/Attack/Now"), "55.2");
  // 48 * 1.15 = 55.2 now, and 48 * 1.2 = 57.6 after the next upgrade.
  EXPECT_EQ(driver.Text("Slot[1]/Attack/Next"), "57.6");
  driver.Tap("Slot[1]/SlotButton");
  // The tap has emptied the slot. With no hero whose values could be raised, it shows the bare
  // percentage.
  EXPECT_EQ(driver.Text("Slot[1]/Health/Now"), "+15%");

  // The exact price of the upgrade: nothing is left, and the button for the next one turns off.
  Hold(CurrencyType::Soft, 600);
  driver.Tap("Slot[1]/Upgrade");
  EXPECT_EQ(driver.Text("Slot[1]/Health/Now"), "+20%");
  EXPECT_TRUE(driver.Find("Slot[1]/Upgrade/Off"));
  EXPECT_EQ(Held(CurrencyType::Soft), 0);
  Hold(CurrencyType::Soft, 600);
  Hold(CurrencyType::Hard, 300);
  // With 300 for the slot and 600 for a level both at hand, a second tap that reached the upgrade
  // button would be paid for. The untouched 600 shows that it did not.
  driver.TapTwice("Slot[2]/Buy");
  EXPECT_EQ(Army().size(), 3u);
  EXPECT_EQ(Held(CurrencyType::Hard), 0);
  EXPECT_EQ(Held(CurrencyType::Soft), 600) << "A double tap buys the slot, but no level";
  EXPECT_TRUE(driver.Find("Slot[2]/SlotButton/Empty"));
}

TEST_F(HeroesPageTest, AHeroLevelsUpForCardsAndGoldOrSaysWhatIsMissing) {
  OpenAlertOf("archer");
  // The level costs 600, so 300 are missing. The second round shows that the alert can be opened
  // again after it was closed, and that the first try took nothing.
  Hold(CurrencyType::Soft, 300);
  for (int i = 0; i < 2; ++i) {
    driver.Tap("Answers/Upgrade");
    driver.WaitFor("ExtraMoney/Panel");
    EXPECT_EQ(driver.Text("Need/Missing/Text"), "300");
    driver.Tap("ExtraMoney/Panel/Close");
    driver.WaitForNo("ExtraMoney");
  }
  EXPECT_EQ(driver.Text("LevelText"), "Level 3");
  Hold(CurrencyType::Soft, 600);
  EXPECT_TRUE(driver.Find("Answers/Upgrade/On"));
  driver.Tap("Answers/Upgrade");
  EXPECT_EQ(driver.Text("LevelText"), "Level 4");
  EXPECT_EQ(Held(CurrencyType::Soft), 0);
  EXPECT_EQ(driver.Text("Facts/Cards"), "4/8");
  EXPECT_TRUE(driver.SeesText("Range: +8%"));
  // No gold is left, and only 4 of the 8 cards for the next level are there, so the button goes
  // from On to Short.
  EXPECT_TRUE(driver.Find("Answers/Upgrade/Short"));
}

TEST_F(HeroesPageTest, TheFieldFollowsTheArmyHoweverTheAlertIsLeft) {
  OpenAlertOf("archer");
  driver.Key("Escape");
  driver.WaitForNo("HeroAlert");
  ExpectField(2);
  EXPECT_EQ(rebuilds, 0) << "he has only looked";

  driver.Tap("archer/Panel/Info");
  // Here Choose takes the archer out, as she is in the army. The alert is then left through the
  // shop instead of with the back key, and the field must follow all the same.
  driver.TapTwice("Answers/Choose");
  EXPECT_THAT(Army(), ElementsAre("knight", "")) << "A double tap does not take it back";
  driver.Tap("HeroAlert/TopBar/AddCurrency");
  driver.WaitFor("Shop/Page");
  ExpectField(1);
  EXPECT_EQ(rebuilds, 1);
}

TEST_F(HeroesPageTest, TheBackKeyAlsoCoversTheChangeOfTheArmy) {
  driver.Tap("Slot[1]/SlotButton");
  driver.Key("Escape");
  driver.Step(3);
  // The loading screen has to hide the rebuild before the home page is shown.
  EXPECT_TRUE(driver.Sees("Battle loading"));
  driver.WaitForNo("Battle loading");
  driver.WaitFor("Home/Page");
  ExpectField(1);
}

TEST_F(HeroesPageTest, TheFieldStaysWhereAWonLocationWaitsForItsChestToBeTaken) {
  const auto& locations = The<LocationsController>();
  // A chest that has not been taken keeps the player at this location, although he has won it.
  The<ActivitiesState>().Storyline().GetLocation(1)->SetRewardState(false);
  driver.Tap("Heroes/Page/TabBar/Tabs/BattleTab");
  driver.WaitFor("Home/Page/TakeReward");
  const LocationController* place = locations.CurrentLocation();
  driver.Tap("Home/Page/TabBar/Tabs/HeroesTab");
  driver.Tap("Slot[1]/SlotButton");
  driver.Wait(0.5f);
  ExpectField(1);
  // The same controller means that only the heroes were changed and the location was not
  // exchanged. The pointer serves for comparison only.
  EXPECT_EQ(locations.CurrentLocation(), place);

  // With the chest marked as taken, the next change of the army may move the field on to another
  // location.
  The<ActivitiesState>().Storyline().GetLocation(1)->SetRewardState(true);
  driver.Tap("Slot[0]/SlotButton");
  driver.Wait(0.5f);
  ExpectField(0);
  EXPECT_NE(locations.CurrentLocation(), place);
}

TEST_F(HeroesPageTest, TheCastlesPageShowsItsRangeAlsoRightAfterAChangeOfTheArmy) {
  driver.Tap("Slot[1]/SlotButton");
  driver.Tap("Heroes/Page/TabBar/Tabs/CastleTab");
  driver.WaitFor("Castle/Page");
  ExpectField(1);
  const auto castles = Filter<Components::MainCastleTag, Components::UnitController>(
                           The<Systems::IGameController>().GetWorld())
                           .ToVector();
  // The old castle must be gone, and the range has to be shown on the new one, though the page was
  // opened while the change was still under way.
  ASSERT_EQ(castles.size(), 1u);
  EXPECT_TRUE(
      castles[0].Get<Components::UnitController>().view->SceneObject()->Child("RangeView")->IsActive());
}

TEST_F(HeroesPageTest, ItIsWholeInAnotherLanguageAndAfterTheWayBack) {
  The<engine::Translations>().SetLanguage("ru");
  driver.WaitForText("МАКС.");
  The<IRouter>().GoTo(RoutKeys::Hub::hubCastlePage);
  driver.WaitForNo("Heroes/Page");
  driver.Get("Castle/Page").FindAbove<RoutContainer>()->ClearDisp();  // or it would lead home
  The<IRouter>().GoBack();
  driver.WaitFor("knight/Select/Frame/Window/Portrait");
  auto& page = *driver.Get("Heroes/Page").FindAbove<HeroesCanvas>();
  // The tutorial's target has to be a card of the page as it was built on the way back. A target
  // kept from the earlier page would not open the panel that is looked for here.
  page.GetTriggerTarget(TutorialTriggerKey::SelectHero)->OnClickCallback();
  EXPECT_TRUE(driver.Find("knight/Panel"));
}

TEST_F(HeroesPageTest, EveryHeroTellsOfHisSkillsWithTheNumbersOfEachLevel) {
  HeroesState& state = The<HeroesManager>().State();
  for (const HeroData* data : state.HeroesAvailable()) {
    state.OpenHero(data->key, 1);
    const HeroesAlertViewModel hero(data->key);
    EXPECT_FALSE(hero.GetDescription().description.IsEmpty()) << data->key;
    EXPECT_TRUE(Picture(hero.GetDescription().portrait).Exists() &&
                Picture(hero.GetDescription().bigPortrait).Exists());
    for (const LevelUpgradeData& level : state.GetUpgradeData(data->key)->levels) {
      SCOPED_TRACE(engine::Format("{0} at level {1}", data->key, level.level));
      state.SetHeroLevel(data->key, level.level);
      int withNumbers = 0;
      for (const HeroSkillEntry& skill : hero.GetSkillsDescription()) {
        EXPECT_TRUE(Picture(skill.description.portrait).Exists());
        EXPECT_FALSE(skill.description.title.IsEmpty());
        // A brace left in the text is a placeholder that got no value.
        EXPECT_THAT(skill.Text(), Not(HasSubstr("{")));
        // Adds 1 for a skill whose first value can be read in its text. Empty values are ruled out
        // first, because find reports an empty string as found in any text. One such skill at each
        // level is enough, since others may have no numbers.
        withNumbers += !skill.values.empty() && !skill.values[0].empty() &&
                       skill.Text().find(skill.values[0]) != std::string::npos;
      }
      EXPECT_GT(withNumbers, 0);
    }
  }
}

TEST_F(HeroesPageTest, NumbersAndTimesReadAsAgreed) {
  // A plain value wins over the coefficients. Without one, each coefficient is shown as a
  // percentage, health before power: 0.2 and 0.5 give 20 and 50.
  EXPECT_THAT(SkillValueTexts({.value = 3, .coefficientHP = {0.2f}}), ElementsAre("3"));
  EXPECT_THAT(SkillValueTexts({.coefficientHP = {0.2f}, .coefficientPower = {0.5f}}),
              ElementsAre("20", "50"));
  // 0.15f is not exactly 0.15, so the result must be rounded to read as 15.
  EXPECT_THAT(SkillValueTexts({.coefficientHP = {0.15f}}), ElementsAre("15"));
  // Coefficients of zero give one empty text, not "0" and not an empty list.
  EXPECT_THAT(SkillValueTexts({.coefficientHP = {0}, .coefficientPower = {0}}), ElementsAre(""));
  // Only days bring a second unit with them: 93600 is 86400 + 2 * 3600, "1 d 2 h", while 5400
  // drops its half hour. Hours of zero are left out, units are cut and not rounded up, and a time
  // that has run out has no text.
  const std::pair<int64_t, const char*> times[] = {
      {5400, "1 h"},      {59, "59 s"},    {86399, "23 h"}, {120, "2 min"},
      {93600, "1 d 2 h"}, {172800, "2 d"}, {0, ""},         {-5, ""}};
  for (const auto& [seconds, text] : times) EXPECT_EQ(TimerHeroItem::GetCorrectTime(seconds), text);
}

}  // namespace
}  // namespace Tovaru::Game
