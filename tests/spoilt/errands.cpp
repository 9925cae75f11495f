/*
 * Plays short visits to parts of the game, partly by tapping through its screens and partly by
 * calling its managers and servers directly. Each errand is a plain function that gets a Tourist,
 * and a table gives it the name by which others find it. Taps that are not possible are passed
 * over and Try swallows runtime errors, so an errand goes on after a step that failed; Await,
 * GoHome and the waits for a start or a battle still throw. One player can go on all errands of
 * the table in turn, so they leave him fit for the next one.
 */
#include "tests/spoilt/errands.h"

#include "app/testing/versus_war.h"
#include "clans/core/modules/global_chat.h"
#include "clans/core/modules/perks.h"
#include "clans/widgets/clan_screens.h"
#include "engine/data/preferences.h"
#include "engine/render/window.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/backend/referrals/referrals_feature.h"
#include "framework/backend/sdk/pelx_feature.h"
#include "framework/core/tqgc.h"
#include "framework/localization/package_localizator.h"
#include "framework/save/save_exchange_feature.h"
#include "framework/ui/bundles/bundles.h"
#include "framework/ui/panels/core_screens.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/meta/hell_mode/hell_mode_manager.h"
#include "game/meta/player/player_manager.h"
#include "services/clans/seed.h"

