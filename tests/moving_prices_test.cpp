/*
 * Checks that a tap buys nothing when its target has only just moved under the finger, and that
 * the same place listens again soon after. Most tests go through Surprise, which compares the
 * player's possessions around two taps; the others ask the pointers directly whether a tap would
 * be ignored. Places are measured before the change, because the tap has to go where the player
 * was aiming. The last checks cover the opposite case: what he brought about himself must hear him
 * at once.
 */
#include <gmock/gmock.h>

#include "app/testing/other_passes.h"
#include "app/testing/possessions.h"
#include "app/testing/running_offers.h"
#include "engine/testing/sight.h"
#include "engine/ui/pointer.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/story/storyline_state.h"

namespace app {
namespace {

using namespace Tovaru::Game;
using namespace Tovaru::Managers::Router;
using engine::The;
using engine::Vec2;

// Something comes, goes or ends by itself, and another price lies where the player is about to tap.
class MovingPrices : public testing::Test {
 protected:
  MovingPrices() {
    game.WaitForHome();
    // Surprise ends on a tap that has to buy something, so he needs enough to pay with.
    for (const CurrencyType type : {CurrencyType::Hard, CurrencyType::Keys})
      The<MetaCurrencyManager>().ReplaceCurrency(type, 5000);
    The<ShopState>().Status().OverrideStatus(StatusType::Diamond);  // or spending would lead to his promotion
    The<ShopState>().Status().OnShowAlert();
  }
  engine::Driver& Player() { return *game.driver; }
  // Only asks: no tap is sent, so nothing can be bought by it.
  bool IsHeardAt(Vec2 place) { return !The<engine::ui::Pointers>().WouldIgnoreTap(place); }

  // Callers read places on the screen right after this, so the page has to come to rest first.
  void EnterShop(const std::string& block) {
    Player().Tap("ShopTab");
    Player().WaitFor("Shop/Page");
    Player().ScrollTo("Content/" + block);
    Player().Wait(0.5f);
  }

  // His finger rests at one place as it happens, and a moment later he taps at another one. Both have a price
  // then, and he hears of that before he buys.
  void Surprise(Vec2 resting, Vec2 next, const std::function<void()>& happening,
                const std::function<bool()>& hasHappened) {
    Player().PressAt(resting);
    happening();
    Player().WaitUntil(hasHappened, "the surprise");
    Player().Step();
    // Taken before the finger lifts, so a purchase made by the release itself would show up in the
    // comparison as well.
    const engine::Json held = Possessions();
    Player().Release();
    Player().Wait(0.2f);
    Player().TapAt(next);
    EXPECT_EQ(Possessions().Write(), held.Write());
    // The same place is tapped twice. Shortly after the release it must buy nothing; a second
    // later it must buy, which also proves that a price lay there and the first tap did not merely
    // hit empty ground.
    Player().Wait(1);
    Player().TapAt(next);
    EXPECT_NE(Possessions().Write(), held.Write()) << "it is deaf";
  }

