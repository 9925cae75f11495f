/*
 * Registers samples of the shop, the alert for missing money, the roulette and the lucky wheel's
 * reward. EnterShop goes through the tab and scrolls to a block, and EnterRoulette builds on it.
 * Where a state is hard to reach by playing, the body changes the game's state or shows the panel
 * directly. WaitFor stands wherever something appears only after a while.
 */
#include "engine/ui/scroll_view.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/tqgc.h"
#include "framework/meta_ui/lucky_wheel/lucky_wheel.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/ui/kit/purchases/buying.h"
#include "game/ui/shop/roulette/roulette_canvas.h"
#include "tests/screens/sample.h"

namespace {

using namespace Tovaru;
using namespace Tovaru::Game;
using namespace Tovaru::Managers::Router;

void EnterShop(app::PlayedGame& game, const std::string& block) {
  game.WaitForHome();
  game.driver->Tap("ShopTab");
  game.driver->WaitFor("Shop/Page/Scroll");
  // The page gets half a second after it appears, before its blocks are scrolled to.
  game.driver->Wait(0.5f);
  game.driver->Get("Shop/Page/Scroll")
      .Get<engine::ui::ScrollView>()
      .ScrollTo(game.driver->Get("Content/" + block));
}

void AskForMore(app::PlayedGame& game, CurrencyType currency) {
  game.WaitForHome();
  // The price is always 380 above what the player has, so the money is short whatever the balance:
  // with 120 the price is 500. Forget leaves the alert open instead of waiting for its answer.
  ShowExtraMoneyAlert({currency, The<MetaCurrencyManager>().GetCurrency(currency) + 380}).Forget();
  game.driver->WaitFor("ExtraMoney/Panel");
  game.driver->Wait(0.5f);
}

void EnterRoulette(app::PlayedGame& game) {
  EnterShop(game, "RouletteCard");
  game.driver->Tap("RouletteCard/Open");
  game.driver->WaitFor("Roulette/Page/Board");
  game.driver->Wait(0.5f);
}

}  // namespace

SCREEN(ShopGifts, "shop/page") {
  EnterShop(game, "Gifts");
  game.driver->Tap("FreeGift/Take");
  // Scrolls on after the gift is taken, and the three seconds let what the taking set off run out.
  game.driver->Wheel("Shop/Page/Scroll", 20);
  game.driver->Wait(3);
}
SCREEN(ShopMoney, "shop/page") { EnterShop(game, "Crystals"); }
SCREEN(ShopGoldMadness, "shop/page", .players = {app::TestPlayer::Late}) {
  EnterShop(game, "Gold");
  // Set while the shop is already open, so the gold block has to pick up the change by itself; the
  // wait below fails if it does not.
  The<ActivitiesState>().Storyline().GetLocation(2)->SetBattleCount(5);
  game.driver->WaitFor("Gold/Madness");
}
SCREEN(ShopChests, "shop/page") { EnterShop(game, "Scrolls"); }
SCREEN(ShopEnd, "shop/page") { EnterShop(game, "Referrals"); }
SCREEN(ShopWaiting, "loading/shop", .players = {app::TestPlayer::Late}) {
  EnterShop(game, "Crystals");
  // Shown over a shop that is already open, and left there, since nothing in the body ends it.
  The<IRouter>().ShowLoadingScreen(LoadingScreenKeys::shop, false).Forget();
  game.driver->WaitFor("ShopLoading");
}

SCREEN(MissingCrystals, "shop/extra_money") { AskForMore(game, CurrencyType::Hard); }
SCREEN(MissingGold, "shop/extra_money") { AskForMore(game, CurrencyType::Soft); }
SCREEN(MissingKeys, "shop/extra_money", .players = {app::TestPlayer::Late}) {
  AskForMore(game, CurrencyType::Keys);
}

SCREEN(Roulette, "shop/roulette/screen", .players = {app::TestPlayer::Late}) {
  EnterRoulette(game);
  game.driver->Tap("Buttons/Free");
  game.driver->Wait(0.5f);
  game.driver->Tap("Buttons/Stop");
  // The close button is missing during the spin, so finding it again marks the end.
  game.driver->WaitUntil([&] { return game.driver->Find("Roulette/Page/Close"); }, "the end of the spin");
  game.driver->Wait(0.5f);
  // The prize differs from spin to spin. Chest rewards are left through the router and a reward
  // panel by its button, so that the roulette is on top again in either case.
  if (game.driver->Find("ChestRewards")) The<IRouter>().GoBack();
  if (game.driver->Find("RewardPanel")) game.driver->Tap("RewardPanel/Button");
  game.driver->Wait(3);
}
SCREEN(RouletteHero, "shop/roulette/screen", .players = {app::TestPlayer::Late}) {
  EnterRoulette(game);
  // Shows a hero as the prize without a spin, because a real one could not be counted on to give
  // it.
  game.driver->Get("Roulette")
      .FindBelow<RouletteRewardPanel>(true)
      ->ShowAsync(HeroTakeResult{3, 200, "archer"}, std::make_shared<HeroReward>("archer", 10))
      .Forget();
  game.driver->Wait(2);
}
SCREEN(RouletteConfirm, "shop/roulette/screen", .players = {app::TestPlayer::Late}) {
  EnterRoulette(game);
  game.driver->Get("Roulette").FindBelow<SpendHardConfirmPanel>(true)->Show({});
}

SCREEN(LuckyWheelReward, "lucky_wheel/reward_alert", .players = {app::TestPlayer::Late}) {
  The<GameCore::Features::Alerts::AlertsFeature>().AddAlert<GameCore::Features::LuckyWheel::RewardAlert>();
  // The alert is handed to the feature rather than opened here, so its appearance has to be
  // awaited.
  game.driver->WaitFor("LuckyWheelReward");
}