namespace app {

using namespace Tovaru;
using namespace Tovaru::GameCore::Features::Screens;
using Clans::Core;
using GameCore::TQGC;

namespace {

constexpr const char* kPause = "BattleScreen/Page/Pause";
// Compared with the last part of a path as a whole, so "Shop/Buy" matches and "Shop/BuyAll" does
// not.
constexpr std::string_view kOffering[] = {"Buy", "Take", "Open", "Pay", "Upgrade", "Spin"};
constexpr const char* kWaysOut[] = {"GiveUp", "Stage/Double", "Stage/Next"};  // of a battle
constexpr int kTriesToGoHome = 300;  // he may have many chests to open
constexpr int kSecondsOfBattle = 12;
constexpr size_t kMostErrors = 10;  // in that time: more mean that something fails again and again

std::string OwnId() { return Core()->State().Game()->PlayerId(); }

// ---- The game ----

std::set<std::string> Tappable(const Tourist& tourist) {
  // The result is a copy, so callers can walk through it while their taps change the screen. The
  // set sorts the paths and drops repeated ones, which keeps the order of a round the same.
  std::vector<std::string> paths = tourist->Tappable();
  std::erase_if(paths, [](const std::string& path) { return path.ends_with("/ClansTab"); });
  return {paths.begin(), paths.end()};
}

// What takes, buys or opens something on this screen.
void TryWhatIsOffered(const Tourist& tourist) {
  for (const std::string& path : Tappable(tourist)) {
    const std::string name = path.substr(path.rfind('/') + 1);
    if (std::ranges::count(kOffering, name) == 0) continue;
    // An earlier offer may have opened something on top of this one. One step back is tried; if
    // that does not help, Tap returns false and the next offer has its turn.
    if (!tourist->CanTap(path)) tourist->Key("Escape");
    tourist.Tap(path);
  }
}

void GoRound(const Tourist& tourist) {
  // The paths are those of the home page, taken once, so each turn has to end at home for the next
  // path to mean anything. The battle button is left out because battles need WatchBattle, which
  // the end of the round calls.
  for (const std::string& path : Tappable(tourist)) {
    if (path.ends_with("/Battle") || !tourist.Tap(path)) continue;
    TryWhatIsOffered(tourist);
    tourist.GoHome();
  }
  if (The<Game::HellModeManager>().HellModeBattleStart()) tourist.WatchBattle();
  The<Game::BattleManager>().StartHardModeBattle(0);
  tourist.WatchBattle();
}

// ---- The back end and the players ----

void EnterCode(const Tourist& tourist) {
  tourist.Tap("SettingsButton");
  // Scrolling and typing throw when their target is missing, unlike Tap, hence the Try around
  // each.
  tourist.Try([&] { tourist->ScrollTo("CouponButton"); });
  tourist.Tap("CouponButton");
  tourist.Try([&] { tourist->Type("Entry/Input", "TREASURY"); });
  tourist.Tap("ApplyButton");
  tourist.Linger();
  tourist.Tap("Answers/Take");
}

void VisitSettings(const Tourist& tourist) {
  tourist.Tap("SettingsButton");
  tourist.Try([&] { tourist->ScrollTo("Games/Strip"); });
  tourist.Linger(2);
}

void UpdateTexts(const Tourist& tourist) {
  Localization::PackageLocalizator texts;
  // The localizator is a local object, so the wait also keeps it alive until its request is done.
  tourist.Await(texts.UpdateLanguages({}));
}

void FetchBundle(const Tourist& tourist) {
  tourist.Await(Bundler::LoadBundle({.name = "far", .remotePathAndroid = "/bundles/stickers_knight.zip"}));
}

void AgreeToPrivacyPolicy(const Tourist& tourist) {
  auto& backend = The<PELX::PELXFeature>();
  tourist.Await(backend.GetCountry());
  tourist.Await(backend.SignUpPrivacyPolicy(OwnId(), "DE"));
}

void ExchangeSave(const Tourist& tourist) {
  auto& exchange = The<GameCore::Features::SaveExchange::SaveExchangeFeature>();
  // The export comes first, because the import below asks for the same name, "kept".
  tourist.Await(exchange.ExportCurrentSave("kept"));
  tourist.Await(exchange.CheckFixCodes(OwnId()));
  tourist.Await(exchange.ImportSave("kept"));  // which ends the game
  tourist.Restart();
}

void MeetPlayers(const Tourist& tourist) {
  tourist.Await(Core()->UpdatePlayerRequest("Sir Spoilt", std::nullopt, "de"));
  CoreScreens()->OpenPlayerInfo("1051");
  tourist.Linger();
  const auto& server = The<GameServer::GameServerFeature>().Connection();
  tourist.Await(server.GetPlayersBySocialIds("vk", {"11"}));
  tourist.Await(server.ActivateLeagues(OwnId(), 100, Core()->State().Game()->PlayerKey()));
  tourist.Await(server.GetLeague(OwnId()));
  tourist.Await(server.CloseDeal(The<Game::PlayerManager>().Player(), "a change that was left"));
}

// ---- The clans ----

void OpenClans(const Tourist& tourist) {
  The<engine::Preferences>().SetInt("mention_showed", 1);
  Core()->IntroduceClans();
  tourist.Tap("ClansTab");
  tourist.Linger();
  // Without the alert the tab is open and the work is done. Otherwise the way home closes the
  // alert but leaves the clans too, so the tab has to be tapped once more.
  if (!tourist.game.driver->CanTap("GoldBonusAlert/Panel/Close")) return;
  tourist.GoHome();  // a gold madness has just begun, and explained itself
  tourist.Tap("ClansTab");
  tourist.Linger();
}

void Say(const Tourist& tourist, const std::string& words) {
  // One Try for all three: if the typing throws, the last Return is not pressed and the errand
  // goes on.
  tourist.Try([&] {
    tourist->Key("Return");
    tourist->Type(words);
    tourist->Key("Return");
  });
  tourist.Linger();
}

void Chat(const Tourist& tourist) {
  OpenClans(tourist);
  Say(tourist, "Hello");
  tourist.Tap("OpenStickers");
  tourist.Await(Core()->SendSticker("hello"));
  tourist.Await(Core()->Connection().SendBadge(OwnId(), "player_life_time", 1));
  tourist.Await(Core()->SwitchPushes({}));
  tourist.Await(Core()->Connection().PingPlayer({"1002", OwnId(), Clans::SeededClan::Open}));
}

void ChatWithTheWorld(const Tourist& tourist) {
  OpenClans(tourist);
  // The state may have no global chat; the tab is tried all the same.
  if (auto* chat = Core()->State().GlobalChat()) chat->SetIntroduced();
  tourist.Tap("GlobalChatTab");
  Say(tourist, "Hello");
  tourist.Await(Core()->GetGlobalTimeline(1));
  tourist.Await(Core()->GetRegionTimeline(1, "us"));
  tourist.Await(Core()->SendClan("us", "Join us"));
}

void LookAtClans(const Tourist& tourist) {
  OpenClans(tourist);
  tourist.Tap("MyClanTab");
  tourist.Tap("Rows/Member[1]");
  for (const auto target : {Clans::TopTargetType::Clans, Clans::TopTargetType::Players}) {
    // Either list is opened from the panel that holds the current page. Without a page that list
    // is skipped, but the requests further down are still sent.
    if (const engine::Object* page = tourist->Find("ContentRoot/Page")) {
      page->FindAbove<Clans::ClanPanel>()->Fragments()->ShowFragment(
          Clans::ShowClanTop{target, Clans::TopType::World});
    }
    tourist.Linger(2);
  }
  tourist.Await(Core()->SearchClan({"o"}, 1));
  tourist.Await(Core()->GetClanShortDataByPlayerIds({"1001"}));
  tourist.Await(Core()->Connection().GetUserPerksInfo({"1001"}));
}

void FightForClan(const Tourist& tourist) {
  constexpr services::ClanSeed::ClanBattle kBattle{.startsAfter = 0, .lasts = 3600, .personalPrizes = 1};
  // The battle has to be in the servers' seed before the game is told of it and before its reward
  // is asked for. It starts at once, so no time has to pass in between.
  Clans::ClanDriver(*tourist.game.driver).ChangeSeed([&](services::ClanSeed& seed) {
    seed.clanBattles = {kBattle};
  });
  Clans::FindEventsCore()->BattleEvent().UpdateBattleData(1, 0, true);
  tourist.Linger(2);
  tourist.Await(Core()->Connection().GrabBattleReward(OwnId(), 1));
}

void ShareResources(const Tourist& tourist) {
  OpenClans(tourist);
  tourist.Tap("Request/Give");
  tourist.Tap("Requests/Wide/Ask");
  tourist.Tap("Row[0]/Action");
  tourist.GoHome();
  // What was asked for is collected after two hours. The return may not show the clans, so he goes
  // home and opens them again.
  tourist.game.BeAway(2 * kHour);
  tourist.GoHome();
  OpenClans(tourist);
  tourist.Tap("Requests/Wide/Take");
  tourist.Tap("TakeActiveButton");
}

void InviteFriends(const Tourist& tourist) {
  OpenClans(tourist);
  CoreScreens()->OpenFragment(ClanFragmentKind::Invites);
  tourist.Linger();
  auto& referrals = *The<Referrals::ReferralsFeature>().Referrals();
  // The task is kept in a variable because its result is read after the wait.
  const auto link = referrals.LoadLink(OwnId());
  tourist.Await(link);
  if (link.Result().Success())  // a friend follows it
    tourist.Await(The<engine::Http>().Fetch(engine::HttpRequest::Get(link.Result().Result)));
  const auto list = referrals.LoadRewardInformation(OwnId());
  tourist.Await(list);
  // The order of the tests matters: the list is looked into only after a success, and its first
  // item is taken below only if there is one.
  if (!list.Result().Success() || list.Result().Result->rewardedItems.empty()) return;
  tourist.Await(Core()->TakeInviteReward(list.Result().Result->rewardedItems[0].InstallationId));
}

void LeadClan(const Tourist& tourist) {
  // He has to be out of his old clan before he can found one of his own.
  tourist.Await(Core()->LeaveClan());
  tourist.Await(Core()->GetRecommendedClans());
  Clans::ClanDriver clans(*tourist.game.driver);
  std::string applicant;
  // If this fails, the applicant stays empty and the requests below are sent nevertheless.
  tourist.Try([&] {
    clans.Found("Stone Wardens", false);
    applicant = clans.AddMember("Pippa");
  });
  tourist.Await(Core()->GetIncomingPlayers());
  for (const auto manage : {&Clans::ClanCore::PromotePlayer, &Clans::ClanCore::PromotePlayer,
                            &Clans::ClanCore::DemotePlayer, &Clans::ClanCore::KickFromClan}) {
    // The same member goes through promotion twice, then demotion, then the kick, which must be
    // last because it takes him out of the clan. The state is validated before each step.
    tourist.Await(Core()->Validate());
    tourist.Await((Core()->*manage)(applicant));
  }
  tourist.Await(Core()->SendMessage({"Hold the gate"}));
  const auto feed = Core()->GetTimeline(1);
  tourist.Await(feed);
  // An empty timeline has nothing to pin; the request to unpin is sent in either case.
  if (const auto items = feed.Result().Result.FeedItems; !items.empty())
    tourist.Await(Core()->PinMessage(items[0]->id));
  tourist.Await(Core()->UnpinMessage());
  if (Clans::PerksStorage* perks = Core()->State().PerksStorage()) {
    tourist.Await(perks->LoadPerksAndSpheres());
    tourist.Await(perks->LevelUpPerk(1));
    tourist.Await(perks->ResetPerks());
  }
  if (const Clans::ClanPtr clan = Core()->State().Clan()) {
    Clans::ClanEdit edit(OwnId(), clan.get());
    edit.Description = "We hold the gate";
    tourist.Await(Core()->UpdateClanRequest(edit));
  }
  OpenClans(tourist);
  // The clan is deleted while its screen is open. Afterwards he joins a clan again, since other
  // errands count on a member.
  tourist.Await(Core()->DeleteClan());
  tourist.Try([&] { clans.Join(); });
}

// ---- The war ----

void OpenMap(const Tourist& tourist) {
  TheWar().MarkShowed();
  tourist.Tap("Events");
  tourist.Tap("Enter");
}

void Attack(const Tourist& tourist) {
  OpenMap(tourist);
  tourist.Tap("Point1");
  tourist.Tap("Actions/Attack");
  tourist.Linger();
  // The attack may have been refused or its button missing. Energy is bought in either case.
  if (The<Game::BattleManager>().IsBattle()) tourist.WatchBattle();
  tourist.Await(TheWar().Refills().PurchaseEnergy(0));
}

void TakePrize(const Tourist& tourist) {
  // The fights have to come before the end of the war. If one of them throws, the war is not ended
  // here, and the taps below find what they can.
  tourist.Try([&] {
    for (const int32_t point : {1, 2}) FightOnTheServer(tourist.game, point, 3);
    EndTheWar(tourist.game);
  });
  TheWar().MarkShowed();
  TheWar().OpenMap();
  tourist.Linger();
  // In the order in which the screens follow each other; a name that is not there costs only a
  // short wait.
  for (const char* name : {"Container/Prize", "Ended/Take", "VersusPrize/Panel/Foot/Ok"}) tourist.Tap(name);
}

void TakePrizeFromCalendar(const Tourist& tourist) {
  tourist.Try([&] { FightOnTheServer(tourist.game, 1, 3); });
  // Here the war is not ended by a call as in TakePrize: three days pass, and the prize is sought
  // from the list of events.
  tourist.game.BeAway(3 * kDay);
  tourist.GoHome();
  for (const char* name : {"Events", "Take", "VersusPrize/Panel/Foot/Ok"}) tourist.Tap(name);
}

// In an order in which one player can go on all of them.
constexpr Errand kErrands[] = {{"start", [](const Tourist&) {}},
                               {"code", EnterCode},
                               {"settings", VisitSettings},
                               {"texts", UpdateTexts},
                               {"bundle", FetchBundle},
                               {"privacy", AgreeToPrivacyPolicy},
                               {"save", ExchangeSave},
                               {"resources", ShareResources},
                               {"calendar", TakePrizeFromCalendar},
                               {"attack", Attack},
                               {"prize", TakePrize},
                               {"chat", Chat},
                               {"world chat", ChatWithTheWorld},
                               {"clans", LookAtClans},
                               {"clan battle", FightForClan},
                               {"friends", InviteFriends},
                               {"players", MeetPlayers},
                               {"leader", LeadClan}};

}  // namespace

std::span<const Errand> AllErrands() { return kErrands; }

const Errand& ErrandNamed(std::string_view name) {
  const auto errand = std::ranges::find(kErrands, name, &Errand::name);
  // A logic_error, which Try does not catch, so a misspelt name cannot pass for a step that
  // failed. The round of the game is not in the table and is not found here either.
  if (errand == std::end(kErrands)) throw std::logic_error("There is no errand " + std::string(name));
  return *errand;
}

const Errand& RoundOfTheGame() {
  // Static, because callers keep its address: each Damage points to it unless told otherwise.
  static constexpr Errand kRound{"round", GoRound};
  return kRound;
}

void Tourist::AwaitStart() const {
  The<engine::Window>().SetDrawing(false);
  // The start counts as over when its screen is gone, and fails after 60 seconds.
  game.driver->WaitUntil([this] { return !game.driver->Find("Root/Start"); }, "the start", 60);
  Linger();
}

void Tourist::Restart() const {
  game.Restart(kHour);
  AwaitStart();
}

void Tourist::Try(const std::function<void()>& step) const {
  // What follows the throwing call within the step is left out. Other kinds of exceptions pass
  // through.
  try {
    step();
  } catch (const std::runtime_error&) {
  }
}

bool Tourist::Tap(const std::string& name) const {
  // A second chance for things that are still opening or moving.
  if (!game.driver->CanTap(name)) Linger();
  if (!game.driver->CanTap(name)) return false;
  // No frame passes between the test above and this line, so there is a point to tap.
  game.driver->TapAt(*game.driver->PointToTap(name));
  Linger();
  return true;
}

// By the back key, and by whatever there is to tap when that does not help.
void Tourist::GoHome() const {
  engine::Driver& driver = *game.driver;
  // Each turn first looks for a way out of a battle, in the order of kWaysOut. Failing that, turns
  // 0, 1 and 2 press Escape and turn 3 taps the last thing that can be tapped, then the same again
  // from turn 4. The limit keeps a screen without an exit from holding the run forever.
  for (int tries = 0; tries < kTriesToGoHome; ++tries) {
    if (driver.CanTap("Home/Page/SettingsButton")) return;
    const auto way = std::ranges::find_if(kWaysOut, [&](const char* name) { return driver.CanTap(name); });
    if (way != std::end(kWaysOut)) {
      Tap(*way);
    } else if (tries % 4 == 3 && !driver.Tappable().empty()) {
      Tap(driver.Tappable().back());
    } else {
      driver.Key("Escape");
      Linger();
    }
  }
  // The condition can never hold and no time is allowed, so this is here to throw the driver's own
  // error.
  driver.WaitUntil([] { return false; }, "a way home", 0);
}

void Tourist::PlayBattle() const {
  const auto& battles = The<Game::BattleManager>();
  // A reward may stand in the place of the battle button. It is taken in one turn, and the next
  // goes home and tries the battle again.
  for (int tries = 0; tries < 4 && !battles.IsBattle(); ++tries) {
    GoHome();
    if (!Tap("Home/Page/Battle")) Tap("Home/Page/TakeReward");
  }
  game.WaitForBattle();
  game.driver->WaitFor(kPause);
  WatchBattle();
}

void Tourist::WatchBattle() const {
  const auto& battles = The<Game::BattleManager>();
  game.driver->WaitUntil([&] { return !battles.IsStarting(); }, "the start of the battle");
  // Errors from before the battle do not count: with 25 here, 35 at the end pass and 36 throw.
  const size_t errors = game.log.Errors().size();
  for (int second = 0; second < kSecondsOfBattle && battles.IsBattle(); ++second) {
    Linger();
    // Once, in the middle of the time, so that the battle is also seen with something bought.
    if (second == kSecondsOfBattle / 2) Tap("Rows/Row[0]/Buy");
  }
  if (game.log.Errors().size() - errors > kMostErrors)
    throw std::runtime_error("The battle is full of errors");
  // The battle may still be going on; GoHome then gives it up.
  GoHome();
}

}  // namespace app
