// A device whose clock runs a month ahead for a while.
#include <gmock/gmock.h>

#include "app/testing/versus_war.h"
#include "clans/core/modules/global_chat.h"
#include "clans/core/modules/warehouse.h"
#include "framework/time/time_module.h"

namespace Tovaru::Clans {
namespace {

using app::kDay;
using app::kHour;
using app::TheWar;
using engine::The;

// Thirty days are 2,592,000,000 milliseconds, too many for a signed 32-bit number, hence int64_t.
// The wait gives the game time to notice the change.
void MoveTheDevicesClock(app::PlayedGame& game, double seconds) {
  auto& device = The<engine::WallClock>();
  device.Set(device.UnixMilliseconds() + int64_t(seconds * 1000));
  game.driver->Wait(2);
}

TEST(PlayedClocks, TheClansGoOnWhenAClockThatRanAheadIsSetRight) {
  app::PlayedGame game({.player = app::TestPlayer::Late});
  game.WaitForHome();
  std::optional<ClanDriver> clans(*game.driver);
  clans->Join();
  // The first round keeps the game running through the correction, the second restarts it right
  // after. Both use one clan, so the first has to end with its waits over.
  for (const bool isOffMeanwhile : {false, true}) {
    SCOPED_TRACE(isOffMeanwhile);
    MoveTheDevicesClock(game, 30 * kDay);
    app::ReloadTheWar(game);
    for (int32_t i = 0; i < 3; ++i) app::FightOnTheServer(game, 1, 4);
    const IState& clan = Core()->State();
    const auto gold = clan.Warehouse()->GetResourceWithTypeById(0, 1).value();
    ASSERT_TRUE(clans->Await(clan.Warehouse()->RequestResource(gold, 100)).Success());
    ASSERT_TRUE(clans->Await(Core()->SendGlobalChatMessage("us", {"Happy new month!"})).Success());
    const int32_t energy = TheWar().Energy().CurrentEnergy;

    MoveTheDevicesClock(game, -30 * kDay);
    if (isOffMeanwhile) {
      clans.reset();
      game.Restart();
      game.WaitForHome();
      clans.emplace(*game.driver);
      app::ReloadTheWar(game);
    }
    // Fetched again, since the restart ends the game that the earlier reference came from.
    const IState& now = Core()->State();
    // The limits are the normal waits with some slack. A wait still measured from the clock that
    // ran ahead would show some thirty days instead.
    EXPECT_THAT(double(TheWar().TimeLeft()), testing::AllOf(testing::Gt(0), testing::Le(kDay + 20)));
    EXPECT_EQ(TheWar().Energy().CurrentEnergy, energy);
    EXPECT_LE(TheWar().RegenLeft(), 1820);
    EXPECT_LE(TheWar().Battles().LockLeft(1), 600);
    EXPECT_LE(now.GlobalChat()->TimeTillNextMessage(), 30);
    EXPECT_FALSE(now.Warehouse()->IsRequestAvailableByTime());

    game.BeAway(kHour);
    app::ReloadTheWar(game);
    // An hour gives two energy, one per 1800 seconds, which fits the 1820 allowed above.
    EXPECT_EQ(TheWar().Energy().CurrentEnergy, energy + 2);
    EXPECT_EQ(TheWar().Battles().LockLeft(1), 0);
    clans->Await(now.Warehouse()->ValidateWithServer());
    EXPECT_TRUE(now.Warehouse()->HasIncomingDonations());
    now.Warehouse()->SendAllIncomingDonationsToGame();
    // With the hour before, four hours are enough for the next request, which the second round
    // makes near its start.
    game.BeAway(3 * kHour);
    EXPECT_TRUE(now.Warehouse()->IsRequestAvailableByTime());
  }
}

}  // namespace
}  // namespace Tovaru::Clans
