/*
 * Runs the whole game inside a test, over one or more runs that share a data folder. Begin builds
 * the context, clocks, save, program and driver in that order, and End takes them down. Between
 * runs, last_run.json carries the number of the run and both clocks, so time goes on where it
 * stood. The waiting methods let the driver step frames until the game reaches a state, and throw
 * or fail the test when something is wrong.
 */
#include "app/testing/played_game.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/core/clock.h"
#include "engine/core/format.h"
#include "engine/core/loop.h"
#include "engine/core/workers.h"
#include "engine/data/content.h"
#include "engine/data/preferences.h"
#include "engine/platform/device.h"
#include "engine/render/blank_sprites.h"
#include "engine/render/window.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/tqgc.h"
#include "framework/meta/offers/offers_feature.h"
#include "framework/router/router.h"
#include "framework/save/save_codec.h"
#include "game/app/app_controller.h"
#include "game/battle/flow/lifecycle/battle_controller.h"
#include "game/meta/currencies/battle_currency_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace app {

using engine::FindThe;
using engine::Json;
using engine::The;
using Tovaru::Game::BattleInfo;
using Tovaru::Game::BattleManager;
using Tovaru::Game::BattleState;
using Tovaru::Game::CurrencyType;

namespace {

constexpr const char* kSaveFile = "main.state";
constexpr const char* kLastRunFile = "last_run.json";  // where the clocks stood, so that they never go back

// Packs the game and feature parts of a ready player into the layout of a save and encodes it with
// the game's own codec. The device id goes both into the save and into the preferences, so that
// the two agree.
void WriteSaveOf(TestPlayer player) {
  using namespace Tovaru::GameCore::Features::Save;
  const Json saved = Tovaru::Game::SavedBy(player);
  const std::string device = "played", start = std::to_string(Tovaru::Game::kTestStartTime);
  const Json game =
      Json::Object({{"first_launch_time", start},
                    {"firstTouch", "True"},
                    {"deviceId", device},
                    {"save", Json::List({Json::Object({{"key", "r"}, {"data", saved["game"]}})})}});
  const Json save = Json::Object({{"gm", game}, {"ftrs", saved["features"]}, {"save_meta", Json::Object()}});
  const auto codec = SaveCodec::Create(SaveCodecType::Blowfish, SaveCodecKeys::FromSettings());
  engine::WriteFileSafely(The<engine::DataFolder>().Path(kSaveFile), codec->EncodeState(save.Write()),
                          {.flush = false});
  The<engine::Preferences>().SetText("deviceId", device);
}

// Acts when the launch reaches StartLoadScene. A tutorial that is already complete is left alone,
// so later runs keep the state of their offers. The caller has to hold the subscription.
engine::Subscription SkipTutorialAtLaunch(const engine::Object& application) {
  return application.Get<Tovaru::AppController>().RecentInitializationEvent().Subscribe(
      [](const auto& reached) {
        if (reached != Tovaru::InitializationEvent::StartLoadScene) return;
        auto& tutorial = The<Tovaru::Game::TutorialState>();
        if (tutorial.IsComplete()) return;
        tutorial.Complete();
        // Like the others, he has no offer come over his home page.
        auto* offers = FindThe<Tovaru::GameCore::Features::Offers::OffersFeature>();
        if (offers) offers->PrepareFromSave(SavedBy(TestPlayer::PastTutorial)["features"][offers->SaveKey()]);
      });
}

}  // namespace

void SkipPictures() {
  engine::LoadSpritesAsBlanks();
  The<engine::Window>().SetDrawing(false);
}

void GoOnAt(int64_t unixMilliseconds, const std::string& copy) {
  const std::string path = copy + "/" + kLastRunFile;
  Json last = Json::Parse(engine::ReadFile(path).value_or("{}"));
  // Both clocks move by the same span, one in milliseconds and one in seconds: from time 1000000
  // to 1060000, 60 seconds pass and boot grows by 60.
  const double passed = double(unixMilliseconds - last["time"].AsLong()) / 1000;
  last.Set("time", unixMilliseconds).Set("boot", last["boot"].AsDouble() + passed);
  std::ofstream(path) << last.Write();
}

