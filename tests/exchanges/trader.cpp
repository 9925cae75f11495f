/*
 * Starts a game on a given device, with its servers in the same process, and drives it frame by
 * frame. The constructor brings it to the home screen in the way the arrival asks for. After that,
 * time passes in Wait, which notes payments, steps the game and raises the frame event on which
 * troubles hang. HideMoney and GoOn belong together: one puts the price away, the other brings it
 * back and collects what is still to come. Count reads both sides, so a fair comparison has a GoOn
 * before each count.
 */
#include "tests/exchanges/trader.h"

#include "app/testing/other_games.h"
#include "app/testing/possessions.h"
#include "clans/core/modules/warehouse.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/net/answers.h"
#include "engine/platform/store.h"
#include "engine/render/window.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/tqgc.h"
#include "game/core/configs/chests_config.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/player/player_manager.h"
#include "game/meta/shop/shop_state.h"
#include "services/clans/commands.h"
#include "tests/disk/disk_steps.h"

namespace app {

using engine::Clock;
using engine::The;
using Tovaru::Game::CurrencyType;
using Tovaru::Game::MetaCurrencyManager;
using Tovaru::Game::StatusType;

namespace {

constexpr auto kHidingPlace = CurrencyType::SpeedTickets;  // nothing costs them
constexpr double kLookForButton = 5;
constexpr services::Sql kPayments = "CREATE TABLE payments (id TEXT PRIMARY KEY)";

void PrepareServers() {
  SkipPictures();
  ChangeFeature("chronometer", [](engine::Json& record) {  // so a start soon asks for the time service
    record.At("timeModuleParams").Set("maxOfflineTime", kMinute);
  });
  auto& server = The<services::Server>();
  server.Keep({"payments", {kPayments}});
  services::ClanSeed seed = services::ClanSeed::Load();
  seed.habits = {};
  services::AddClanCommands(server, std::move(seed));
}

engine::Subscription FillDisk(const std::string& device) {
  constexpr size_t kRoom = 8192;
  disk::FillUp(device, kRoom);
  return engine::Subscription::Do([] { disk::FillUp(""); });
}

// From the start, or nobody could say what he should have.
void TakeChanceOutOfChests() {
  // There may be no config yet, so the constructor calls this at each look until he is at home.
  // Clearing it again changes nothing.
  auto* config = engine::FindThe<Tovaru::Game::ChestsConfig>();
  if (!config) return;
  for (auto& chest : config->chests) chest.cardSlots.clear();
  config->randomRewards.clear();
}

}  // namespace

// Members are made in the order of the class, so a disk that has to be full is so before the game
// starts.
Trader::Trader(const std::string& device, const Exchange& exchange, Arrival arrival)
    : exchange(exchange),
      device(device),
      fullDisk(arrival.way == Way::Full ? FillDisk(device) : engine::Subscription()),
      game({.data = device,
            .secondsAway = arrival.secondsAway,
            .player = TestPlayer::Late,
            .width = 180,
            .height = 320,
            .beforeStart = PrepareServers}),
      losesAnswer(arrival.way == Way::Unheard) {
  game.AllowError("");  // the worst is to be expected
  payments.emplace("device/payments.json");
  NotePayments();
  // The command stands between the server's address and the question mark: /state/check?id=1 gives
  // /state/check. Without a question mark find returns npos, and substr stops at the end.
  // Listeners hear of the answer before its body is emptied. Clearing losesAnswer limits the loss
  // to one answer.
  The<engine::Answers>().Tamper([this](const std::string& url, std::string& body) {
    const size_t begin = The<services::Server>().Address().size();
    const std::string command = url.substr(begin, url.find('?') - begin);
    answer.Raise(command);
    if (!losesAnswer || !command.starts_with("/players/")) return;
    body.clear();
    losesAnswer = false;
  });
  if (arrival.way == Way::Early) The<engine::Answers>().Replace("", engine::Answers::NoConnection());
  if (arrival.meanwhile) arrival.meanwhile(*this);
  // Does more than look: it also answers the questions that would hold up the start. WaitUntil
  // asks once more after it was true, so it has to bear being repeated.
  const auto isAtHome = [&] {
    TakeChanceOutOfChests();
    if (game.driver->Sees("Saves/Cloud")) ChooseSave();
    const bool isEarly = arrival.way == Way::Early && game.driver->CanTap("Alert/Panel/Answers/Accept");
    if (isEarly) {  // nobody could say what time it is
      The<engine::Answers>().Restore("");
      Tap("Alert/Panel/Answers/Accept");
    }
    return IsAtHome();
  };
  if (!WaitUntil(isAtHome))
    throw std::runtime_error("The game does not start: " + engine::Join(game.driver->Texts(), " | "));
  Wait(2);
  if (arrival.way == Way::Early) The<engine::Answers>().Restore("");
  clans.emplace(*game.driver);
  auto& status = The<Tovaru::Game::ShopState>().Status();
  // Or what he spends would lead to his promotion.
  if (status.CurrentStatus() != StatusType::Diamond) status.OverrideStatus(StatusType::Diamond);
  status.OnShowAlert();
}

// Time passes in whole frames, so a part of one is rounded up. Subscribers come last in each round
// and find the game between two frames, with the disk's count already moved on.
void Trader::Wait(double seconds) {
  for (double left = seconds; left > 0; left -= Clock::kLongestFrame) {
    NotePayments();  // before the game hands them out
    if (waitsForDisk) {
      game.program->Step(Clock::kLongestFrame);
    } else {
      The<engine::Loop>().Step(Clock::kLongestFrame);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));  // for what other threads do
    }
    disk::CountFrame();
    frame.Raise();
  }
}

