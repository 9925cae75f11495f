/*
 * Plays whole runs of the game, from the start to the way out, and disturbs them: saves changed by
 * others, broken content, a disk that does not take the save, a clock that cannot be asked. What
 * has to last from one run to the next lies in a TemporaryFolder that outlives the PlayedGame, and
 * content is changed in a ChangedContent folder that the game is started with. Errors that a test
 * provokes are announced with AllowError before they are waited for. Where a start fails, the
 * tests go on as a player would, by the buttons of the alert.
 */
#include "app/testing/played_game.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "app/testing/changed_content.h"
#include "engine/core/farewell.h"
#include "engine/core/loop.h"
#include "engine/net/answers.h"
#include "engine/platform/processes.h"
#include "engine/platform/store.h"
#include "framework/core/remote_files.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"
#include "framework/device/sessions_feature.h"
#include "framework/router/router.h"
#include "framework/save/save_codec.h"
#include "game/api/battle.h"
#include "game/api/routes.h"
#include "game/battle/ecs/game_systems.h"
#include "game/core/time_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/story/common_condition_manager.h"

using namespace engine;

namespace app {
namespace {

using Tovaru::GameCore::IRemoteFiles;
using Tovaru::GameCore::ISaving;
using Tovaru::GameCore::TQGC;
using namespace Tovaru::Managers::Router;

// What the test compares between two runs on the same data.
struct Life {
  std::string session;
  bool isFirst = false;
};

// It starts, is left and comes back, and ends.
Life Live(const std::string& data) {
  PlayedGame game({.data = data});
  game.WaitForHome();
  The<Loop>().Pause();
  // Steps the program itself, to see that a paused game survives a frame.
  game.program->Step();
  The<Loop>().Resume();
  game.driver->Tap("Home/Page/Mine");
  game.driver->WaitForText("Gold mine");
  game.driver->Key("Escape");
  game.driver->WaitUntil([&] { return !game.driver->Find("Screens/Mining"); }, "the way back");

  // Copied into a value here, since the game and its services end with this function.
  const Life life{The<Tovaru::GameCore::Features::Sessions::SessionsFeature>().SessionId(),
                  The<ISaving>().IsFirstLaunch()};
  game.Leave();
  return life;
}

TEST(GameTest, StartsPausesResumesQuitsAndStartsAgainInOneProcess) {
  TemporaryFolder data;
  // The two runs come one after the other, as declarators in one declaration are initialized from
  // left to right; the second finds the first one's save.
  const Life first = Live(data.Path()), second = Live(data.Path());
  EXPECT_NE(first.session, second.session);
  EXPECT_TRUE(first.isFirst);
  EXPECT_FALSE(second.isFirst);  // it has read what the first one saved
}

template <class... Service>
int CountServices() {
  // Adds up one for each type that is found, so a single missing service gives 7 instead of 8.
  return ((FindThe<Service>() != nullptr) + ...);
}

// Each is looked up by the type that battles and their screens know it by.
TEST(GameTest, BattlesFindWhatTheyAskTheGame) {
  PlayedGame game;
  game.WaitForHome();
  using namespace Tovaru::Game;
  // The extra parentheses keep the macro from splitting its argument at the commas between the
  // types.
  EXPECT_EQ((CountServices<Systems::IGameController, IGameState, ITimeManager, ISaveManager,
                           ICommonConditionManager, IMetaUpgradeManager, ILabsUpgradeManager,
                           IClansVersusManager>()),
            8);
}

TEST(GameTest, QuestionsOfTheStartCanBeAnswered) {
  TemporaryFolder data;
  Live(data.Path());
  // Both files have to go: with the copy of the last good start still there, the game would have
  // no reason to ask.
  for (const char* file : {"main.state", "main.state.lastvalidated"}) DeleteFile(data.Path(file));
  PlayedGame game({.data = data.Path()});  // the cloud still has the save
  game.driver->WaitFor("Restore");
  game.driver->Tap("Restore");
  game.WaitForHome();
  // The restored save must count as his old game and not as a new one.
  EXPECT_FALSE(The<ISaving>().IsFirstLaunch());
  game.Leave();
}

// Reads the game's entry of the save, and writes it back as `change` leaves it.
Json ChangeSave(const TemporaryFolder& data, const std::function<void(Json& game)>& change) {
  using namespace Tovaru::GameCore::Features::Save;
  // No game is running here, so the codec gets a context of its own to work in.
  Context context;
  const auto codec = SaveCodec::Create(SaveCodecType::Blowfish, SaveCodecKeys::FromSettings());
  Json save = codec->Decode(ReadFile(data.Path("main.state")).value())->Data();
  // A reference into the decoded save: what `change` does to it is part of what is written back
  // below.
  Json& game = save.At("gm").At("save").FindAt(0)->At("data");
  // Copied before the change, so the caller gets the entry as the game had left it.
  const Json before = game;
  change(game);
  WriteFileSafely(data.Path("main.state"), codec->EncodeState(save.Write()));
  return before;
}

TEST(GameTest, ProgressOutlivesWhatOthersDoToTheSave) {
  using Tovaru::Game::CurrencyType;
  TemporaryFolder data;
  // One run that adds what is earned and returns the balance after leaving. The wallet can still
  // be read then, because the game is destroyed only when the lambda ends.
  auto play = [&data](double earned) {
    PlayedGame game({.data = data.Path()});
    game.WaitForHome();
    auto& wallet = The<Tovaru::Game::MetaCurrencyManager>();
    if (earned > 0) wallet.AddCurrency(CurrencyType::Hard, earned);
    game.Leave();
    return wallet.GetCurrency(CurrencyType::Hard);
  };
  const double crystals = play(7);
  // One entry that the game does not know, and two known ones with contents that it did not write.
  // None of them may cost him his crystals.
  const Json written = ChangeSave(data, [](Json& game) {
    game.Set("zz", Json::List({1, 2}));  // of a later version
    game.Set("mne", 5);
    game.Set("sadfsdf", Json::List());
  });
  // The names and their order are part of the format that older saves have, so a renamed or lost
  // entry shows up here.
  std::string keys;
  for (const auto& [key, state] : written.AsObject()) keys += key + " ";
  EXPECT_EQ(keys,
            "fst tutorial_state quests_stte str_stt_im sadfsdf meta_st cards_state cur_stt_sk mne time "
            "player_state clans_versus heroes_state slot_state chests_state offers_state gld_bns hll_mdd "
            "new_board ");
  EXPECT_EQ(play(0), crystals);
  // Now the whole entry is unusable. What it held before shows that the run in between has kept
  // the unknown "zz" and left "fst" as it was.
  const Json later = ChangeSave(data, [](Json& game) { game = 5; });
  EXPECT_EQ(later["zz"], Json::List({1, 2}));
  EXPECT_EQ(later["fst"], written["fst"]);
  EXPECT_EQ(play(0), crystals);  // from the copy of the last good start
}

// Nothing that is missing leaves the player alone with a loading screen.
TEST(GameTest, AFailedStartIsSaidAndCanBeTriedAgain) {
  ChangedContent content;
  for (const char* file :
       {"config/router.json", "config/remote/main_config.json", "config/remote/wave_config.json",
        "config/battle/units.json", "templates/hub/home/page.json", "templates/router/controller.json"}) {
    SCOPED_TRACE(file);
    TemporaryFolder data;
    // Done before the game is made, so that its first start already meets the broken file.
    content.Spoil(file);
    PlayedGame game({.data = data.Path(), .content = content.folder.Path()});
    game.AllowError("ErrorAlert");
    game.AllowError(file);
    // The first retry meets the file still broken and must bring the alert again; the second finds
    // it mended.
    for (int attempt = 0; attempt < 2; ++attempt) {
      game.driver->WaitFor("Alert/Panel/Answers/Accept");
      // Before the tap, because the tap begins the new start, which reads the file.
      if (attempt == 1) content.Mend(file);
      game.driver->Tap("Alert/Panel/Answers/Accept");
      game.driver->Wait(0.5f);
    }
    game.WaitForHome();
    game.Leave();
    // After the failed starts the good one must also have been able to save.
    EXPECT_NE(ReadFile(data.Path("main.state")), std::nullopt);
  }
}

// One change to a file, `sound` turned into `wrong`, and the message it must lead to. A row
// without `seen` leaves it null, which means that the screen shows `told` as well.
struct Mistake {
  const char *file, *sound, *wrong;
  const char *told, *seen;  // in the log, and on the screen
};

// Whoever changes the content makes one of these sooner or later.
TEST(GameTest, AMistakeInTheContentIsToldWithFileAndLine) {
  constexpr const char* kNoBattlefield = "The battlefield could not be loaded.";
  const Mistake mistakes[]{
      {"config/remote/slots_config.json", "\"price_gold\": 100,", "\"price_gold\": \"100 gold\",",
       "config/remote/slots_config.json: Line 6: expected a number, not \"100 gold\""},
      {"config/remote/slots_config.json", "\"count_slots\": 3,", "\"count_slots\": 3",
       "config/remote/slots_config.json: Line 3: Missing a comma"},
      {"config/remote/slots_config.json", "\"count_slots\": 3,", "\"count_slots\": 3,  // one too few",
       "config/remote/slots_config.json: Line 2: a file that servers send has no comments"},
      {"config/remote/cards_config.json", "\"new_card_price\"", "\"new_card_prize\"",
       "config/remote/cards_config.json: Line 11: unknown member \"new_card_prize\""},
      {"config/remote/daily_login_defaults.json", "\"amount\": 500 ", "\"amount\": \"500x\" ",
       "config/remote/daily_login_defaults.json: Line 6: expected a number, not \"500x\""},
      {"config/remote/offers_defaults.json", "\"duration\"", "\"duraton\"",
       "config/remote/offers_defaults.json: Line 5: unknown member \"duraton\""},
      {"config/remote/offers_defaults.json", "\"count\": 3 ", "\"cuont\": 3 ",
       "config/remote/offers_defaults.json: Line 7: unknown member \"cuont\""},
      {"config/remote/offers_defaults.json", R"([{ "type": 13, "location_index": 0 }])", "{ \"type\": 13 }",
       "config/remote/offers_defaults.json: Line 25: expected a list"},
      {"config/remote/offers_defaults.json", "\"default_price\"", "\"default_prise\"",
       "config/remote/offers_defaults.json: Line 118: unknown member \"default_prise\""},
      {"config/remote/battle_pass_defaults.json", "7.99", "\"7.99 dollars\"",
       "config/remote/battle_pass_defaults.json: Line 3: expected a number, not \"7.99 dollars\""},
      {"config/remote/clans_defaults.json", "\"update_interval\"", "\"update_time\"",
       "config/remote/clans_defaults.json: Line 30: unknown member \"update_time\""},
      {"config/remote/ads_defaults.json", "\"mediation\"", "\"mediaton\"",
       "config/remote/ads_defaults.json: Line 2: unknown member \"mediaton\""},
      {"config/remote/quests_config.json", "[40, 120]", "[\"forty\", 120]",
       "config/remote/quests_config.json: Line 16: \"count\": expected a number, not \"forty\""},
      {"config/battle/units.json", "[", "[,", "config/battle/units.json: Line 4: "},
      {"assets/battle/units/castle.json", ",", "",
       "assets/battle/units/castle.json: Line 3: ", kNoBattlefield},
      {"config/battle/prepool.json", "\"vfxCount\": 6", "\"vfxCount\": 1e15",
       "config/battle/prepool.json:2: 1e+15 is too large a number", "Battle"}};
  for (const Mistake& each : mistakes) {
    SCOPED_TRACE(each.told);
    ChangedContent content;
    std::string text = ReadFile(content.folder.Path(each.file)).value();
    // Changes the first place where `sound` stands, which the expected line numbers rely on. If
    // the content no longer has it, find returns npos and replace throws, so an outdated row
    // cannot pass unnoticed.
    text.replace(text.find(each.sound), std::strlen(each.sound), each.wrong);
    content.Replace(each.file, text);
    PlayedGame game({.content = content.folder.Path()});
    game.AllowError("");
    // The screen comes first: once the text is there, the log must have the message with file and
    // line.
    game.driver->WaitForText(each.seen ? each.seen : each.told);
    EXPECT_THAT(game.driver->Errors(), testing::Contains(testing::HasSubstr(each.told)));
  }
}

// The servers hand out what was there when the game asked them.
TEST(GameTest, AMendedFileIsServedOnceTheStartIsTriedAgain) {
  ChangedContent content;
  for (const std::string name : {"slots_config.json", "daily_login_defaults.json"}) {
    SCOPED_TRACE(name);
    // The good text is read before the file is changed, to compare with what is served in the end.
    const std::string file = "config/remote/" + name, sound = ReadFile(content.folder.Path(file)).value();
    // Puts an unknown member in front: substr(1) drops the opening brace, which the new beginning
    // brings along.
    content.Replace(file, "{ \"prise\": 100," + sound.substr(1));
    PlayedGame game({.content = content.folder.Path()});
    game.AllowError("prise");
    game.driver->WaitForText("prise");
    content.Mend(file);
    game.driver->Tap("Alert/Panel/Answers/Accept");
    game.WaitForHome();
    // A broken text kept from the first attempt would show up here, even if the game had started.
    EXPECT_EQ(The<IRemoteFiles>().TextByName(name), sound);
  }
}

TEST(GameTest, WithoutItsFontsTheGameEndsWithASentence) {
  ChangedContent content;
  content.Replace("config/fonts.json", "{");
  // Without fonts no alert can be drawn, so the error has to leave the constructor as an
  // exception.
  try {
    PlayedGame game({.content = content.folder.Path()});
    ADD_FAILURE() << "it has begun";
  } catch (const std::exception& error) {
    EXPECT_NE(std::string(error.what()).find("config/fonts.json: Line 1: "), std::string::npos)
        << error.what();
  }
}

TEST(GameTest, ANewPlayerWhoClosesItAtTheNewsIsOfferedTheirGiftAgain) {
  ChangedContent content;
  const char* file = "config/remote/app_update_defaults.json";
  Json news = content.Read(file);
  // Set returns the changed value, so it can be written in the same expression.
  content.Replace(file, news.Set("show_new_update_alert_for_new_users", true).Write());
  PlayedGame game({.content = content.folder.Path(), .player = TestPlayer::New});
  game.driver->WaitForText("TAKE");
  // He leaves without taking the gift. It must not count as received just because it was shown.
  game.Restart();
  game.driver->WaitForText("TAKE");
}

TEST(GameTest, AnErrorThatCannotBeShownEndsTheGameWithASentence) {
  ChangedContent content;
  // The first broken file calls for an alert, the second takes the button that the alert needs.
  // With nothing to tap, the game can only end and say why.
  content.Spoil("config/remote/main_config.json");
  content.Spoil("templates/buttons/green.json");
  PlayedGame game({.content = content.folder.Path()});
  game.AllowError("ErrorAlert");
  game.AllowError("An alert has no view");
  game.driver->WaitUntil([&] { return game.program->IsOver(); }, "the end");
  // The sentence must name what kept the alert from being shown, or the cause would be lost.
  EXPECT_NE(The<Processes>().Failure().find("buttons/green"), std::string::npos)
      << The<Processes>().Failure();
}

TEST(GameTest, TheQuestionBeforeLeavingSaysWhenSavingFails) {
  TemporaryFolder data;
  PlayedGame game({.data = data.Path()});
  game.WaitForHome();
  // A directory has the name that the backup file needs, so the save cannot be written.
  std::filesystem::create_directory(data.Path("main.state.backup"));  // as good as a full disk
  The<ISaving>().SaveNow();
  game.driver->WaitForText("Cannot save");
  game.driver->Wait(0.5f);
  // The alert about the failed save goes first, so that Escape reaches the game and brings the
  // question about leaving.
  game.driver->Tap("Alert/Panel/Answers/Accept");
  game.driver->Wait(0.5f);
  game.driver->Key("Escape");
  game.driver->WaitForText("The game cannot save. If you leave now, your latest progress will be lost.");
}

// The window's cross.
TEST(GameTest, WhoClosesTheWindowWhileSavingFailsIsAskedWhereverHeIs) {
  TemporaryFolder data;
  PlayedGame game({.data = data.Path(), .player = TestPlayer::PastTutorial});
  Driver& driver = *game.driver;
  game.WaitForHome();
  std::filesystem::create_directory(data.Path("main.state.backup"));  // as good as a full disk
  // Say returns whether the game may end. Here it must refuse twice in a row and ask, and
  // declining must bring the player back to where he was.
  const auto isAsked = [&](const char* where) {
    SCOPED_TRACE(where);
    EXPECT_FALSE(The<Farewell>().Say());
    EXPECT_FALSE(The<Farewell>().Say()) << "a double click is one";
    driver.WaitForText("your latest progress will be lost");
    driver.Wait(0.5f);
    driver.Tap("Answers/Cancel");
    // The question must be gone before the next place is tried, or its old text would pass for a
    // new one.
    driver.WaitForNoText("your latest progress will be lost");
  };
  The<ISaving>().SaveNow();
  driver.WaitForText("Cannot save");
  isAsked("before another alert");
  driver.Tap("Answers/Accept");
  driver.WaitForNoText("Cannot save");
  isAsked("at home");
  driver.Tap("SettingsButton");
  driver.Wait(1);
  isAsked("before a panel");
  // The purchase stays open and is not waited for, so the store lies over the game when he is
  // asked.
  The<Store>().Buy("hard_3").Forget();
  driver.WaitFor("LocalStore");
  isAsked("before the store");
  The<IRouter>().ShowLoadingScreen(LoadingScreenKeys::loading, true).Forget();
  isAsked("while something loads");
  // The question now stays without an answer. A second call right away counts as a double click,
  // but after 2.1 seconds it means that he wants to go, and the game lets him.
  EXPECT_FALSE(The<Farewell>().Say());
  driver.Wait(2.1f);
  EXPECT_TRUE(The<Farewell>().Say()) << "he insists";
}

// The clock cannot be trusted, first when the features start, then when the game itself does.
TEST(GameTest, WhereTheTimeMustBeKnownTheStartWaitsForIt) {
  ChangedContent content;
  TemporaryFolder data;
  // The start may not go on without the time from the server, nor make up for it with a pause
  // offline.
  content.Replace("config/features/chronometer.json",
                  R"({"timeModuleParams": {"workWithoutInternet": false, "maxOfflinePauseTime": 0}})");
  // Stops the start once more behind the clock, so that the clock can be taken away between the
  // two stages.
  content.Spoil("config/remote/main_config.json");
  PlayedGame game({.data = data.Path(), .content = content.folder.Path()});
  game.AllowError("ErrorAlert");
  game.AllowError("ServerNotAvailable");
  Answers& answers = The<Answers>();
  // The wait after the tap lets the old alert go, so that the next call finds a new one and not
  // this one.
  auto tryAgain = [&game] {
    game.driver->WaitFor("Alert/Panel/Answers/Accept");
    game.driver->Tap("Alert/Panel/Answers/Accept");
    game.driver->Wait(0.5f);
  };
  answers.Replace("gettime", Answers::NoConnection());
  // Still no connection, so this try must end in the same alert.
  tryAgain();
  answers.Restore("gettime");
  // The clock answers now, and the start gets as far as the broken configuration.
  tryAgain();
  game.driver->WaitFor("Alert/Panel/Answers/Accept");
  answers.Replace("gettime", Answers::NoConnection());
  // Coming back from a pause makes the time uncertain again, and this time it cannot be asked for.
  The<Loop>().Pause();
  The<Loop>().Resume();
  // From here on the time is all that holds the start up.
  content.Mend("config/remote/main_config.json");
  tryAgain();
  // The first try left the configuration behind and stopped at the clock; this one must stop there
  // again instead of starting without it.
  tryAgain();
  answers.Restore("gettime");
  tryAgain();
  game.WaitForHome();
  game.Leave();
}

TEST(GameTest, AFailedLaunchStartsTheProcessAgain) {
  ChangedContent content;
  TemporaryFolder data;
  // Breaks the scene and not the configuration, so the start goes well until the game itself is to
  // be launched.
  content.Spoil("templates/scenes/game.json");
  PlayedGame game({.data = data.Path(), .content = content.folder.Path(), .player = TestPlayer::New});
  game.AllowError("templates/scenes/game.json");
  game.driver->WaitFor("Alert/Panel/Answers/Accept");
  const auto saved = ReadFile(data.Path("main.state"));  // when the server made the player
  game.driver->Tap("Alert/Panel/Answers/Accept");
  // A launch that fails halfway is not repeated in the same process, as the alerts of the other
  // tests do, but asks for a new one.
  game.driver->WaitUntil([&] { return The<Processes>().WantsRestart(); }, "the new start");
  EXPECT_EQ(ReadFile(data.Path("main.state")), saved);  // nothing of the half-started game
}

}  // namespace
}  // namespace app
