/*
 * Checks what a player meets who can't afford something. One test walks through a table of wares:
 * it prepares each, empties the wallet, taps its way to the price and expects an offer of the
 * missing currency, with nothing charged. The other watches a button change its look at the very
 * crystal that makes the price affordable. Both set the wallet directly through
 * MetaCurrencyManager and act on the screens through the driver.
 */
#include <gtest/gtest.h>

#include "app/testing/played_game.h"
#include "clans/widgets/clan_screens.h"
#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "framework/router/router.h"
#include "game/api/hero_stat_alert_data.h"
#include "game/api/routes.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/meta/cards/cards_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/ui/kit/purchases/buying.h"

namespace Tovaru::Game {
namespace {

using enum CurrencyType;
using namespace Managers::Router;

// The currencies that are filled and emptied around each ware. One that a ware is sold in must be
// listed here, or the player might be able to pay for it.
constexpr CurrencyType kWallet[] = {Soft, Hard, Soft2, Keys};

// Somewhere in the game something is sold, and these taps lead there. The last one is the one on the price.
struct Ware {
  // The currency that the offer must name; a ware that asks for another one fails the test.
  CurrencyType currency;
  std::vector<std::string> taps;
  // Runs while the wallet is full. Wares that need nothing keep the empty default, so the loop can
  // call it without asking.
  std::function<void()> prepare = [] {};
};

void OfferDamageForCrystals() {
  // Puts the offer in place by loading it as a save, on a chosen property, so that the first row
  // of the castle has a BuyOffer button to tap.
  The<MetaState>().RandomHardUpgradeInfo().ReadSave(
      engine::Json::Parse(R"({"lvls_t_upgrd": 4, "upgrd_b_crystls": "damage"})"));
}
void BeginResearch() {
  auto& labs = The<LabsUpgradeManager>();
  // The research has to be running, or the list would have no Finish button to sell.
  ASSERT_TRUE(labs.BeginResearch(labs.Labs().Find("masonry")->entity));
}
void ShowTheArcher() {
  The<IRouter>().GoTo(RoutKeys::Alerts::heroStatAlert, {}, false,
                      {RoutArgKeys::Alerts::HeroStatAlert::heroStatData({"archer"})});
}

const Ware kWares[] = {
    {Soft, {"CastleTab", "Rows/Row[0]/Line/Buy"}},
    {Hard, {"CastleTab", "Rows/Row[0]/Line/BuyOffer"}, OfferDamageForCrystals},
    {Soft, {"CastleTab", "NextGroup/Open"}},
    {Soft, {"CastleTab", "LabTab/Button", "Row[1]/Idle/Research"}},
    {Hard, {"CastleTab", "LabTab/Button", "Running/Finish"}, BeginResearch},
    {Hard, {"CastleTab", "CardsButton", "BuyCard"}},
    {Soft, {"CastleTab", "CardsButton", "Tiles/Tile[1]/LevelUp"}},
    {Hard, {"CastleTab", "CardsButton", "Slots/Tile[2]/Face"}},
    {Soft, {"HeroesTab", "Slot[0]/Upgrade"}},
    {Hard, {"HeroesTab", "Slot[2]/Buy"}},
    {Soft, {"Answers/Upgrade"}, ShowTheArcher},
    {Hard, {"Home/Page/Mine", "crystal/Frame", "Answers/Price"}},
    {Keys, {"ShopTab", "Chests/Items/Card1/Price"}},
    {Hard, {"ShopTab", "Gold/Items/Card1/Price"}},
    {Hard, {"ShopTab", "Keys/Items/Card1/Price"}},
};

TEST(PurchasesTest, WhoeverTapsAPriceThatHeCannotPayIsOfferedTheMissingMoney) {
  app::PlayedGame game({.player = TestPlayer::Late});
  game.WaitForHome();
  engine::Driver& player = *game.driver;
  auto& wallet = The<MetaCurrencyManager>();
  The<ShopState>().Status().OverrideStatus(StatusType::Diamond);  // or spending would lead to his promotion
  The<ShopState>().Status().OnShowAlert();
  // Every ware starts from the battle page, so a screen left open by the one before can't stand in
  // the way of its taps.
  for (const Ware& ware : kWares) {
    SCOPED_TRACE(engine::Join(ware.taps, ", "));
    The<IRouter>().GoTo(RoutKeys::Hub::hubBattlePage, {}, true);
    game.WaitForHome();
    // Full first, because preparing may itself cost something, then empty, so that the price at
    // the end of the taps can't be paid in any of these currencies.
    for (const CurrencyType each : kWallet) wallet.ReplaceCurrency(each, 1e6);
    ware.prepare();
    for (const CurrencyType each : kWallet) wallet.ReplaceCurrency(each, 0);
    for (const std::string& name : ware.taps) {
      player.Wait(1);
      player.ScrollTo(name);
      player.Tap(name);
    }
    player.WaitFor("ExtraMoney/Panel");
    const ExtraMoneyAlertData offer =
        The<IRouter>().GetRoutArgData(RoutArgKeys::Alerts::ExtraMoneyAlert::currencyData);
    EXPECT_EQ(offer.dataEnough.at(0).currency, ware.currency);
    // The failed purchase must not have touched any balance, neither below zero nor above it.
    for (const CurrencyType each : kWallet) EXPECT_EQ(wallet.GetCurrency(each), 0);
    player.Tap("ExtraMoney/Panel/Close");
    player.WaitForNo("ExtraMoney");
  }
}

TEST(PurchasesTest, APriceInCrystalsLooksTooDearUntilHeHasThem) {
  app::PlayedGame game({.player = TestPlayer::Late});
  game.WaitForHome();
  engine::Driver& player = *game.driver;
  auto& wallet = The<MetaCurrencyManager>();
  // Waits half a second for the button to follow the wallet, then compares the name of the sprite
  // on it.
  const auto expectLook = [&](const std::string& button, const char* face) {
    player.Wait(0.5f);
    EXPECT_EQ(player.Get(button).Get<engine::ui::Image>().GetSprite()->name, face);
  };
  // One crystal below the price of 150: grey at 149, and orange as soon as he has exactly 150.
  wallet.ReplaceCurrency(Hard, 149);
  GameCore::Features::Screens::CoreScreens()->OpenFragment(Clans::ClanFragmentKind::PlayerBadges);
  player.Tap("BuyTab");
  expectLook("BadgeElement[0]/BuyButton", "button_grey");
  wallet.AddCurrency(Hard, 1);
  expectLook("BadgeElement[0]/BuyButton", "button_orange");
  player.Key("Escape");

  // The same edge for a price of 500, on a button whose affordable look is green.
  wallet.ReplaceCurrency(Hard, 499);
  GameCore::Features::Screens::CoreScreens()->OpenFragment(Clans::ClanFragmentKind::ClanEdit);
  expectLook("SubmitButton", "button_grey");
  wallet.AddCurrency(Hard, 1);
  expectLook("SubmitButton", "button_green");
}

}  // namespace
}  // namespace Tovaru::Game
