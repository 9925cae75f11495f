/*
 * Tries the age limit of a profile on both sides: 1600 is 600 seconds after the answer, 1601 one
 * too many.
 */
#include "framework/backend/game_server/player_profile.h"

#include <gtest/gtest.h>

namespace Tovaru::GameServer {
namespace {

TEST(PlayerProfileTest, IsFreshForTenMinutes) {
  const auto answered = std::make_shared<ServerPlayer>();
  answered->Id = "7";
  const std::pair<int64_t, bool> times[] = {{1000, true}, {1600, true}, {1601, false}};
  for (const auto& [now, isFresh] : times) {
    PlayerProfile profile("7");
    // Before its first answer a profile is stale, whatever the time.
    EXPECT_FALSE(profile.IsValid(now));
    profile.Apply(answered, 1000);
    EXPECT_EQ(profile.IsValid(now), isFresh) << now;
  }
}

}  // namespace
}  // namespace Tovaru::GameServer
