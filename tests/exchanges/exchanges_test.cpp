// A cheap cut of what `./check exchanges` tries.
#include <gmock/gmock.h>

#include <sstream>

#include "engine/core/log.h"
#include "services/commands.h"
#include "tests/exchanges/trial.h"

namespace app {
namespace {

// Whoever adds a command that costs or pays adds an exchange; any other one goes here. The start of a battle
// is the exception: it costs an energy that only the server keeps, and its own test is in clans/events.
constexpr std::string_view kNeitherCostNorPay = R"(
  /api/gettime /country /games/ /bundles/ /texts/
  /backend/firstcheck /backend/appcheck /backend/version/check /backend/files.zip /backend/privacy/agreement
  /players/player/create /players/player/getByIds /players/player/getBySoc /players/player/get-league
  /players/player/activate-leagues /players/player/close-deal /players/top/get-timed-top
  /referrals/player/get-link /referrals/invite /referrals/player/get-reward-list
  /state/check /state/save /state/get-by-name
  /clans/clan/delete /clans/clan/view /clans/clan/get-clans /clans/clan/search /clans/clan/search-recommend
  /clans/clan/incoming-players /clans/clan/get-players-clans /clans/clan/get-perks /clans/clan/spend-perk
  /clans/clan/get-timeline /clans/clan/stick-timeline /clans/clan/unstick-timeline
  /clans/clan-user/view /clans/clan-user/main-info /clans/clan-user/update-score /clans/clan-user/join-clan
  /clans/clan-user/leave-clan /clans/clan-user/kick-user /clans/clan-user/promote-user /clans/clan-user/demote-user
  /clans/clan-user/accept-pushes /clans/clan-user/ping /clans/clan-user/close-deal /clans/clan-user/perk-list
  /clans/clan-user/send-message /clans/clan-user/send-sticker /clans/clan-user/send-badge
  /clans/clan-user/check-resource
  /clans/clan-user/battle-info /clans/clan-user/battle-top-users /clans/clan-user/grab-battle-reward
  /clans/chat/send /clans/chat/send-clan /clans/chat/read-all /clans/chat/read-region /clans/top/get-top
  /clans/battle/get-info /clans/battle/start
  /clans/events/get /clans/events/check-reward
)";

// A path is known when it is the command of an exchange, or when a word of the list above covers
// it. The stream splits that list at whitespace, so its line breaks and indents mean nothing.
bool IsKnown(const std::string& path) {
  if (std::ranges::count(AllExchanges(), path, &Exchange::command) > 0) return true;
  std::istringstream others{std::string(kNeitherCostNorPay)};
  return std::any_of(std::istream_iterator<std::string>(others), {}, [&](const std::string& other) {
    // A word that ends in a slash covers all paths below it, as /games/ does for /games/one.
    // Others have to match whole, so /country does not cover /country/list.
    return other.ends_with('/') ? path.starts_with(other) : path == other;
  });
}

// Fails with the path of each command that is registered but stands in neither place. EXPECT
// instead of ASSERT lets one run name all of them.
TEST(Exchanges, EveryCommandThatCostsOrPaysIsTried) {
  engine::Context context;
  engine::The<engine::Log>().SilenceConsole();
  auto& server = engine::The<services::Server>();
  services::AddAllCommands(server);
  for (const auto& [path, route] : server.Routes()) EXPECT_TRUE(IsKnown(path)) << path;
}

// More than one way in the plan means that a traveller is made as a second player. As isWhole
// stays false, players and ways take turns, which keeps the number of runs small.
TEST(Exchanges, AGiftIsPaidOnceWhateverHappens) {
  const engine::TemporaryFolder pictures;
  const auto gift = std::ranges::find(AllExchanges(), std::string_view("gift"), &Exchange::name);
  // The pointer has to lead to the element in AllExchanges and not to a copy: Trial takes its turn
  // from the distance to the start of that list.
  const Plan plan{.exchanges = {&*gift},
                  .troubles = {Trouble::SlowDisk, Trouble::Spending},
                  .ways = {Way::Straight, Way::Elsewhere, Way::Unheard},
                  .folder = pictures.Path()};
  EXPECT_EQ(TryAll(plan).failed, 0);
}

}  // namespace
}  // namespace app