  PlayedGame game{{.player = TestPlayer::Late}};
};

TEST_F(MovingPrices, TheKeyBoxThatOpensAfterABattle) {
  The<ShopState>().KeysBox().Add(1000);
  The<IRouter>().GoTo(RoutKeys::Hub::keysBoxAlert);
  Player().WaitFor("KeysBoxAlert");
  // The alert is opened once in advance only to learn where its price will lie.
  const Vec2 price = Player().Center("KeysBoxAlert/Panel/Offer/Answers/Price");
  Player().Tap("KeysBoxAlert/Panel/Close");
  game.StartBattle(0);
  The<ShopState>().KeysBox().SetFullAlertState(false);
  game.CloseBattle();
  // Coming back from the battle brings the alert by itself, so there is nothing to set off here
  // and Surprise merely waits for it. The finger rests 60 to the right of the price.
  Surprise(
      price + Vec2{60, 0}, price, [] {}, [this] { return Player().Find("KeysBoxAlert"); });
}

TEST_F(MovingPrices, TheLastOfferThatEndsAboveTheChests) {
  RunOffers({"starter"});
  EnterShop("Chests");
  const auto hasOffer = [this] { return Player().Find("Content/Offers") != nullptr; };
  // If no offer stood there, its end would count as having happened at once and nothing would
  // move.
  ASSERT_TRUE(hasOffer());
  const std::string card = "Chests/Items/Card2";
  Surprise(
      Player().Center(card + "/Pack/PackPrice"), Player().Center(card + "/Price"), [] { RunOffers({}); },
      [&] { return !hasOffer(); });
}

TEST_F(MovingPrices, AnOfferThatEndsWhileHeLooksAtAnotherOne) {
  RunOffers({"starter", "wizard", "treasure"});
  EnterShop("Chests");
  Player().ScrollTo("Content/Offers");
  Player().Drag("Content/Offers", {-500, 0});
  Player().Wait(1);
  const Vec2 price = Player().Center("Content/Offers");
  ASSERT_TRUE(IsHeardAt(price));
  // No finger is down this time: the change of layout alone must make the place deaf, and it is
  // asked two steps later.
  RunOffers({"starter", "wizard"});
  Player().Step(2);
  EXPECT_FALSE(IsHeardAt(price)) << "the first one lies there now";
}

TEST_F(MovingPrices, GoldMadnessThatBeginsAndEndsAboveTheChests) {
  EnterShop("Chests");
  const auto isMadness = [this] { return Player().Find("Content/Gold/Madness") != nullptr; };
  // The block above is a little higher meanwhile: a finger at a button's edge then lies on the next one.
  const auto edge = [this](const char* price, float share) {
    // Half the width and the given share of the height. An area from (100, 200) with size (80, 40)
    // and a share of 0.9 gives (140, 236).
    const engine::Rect area = engine::sight::AreaOf(Player().Get(std::string("Chests/Items/") + price));
    return area.Low() + area.Size() * Vec2{0.5f, share};
  };
  // A battle count of 5 at location 2 is what brings the block up.
  Surprise(
      edge("Card1/Pack/PackPrice", 0.9f), edge("Card2/Pack/PackPrice", 0.9f),
      [] { The<ActivitiesState>().Storyline().GetLocation(2)->SetBattleCount(5); }, isMadness);
  // The last tap of Surprise has bought a chest, so its rewards lie over the shop and must be left
  // first.
  Player().WaitFor("ChestRewards");
  The<IRouter>().GoBack();
  Player().WaitForNo("ChestRewards");
  EnterShop("Chests");
  // The pass is ended by taking away all it has left: with 3600 seconds to go it is given -3600.
  Surprise(
      edge("Card1/Price", 0.1f), edge("Card2/Price", 0.1f),
      [] { PassWithId(2).DebugAddTime(-PassWithId(2).GetSecondsToEnd()); }, [&] { return !isMadness(); });
}

TEST_F(MovingPrices, GoldThatArrivesBelowTheAlertForIt) {
  auto& money = The<MetaCurrencyManager>();
  Player().Tap("CastleTab");
  Player().WaitFor("Castle/Page");
  Player().Wait(1);
  // Both places are read before an alert covers the page, and serve both halves of the test.
  const Vec2 damage = Player().Center("Rows/Row[0]/Line/Buy"),
             health = Player().Center("Rows/Row[1]/Line/Buy");
  const auto lackGold = [&] {
    // Without gold the tap on a price opens the alert instead of buying.
    money.ReplaceCurrency(CurrencyType::Soft, 0);
    Player().Tap("Rows/Row[0]/Line/Buy");
    Player().WaitFor("ExtraMoney/Panel");
    Player().Wait(1);
  };
  lackGold();
  Surprise(
      damage, health, [&] { money.AddCurrency(CurrencyType::Soft, 1e5); },
      [this] { return !Player().Find("ExtraMoney/Panel"); });

  lackGold();
  // This time the alert closes through his own purchase, so the button below it must hear him
  // without delay.
  Player().Tap("Packs/Row[0]/Card[2]/Price");
  ASSERT_FALSE(Player().Find("ExtraMoney/Panel"));
  EXPECT_TRUE(IsHeardAt(health)) << "he has bought it himself, and goes on";
}

TEST_F(MovingPrices, WhatHeHasOpenedHimselfHearsHimAtOnce) {
  RunOffers({"starter"});
  EnterShop("Chests");
  const Vec2 chest = Player().Center("Chests/Items/Card2/Price");
  // The block of offers is there already, so a second offer in it does not push the chests away.
  RunOffers({"starter", "wizard"});
  Player().Step(2);
  EXPECT_TRUE(IsHeardAt(chest)) << "nothing has moved";
  Player().Tap("Chests/Items/Card1/Info");
  Player().WaitFor("ChestInfo");
  // The chests move now, but beneath the open alert, whose own button stays where it is.
  RunOffers({});
  Player().Step(2);
  EXPECT_TRUE(IsHeardAt(Player().Center("ChestInfo/Panel/Close"))) << "it has moved below that";
}

}  // namespace
}  // namespace app