PlayedGame::PlayedGame(Options wanted) : options(std::move(wanted)) {
  // The folder is stored in the options, so that a restart finds the same data.
  if (options.data.empty()) options.data = folder.Path();
  Begin(options.secondsAway);
}

PlayedGame::~PlayedGame() {
  // The game ends first, so that errors logged while it closes are counted too.
  End();
  for (const std::string& error : log.UnexpectedErrors())
    ADD_FAILURE() << "The game logged an error: " << error;
}

void PlayedGame::Begin(double secondsAway) {
  context.emplace();
  log.Listen();
  The<engine::Log>().SilenceConsole();
  if (!options.content.empty()) The<engine::Content>().SetRoot(options.content);
  context->Put(std::make_unique<engine::Locale>(options.language));

  const Json last = Json::Parse(engine::ReadFile(options.data + "/" + kLastRunFile).value_or("{}"));
  // Without a file of an earlier run this is run 1, and the clocks below take their starting
  // values.
  runs = last["runs"].AsInt() + 1;
  engine::WallClock& clock = The<engine::WallClock>();
  clock.Set(last["time"].AsLong(Tovaru::Game::kTestStartTime * 1000));
  clock.SetBoot(last["boot"].AsDouble(1000));
  clock.Advance(secondsAway);

  // Each run gets its own chance, yet the same one whenever the test is repeated: with seed 1 the
  // runs use 1, 1001, 2001.
  const uint64_t seed = options.seed + uint64_t(runs - 1) * 1000;
  const app::Options wanted{
      .program = {.width = options.width, .height = options.height, .headless = true, .seed = seed},
      .data = options.data,
      .server = options.server};
  Prepare(wanted);
  const bool hasSave = options.player == TestPlayer::PastTutorial || options.player == TestPlayer::Late;
  // Only in the first run, or a restart would overwrite what the player has done since.
  if (runs == 1 && hasSave) WriteSaveOf(options.player);
  NoteClocks();
  // After Prepare and before the program exists, so that changes are in place when the game
  // starts.
  if (options.beforeStart) options.beforeStart();
  program.emplace(wanted.program);
  driver.emplace(*program, &log);
  Start();
  spending.emplace();
  // Only after Start, as the application object has to be there to subscribe to. A new player
  // keeps his tutorial.
  if (options.player != TestPlayer::New) launch = SkipTutorialAtLaunch(driver->Get("Root/Application"));
}

// Not only at its end: a run may be killed.
void PlayedGame::NoteClocks() const {
  const engine::WallClock& clock = The<engine::WallClock>();
  const Json last =
      Json::Object({{"runs", runs}, {"time", clock.UnixMilliseconds()}, {"boot", clock.BootSeconds()}});
  engine::WriteFileSafely(options.data + "/" + kLastRunFile, last.Write(), {.flush = false});
}

void PlayedGame::End() {
  // Already ended, or never begun; the destructor may come after a Restart that failed halfway.
  if (!context) return;
  // Needs the clock, so it comes before the context goes. What follows is taken down in reverse,
  // subscriptions before the services they listen to.
  NoteClocks();
  launch.End();
  spending.reset();
  driver.reset();
  program.reset();
  context.reset();
}

void PlayedGame::BeAway(double seconds) {
  The<engine::Loop>().Pause();
  // Work in the background is finished before the clock jumps, so that none of it spans the leap.
  The<engine::Workers>().Finish();
  The<engine::WallClock>().Advance(seconds);
  NoteClocks();
  The<engine::Loop>().Resume();
  driver->Wait(0.25f);  // the game asks for the time, and catches up
}

void PlayedGame::Restart(double secondsAway) {
  // The loop is told to quit while its context still exists; End then destroys both.
  The<engine::Loop>().Quit();
  End();
  Begin(secondsAway);
}