// Asks before the first frame, so what is already true costs no time, and again at the end, so
// what comes true in the last frame still counts.
bool Trader::WaitUntil(const std::function<bool()>& condition, double limit) {
  for (; !condition() && limit > 0; limit -= Clock::kLongestFrame) Wait(Clock::kLongestFrame);
  return condition();
}

// The cloud is ahead when the device could not be written.
void Trader::ChooseSave() {
  Tap("Saves/Cloud");
  Tap("Answers/Continue");
}

bool Trader::IsAtHome() const { return !game.driver->Find("Root/Start") && game.driver->Find("Home"); }

// True means that press and release were sent to the same point, a frame apart, and not that
// anything came of it.
bool Trader::Tap(const std::string& name) {
  if (!WaitUntil([&] { return game.driver->CanTap(name); }, kLookForButton)) return false;
  const engine::Vec2 point = *game.driver->PointToTap(name);
  for (const auto kind : {engine::InputKind::PointerDown, engine::InputKind::PointerUp}) {
    The<engine::Window>().Send({kind, 0, point});
    Wait(Clock::kLongestFrame);
  }
  return true;
}

// Adds only after Buy has agreed, so a refusal leaves both currencies alone. 300 in the first
// become 300 more in the second.
void Trader::Move(CurrencyType from, CurrencyType to) {
  auto& wallet = The<MetaCurrencyManager>();
  const double amount = wallet.GetCurrency(from);
  if (amount > 0 && wallet.Buy({from, amount})) wallet.AddCurrency(to, amount);
}

void Trader::HideMoney() {
  if (exchange.price) Move(*exchange.price, kHidingPlace);
}

// The money is back before the servers are asked for news. All tickets move, even those he had
// before anything was hidden, which is one more reason to count only after this.
void Trader::GoOn() {
  The<Tovaru::GameCore::Features::Alerts::AlertsFeature>().CloseAllAlerts();
  if (exchange.price) Move(kHidingPlace, *exchange.price);
  Await(The<Tovaru::Game::PlayerManager>().UpdatePlayer());  // as each tab does
  auto& core = *Tovaru::Clans::Core();
  for (int32_t look = 0; look < 2; ++look) {
    Await(core.Validate());
    if (auto* warehouse = core.State().Warehouse(); warehouse && core.State().IsUserInClan()) {
      Await(warehouse->ValidateWithServer());
      warehouse->SendAllIncomingDonationsToGame();
    }
    Wait(3);
  }
}

std::string Trader::Id() const { return Tovaru::Clans::Core()->State().Game()->PlayerId(); }

// Without a query done stays empty, and Terms::Times goes by a change in has. The wait for gifts
// becomes 0 or 1, to be compared like a possession.
Account Trader::Count() const {
  Account account{Possessions()};
  account.has.Set("waits for gifts",
                  Tovaru::Clans::Core()->State().Warehouse()->IsRequestAvailableByTime() ? 0 : 1);
  if (!*exchange.done.text) return account;
  The<services::Server>().Transact(
      [&](services::Database& db) { account.done = db.Value(exchange.done, Id()).AsDouble(); });
  return account;
}

// Payments are only ever added, so equal sizes mean that this server knows them all. paymentsTold
// starts at 0 with each Trader: two payments from the file are told although nothing new was
// bought. After a third, all three are sent, and the table ignores the two it has.
void Trader::NotePayments() {
  std::vector<std::string>& noted = **payments;
  for (const engine::Purchase& purchase : The<engine::Store>().Open()) {
    if (std::ranges::count(noted, purchase.transaction) == 0) noted.push_back(purchase.transaction);
  }
  if (noted.size() == paymentsTold) return;
  payments->Save();
  The<services::Server>().Transact([&](services::Database& db) {
    for (const std::string& payment : noted) db.Run("INSERT OR IGNORE INTO payments VALUES (?)", payment);
  });
  paymentsTold = noted.size();
}

}  // namespace app
