/*
 * Holds the table of exchanges and the steps that carry each of them out. A row joins the server's
 * command, a query that tells whether the exchange is done, its price, and the functions to
 * prepare and to trade. Preparing happens in an earlier run and leaves behind what the trade
 * relies on, such as a clan, an offer, a request or a war that has ended. The trades go through
 * the store, the screens or direct requests, and then wait, so that the answer can arrive before
 * they return.
 */
#include "app/testing/running_offers.h"
#include "app/testing/versus_war.h"
#include "clans/core/modules/perks.h"
#include "clans/core/modules/warehouse.h"
#include "engine/platform/store.h"
#include "framework/backend/game_server/player_core.h"
#include "framework/backend/referrals/referrals_feature.h"
#include "framework/backend/sdk/pelx_feature.h"
#include "framework/core/tqgc.h"
#include "framework/meta/roulette/roulette_feature.h"
#include "framework/ui/panels/core_screens.h"
#include "game/battle/flow/lifecycle/battle_controller.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/battle/flow/rewards/currency_multiply_manager.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/shop/shopping_manager.h"
#include "services/core/server.h"
#include "tests/exchanges/exchange.h"
#include "tests/exchanges/trader.h"
#include "tests/exchanges/wait.h"

namespace app {

using namespace Tovaru;
using Clans::Core;
using engine::The;
using GameCore::Features::Roulette::RouletteFeature;
using enum Game::CurrencyType;

namespace {

constexpr const char *kFriend = "1002", *kOffer = "light_archers";
constexpr double kLongEnough = 15;  // for an answer, or to give it up

std::string OwnId() { return Core()->State().Game()->PlayerId(); }
Clans::Warehouse& TheWarehouse() { return *Core()->State().Warehouse(); }

void JoinClan(Trader& trader) { trader.clans->Join(); }
void FoundClan(Trader& trader) { trader.clans->Found("Fair Traders"); }

// ---- The store and the back end ----

template <int32_t kItem>
void BuyInStore(Trader& trader) {
  // The outcome is set first, because it applies to the next purchase that the store ends.
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
  The<Game::ShoppingManager>().BuyShopItem(*The<Game::ShopState>().FindItem(kItem)).Forget();
  // The purchase was started with Forget, so nothing reports its end here; the fixed wait gives it
  // time.
  trader.Wait(kLongEnough);
}

void BuyPass(Trader& trader) {
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
  Core()->State().Game()->PurchaseBattlePass(1, {}, {});
  trader.Wait(kLongEnough);
}

void GetOffer(Trader&) { Game::RunOffers({kOffer}); }

void BuyOffer(Trader& trader) {
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
  auto& offers = The<Game::OffersManager>();
  // The offer has to be running since GetOffer. If it is not, as may happen on a second try,
  // nothing is bought.
  if (const auto running = offers.FindRunning(kOffer)) offers.BuyOfferShopItem(running->activation).Forget();
  trader.Wait(kLongEnough);
}

void EnterCode(Trader& trader) {
  The<PELX::PELXFeature>().RequestCode("TREASURY").Forget();
  trader.Wait(kLongEnough);
}

void ChangeProfile(Trader& trader) {
  // The request is left running instead of awaited, so that the confirm button can be tapped in
  // the meantime.
  Core()->PlayerCore().UpdatePlayerRequest("Sir Swap", GameCore::Icon{1}, "de", false).Forget();
  trader.Wait(1);
  trader.Tap("Answers/ConfirmButton");
  trader.Wait(kLongEnough);
}

// ---- What the game decides alone ----

void TapInShop(Trader& trader, const std::string& button) {
  trader.Tap("ShopTab");
  trader.Wait(2);
  // The button may lie outside the visible part of the shop, so it is scrolled to before the tap.
  trader.game.driver->ScrollTo(button);
  trader.Tap(button);
  trader.Wait(2);
}

// All but the scrolls are out of his reach.
void EnterRoulette(Trader& trader) {
  constexpr int32_t kScrolls = 9;
  TapInShop(trader, "RouletteCard/Open");
  auto& roulette = The<RouletteFeature>();
  for (const auto& slot : roulette.Items()) {
    // Each slot except number 9 is set to 0, so the trades that spin can end only on the scrolls.
    if (slot.Id != kScrolls) roulette.SetRouletteItem(slot.Id, 0, true);
  }
}

void SpinForFree(Trader& trader) {
  EnterRoulette(trader);
  trader.Tap("Buttons/Free");
  trader.Wait(9);
}

void Spin(Trader& trader) {
  // Read before the roulette is opened. A reward not yet taken means that an earlier spin was paid
  // for, and tapping Paid again would pay for a second one.
  const bool isPaid = !The<RouletteFeature>().RewardWasTaken();  // then it goes on by itself
  EnterRoulette(trader);
  if (!isPaid) trader.Tap("Buttons/Paid");
  trader.Wait(9);
}

void Research(Trader& trader) {
  auto& labs = The<Game::LabsUpgradeManager>();
  const auto bolts = labs.Labs().Find("bolts")->entity;
  labs.BeginResearch(bolts);
  trader.Wait(1);
  // Ends the research by hand after a second instead of waiting for its full time.
  labs.EndResearch(bolts);
  trader.Wait(1);
}

// He has earned it all at once, so there is no half of it.
void FightInStory(Trader& trader) {
  auto& battles = The<Game::BattleManager>();
  battles.StartBattle(0);
  // The money and the result below belong to the running battle, so its start must be over first.
  trader.WaitUntil([&] { return !battles.IsStarting(); });
  The<Game::CurrencyMultiplyManager>().SetCurrency(Soft, 1000);
  auto& field = The<Game::BattleController>();
  field.SetBattleResult(Game::BattleResult::Defeat);
  field.ShowReward(0).Forget();
  trader.Wait(3);
  battles.CloseBattle();
  trader.Wait(3);
}

// ---- The clans ----

void FoundAnother(Trader& trader) {
  Clans::ClanEdit edit(OwnId());
  edit.Title = "Fair Traders";
  edit.Icon = {0};
  edit.Country = "us";
  trader.Await(Core()->CreateClanRequest(edit));
}

void ChangeClan(Trader& trader) {
  // Starts from the clan as it is and changes the description alone. The query of this exchange
  // looks for exactly this text.
  Clans::ClanEdit edit(OwnId(), Core()->State().Clan().get());
  edit.Description = "We give and take";
  trader.Await(Core()->UpdateClanRequest(edit));
}

void GetPerks(Trader& trader) {
  FoundClan(trader);
  // Writes a perk straight into the database. The row takes its clan from the membership, so
  // without FoundClan before it nothing would be inserted.
  The<services::Server>().Transact([](services::Database& db) {
    db.Run("INSERT INTO clan_perks SELECT clan_id, 1, 2 FROM clan_members WHERE player_id = ?", OwnId());
  });
}

void ResetPerks(Trader& trader) { trader.Await(Core()->State().PerksStorage()->ResetPerks()); }

void AskForKeys(Trader& trader) {
  JoinClan(trader);
  trader.clans->Await(trader.clans->As(kFriend).RequestResource(kFriend, 0, 2, 3));
}

void GiveKeys(Trader& trader) {
  const auto feed = trader.Await(Core()->GetTimeline(1));
  // Without a feed the loop runs over an empty list of the same type; decltype does not evaluate
  // feed, so a null one does no harm there. The first request of the friend is answered, and the
  // function returns.
  for (const auto& item : feed ? feed->Result.FeedItems : decltype(feed->Result.FeedItems)()) {
    if (item->playerId == kFriend && item->FeedType() == Clans::ClanChatFeedItemType::ResourceRequest)
      return void(trader.Await(TheWarehouse().SendResource(item->info)));
  }
}

void Ask(Trader& trader) {
  trader.Await(TheWarehouse().RequestResource(*TheWarehouse().GetResourceWithTypeById(0, 1), 300));
}

void AskForGold(Trader& trader) {
  JoinClan(trader);
  Ask(trader);
}

// Lets the friend give 100 towards the player's own request, which AskForGold made earlier, and
// then has the warehouse fetch what was given. The break limits this to one gift for each call.
void FetchGifts(Trader& trader) {
  const auto feed = trader.Await(Core()->GetTimeline(1));
  for (const auto& item : feed ? feed->Result.FeedItems : decltype(feed->Result.FeedItems)()) {
    if (item->playerId != OwnId() || item->FeedType() != Clans::ClanChatFeedItemType::ResourceRequest)
      continue;
    trader.Await(trader.clans->As(kFriend).SendResource(kFriend, item->info.requestId, 0, 1, 100, ""));
    break;
  }
  trader.Await(TheWarehouse().ValidateWithServer());
}

void TakeFriendsReward(Trader& trader) {
  auto& referrals = *The<Referrals::ReferralsFeature>().Referrals();
  // The list is loaded first because the reward is claimed by the installation id found in its
  // first entry. at(0) throws when the list is empty.
  const auto list = trader.Await(referrals.LoadRewardInformation(OwnId()));
  if (list && list->Success())
    trader.Await(Core()->TakeInviteReward(list->Result->rewardedItems.at(0).InstallationId));
}

// ---- The war ----

void LoseEnergy(Trader& trader) {
  JoinClan(trader);
  for (int32_t battle = 0; battle < 5; ++battle) FightOnTheServer(trader.game, 1, 0, false);
}

void RefillEnergy(Trader& trader) { trader.Await(TheWar().Refills().PurchaseEnergy(0)); }

void WinWar(Trader& trader) {
  JoinClan(trader);
  // Wins at two points, and only then ends the war, so that there is a prize to take in the next
  // run.
  for (const int32_t point : {1, 2}) FightOnTheServer(trader.game, point, 3);
  EndTheWar(trader.game);
}

void TakePrize(Trader& trader) {
  // The main info is loaded before the prize is asked for, as this is a new run that did not see
  // the war.
  trader.Await(TheWar().GetMainInfo());
  trader.Await(TheWar().Prize().GetReward());
}

void TakePrizeFromCalendar(Trader& trader) {
  using namespace GameCore::Features::Screens;
  CoreScreens()->OpenFragment(CoreFragmentKind::Events);
  trader.Tap("Take");
  trader.Wait(kLongEnough);
}

void StartBattle(Trader& trader) {
  JoinClan(trader);
  // The battle is named "won" here, and EndBattle must finish it under the same name in a later
  // run.
  trader.clans->Await(Core()->Connection().VersusEventBattleStart(OwnId(), "won", true));
}

void EndBattle(Trader& trader) {
  trader.Await(TheWar().GetMainInfo());
  // The task is kept in a variable, since the wait below asks it again and again whether it is
  // done.
  const engine::Task<> ending = TheWar().Battles().SendBattleFinished(1, "won", true, 3);
  trader.WaitUntil([&] { return ending.IsDone(); });
}

// The payments are counted for all players. The test of ?1 holds for any id that is not empty, and
// gives this query the same parameter as those that do look for one player.
constexpr services::Sql kPaid = "SELECT count(*) FROM payments WHERE ?1 != ''",
                        kPrizes = "SELECT count(*) FROM map_prizes WHERE player_id = ?1 AND is_claimed";
// Each query must change its value when the exchange happens. Bought energy lowers buys_left, so
// the sign is turned: 3 left reads as -3, and 2 left as -2. For the perks the comparison goes from
// 0 to 1 once the rows are gone, and for the profile once the new nick is stored.
const Exchange kExchanges[] = {
    {"crystals", "", kPaid, {}, nullptr, BuyInStore<11>},
    {"royal castle", "", kPaid, {}, nullptr, BuyInStore<51>},
    {"pass", "", kPaid, {}, nullptr, BuyPass},
    {"offer", "", kPaid, {}, GetOffer, BuyOffer},
    {"gold", "", "", {}, nullptr, [](Trader& trader) { TapInShop(trader, "Gold/Items/Card1/Price"); }},
    {"keys", "", "", {}, nullptr, [](Trader& trader) { TapInShop(trader, "Keys/Items/Card1/Price"); }},
    {"chest", "", "", {}, nullptr, [](Trader& trader) { TapInShop(trader, "Chests/Items/Card2/Price"); }},
    {"roulette", "", "", {}, SpinForFree, Spin},
    {"research", "", "", {}, ReachLastResearch, Research},
    {"pay of a battle", "", "", {}, nullptr, FightInStory},
    {"code", "/backend/code/use", "SELECT count(*) FROM used_codes WHERE ?1 != ''", {}, nullptr, EnterCode},
    {"profile", "/players/player/update", "SELECT nick = 'Sir Swap' FROM players WHERE id = ?1", Hard,
     JoinClan, ChangeProfile},
    {"friend",
     "/referrals/player/take-reward-for-list",
     "SELECT count(*) FROM installs WHERE inviter = ?1 AND status",
     {},
     JoinClan,
     TakeFriendsReward},
    {"clan", "/clans/clan/create", "SELECT count(*) FROM clan_members WHERE player_id = ?1", Hard, nullptr,
     FoundAnother},
    {"clan's page", "/clans/clan/update",
     "SELECT count(*) FROM clans WHERE ?1 != '' AND description = 'We give and take'", Hard, FoundClan,
     ChangeClan},
    {"perks", "/clans/clan/reset-perks",
     "SELECT count(*) = 0 FROM clan_perks NATURAL JOIN clan_members WHERE player_id = ?1", Hard, GetPerks,
     ResetPerks},
    {"gift", "/clans/clan-user/give-resource", "SELECT count(*) FROM clan_gifts WHERE giver_id = ?1", Keys,
     AskForKeys, GiveKeys},
    {"request for gold",
     "/clans/clan-user/request-resource",
     "SELECT count(*) FROM clan_requests WHERE requester_id = ?1",
     {},
     JoinClan,
     Ask,
     true},
    {"gifts to fetch",
     "/clans/clan-user/grab-resources",
     "SELECT count(*) FROM clan_gifts WHERE receiver_id = ?1 AND is_grabbed",
     {},
     AskForGold,
     FetchGifts},
    {"energy", "/clans/battle/buy-energy", "SELECT -buys_left FROM map_energy WHERE player_id = ?1", Hard,
     LoseEnergy, RefillEnergy},
    {"battle",
     "/clans/battle/finish",
     "SELECT total(stars) FROM map_stars WHERE player_id = ?1",
     {},
     StartBattle,
     EndBattle},
    {"prize", "/clans/battle/grab-reward", kPrizes, {}, WinWar, TakePrize},
    {"prize in the calendar", "/clans/events/event-reward", kPrizes, {}, WinWar, TakePrizeFromCalendar}};

}  // namespace

// The span points into a constant table that lives as long as the program, so callers may keep it.
std::span<const Exchange> AllExchanges() { return kExchanges; }

}  // namespace app