void PlayedGame::CheckWealth() const {
  const auto check = [](CurrencyType type, double amount) {
    // NaN fails the first test and infinity the second, so both are reported like a negative
    // amount.
    if (amount >= 0 && std::isfinite(amount)) return;
    throw std::runtime_error(
        engine::Format("The player has {0} of the currency {1}", amount, engine::NameOf(type)));
  };
  // There are none while the game starts.
  if (const auto* money = Tovaru::LazyInject<Tovaru::Game::MetaCurrencyManager>().Value()) {
    for (const auto& [name, type] : EnumNames(CurrencyType())) check(type, money->GetCurrency(type));
  }
  if (const auto* wallet = Tovaru::LazyInject<Tovaru::Game::BattleCurrencyManager>().Value()) {
    for (const auto& [type, amount] : wallet->Currencies()) check(type, amount);
  }
}

void PlayedGame::WaitForHome() {
  // Two steps: the loading screen has to be gone before Home is looked for.
  driver->WaitUntil([this] { return !driver->Find("Root/Start"); }, "the end of the loading screen");
  driver->WaitFor("Home");
  driver->Step(6);  // it ignores the back key until it has looked for news
}

void PlayedGame::StartBattle(int32_t location) {
  WaitForHome();
  The<BattleManager>().StartBattle(location);
  WaitForBattle();
}

void PlayedGame::WaitForBattle() {
  const BattleManager& battles = The<BattleManager>();
  driver->WaitUntil([&] { return !battles.IsStarting(); }, "the start of the battle");
  // IsStarting also turns false when a start has failed, so that is told apart here.
  if (!battles.IsBattle()) throw std::runtime_error("The battle has not started");
  // A player has put away whatever lay over the home page; the battle would wait behind it.
  The<Tovaru::GameCore::Features::Alerts::AlertsFeature>().CloseAllAlerts();
}

BattleInfo& PlayedGame::PlayBattle(const std::function<void()>& eachSecond, float limit) {
  BattleInfo& record = Tovaru::Needed(The<BattleState>().Info());
  double nextSecond = The<engine::Clock>().Time() + 1;
  auto isOver = [&] {
    if (eachSecond && !record.HasResult() && The<engine::Clock>().Time() >= nextSecond) {
      // Adds to the planned time, not to the present one, so that delays do not pile up: after 11,
      // a call at 11.02 plans 12, not 12.02.
      nextSecond += 1;
      eachSecond();
    }
    // Asked anew, as eachSecond may just have ended the battle.
    return record.HasResult();
  };
  driver->WaitUntil(isOver, "the result of the battle", limit);
  return record;
}

void PlayedGame::CloseBattle() {
  BattleManager& battles = The<BattleManager>();
  const auto& router = The<Tovaru::Managers::Router::IRouter>();
  auto& controller = The<Tovaru::Game::BattleController>();
  controller.SetBattleResult(Tovaru::Game::BattleResult::Defeat);
  controller.ShowReward(0).Forget();
  // The router has to be idle as well, for the battle may be over while the next screen still
  // loads. The same holds for the hub below.
  driver->WaitUntil([&] { return !battles.IsBattle() && !router.IsOrderLoading(); }, "the end screen");
  battles.CloseBattle();
  driver->WaitUntil([&] { return battles.IsLocationOpen() && !router.IsOrderLoading(); }, "the hub");
}

void PlayedGame::Leave() {
  const auto& router = The<Tovaru::Managers::Router::IRouter>();
  // Loading screens have to be gone before the key is pressed; the alert it opens asks whether to
  // quit.
  driver->WaitUntil([&] { return !router.IsOrderLoading() && !router.IsLoadingActive(); }, "the last screen");
  WaitForHome();
  driver->Key("Escape");
  driver->Tap("Alert/Content/Panel/Answers/Accept");
  driver->WaitUntil([this] { return program->IsOver(); }, "the end");
}

}  // namespace app
