/*
 * Notes who has installed the game on whose invitation and lets the inviter take a reward for each
 * installation. Opening his link notes a click; asking for his list shows clicks and
 * installations, after WelcomeInviter has provided the first ones. Taking a reward marks one
 * installation and notes the deal, so that the same deal asked again gets its answer again while
 * another is refused.
 */
#include "engine/core/text.h"
#include "engine/core/url.h"
#include "engine/data/digest.h"
#include "engine/data/settings.h"
#include "services/core/area.h"
#include "services/players/commands.h"

namespace services {

namespace {

// The status of an installation turns to 1 once its reward is taken. Its id need only be unique
// for one inviter. Clicks have no key, so several may fall into one second.
constexpr Sql kReferralTables = R"(
  CREATE TABLE installs (
    inviter TEXT NOT NULL REFERENCES players,
    installation_id TEXT NOT NULL,
    installer_id TEXT NOT NULL REFERENCES players,
    install_timestamp INTEGER NOT NULL,
    status BOOLEAN NOT NULL DEFAULT 0,
    PRIMARY KEY (inviter, installation_id));
  CREATE TABLE link_clicks (inviter TEXT NOT NULL REFERENCES players, click_timestamp INTEGER NOT NULL);
  CREATE INDEX link_clicks_by_inviter ON link_clicks (inviter, click_timestamp))";

// What took the reward. Nobody proves here who he is, so the server does not know a repeated request by
// itself.
constexpr Sql kRewardDeals = "ALTER TABLE installs ADD COLUMN deal TEXT";
// An earlier version noted such deals as nobody's, with its answers.
constexpr Sql kNobodysRewardDeals = R"(
  UPDATE installs SET deal = (
    SELECT id FROM deals WHERE sender = '' AND answer ->> '$.response.rewards[0].installation_id' = installation_id)
  WHERE status AND deal IS NULL)";

constexpr const char* kInstallation = "ids[0]";

// Nobody can install the game from a local link, so two rivals did when the player began.
void WelcomeInviter(Database& db, const std::string& playerId) {
  // Does nothing once the inviter has any installation, so it may be called before every list. The
  // order looks random but is fixed for each player: for id 5, the rivals in rows 2 and 3 get (155
  // + 34) % 101 = 88 and (155 + 51) % 101 = 4, so the one in row 3 comes first.
  db.Run(R"(
    INSERT INTO installs (inviter, installation_id, installer_id, install_timestamp)
    SELECT id, id || '-' || player_id, player_id, created_at FROM players, rivals
    WHERE id = ?1 AND player_id != id AND NOT EXISTS (SELECT 1 FROM installs WHERE inviter = ?1)
    ORDER BY (CAST(id AS INTEGER) * 31 + rivals.rowid * 17) % 101 LIMIT 2)",
         playerId);
}

// Without an installation, all of them.
Json Installs(Database& db, const std::string& playerId, const Json& installation = {}) {
  // With null the column is compared with itself, which lets every row through.
  return db.Rows(R"(SELECT installer_id, install_timestamp, installation_id, status FROM installs
                    WHERE inviter = ? AND installation_id = coalesce(?, installation_id))",
                 playerId, installation);
}

}  // namespace

void AddReferralCommands(Server& server) {
  // The steps run in this order: the last one fills the column that the second adds.
  Database& db = server.Keep({"referrals",
                              {kReferralTables, kRewardDeals, kNobodysRewardDeals},
                              {{"installs", "install_timestamp"}, {"link_clicks", "click_timestamp"}}});
  const auto& settings = engine::The<engine::Settings>();
  const std::string secret = settings.Text("referrals_secret"), marker = settings.Text("referrals_marker");
  Area area(server,
            {"/referrals", [secret](const Signature& of) { return of.randKey + of.fields + secret; }});
  const auto inviter = [&server](const Request& request) {
    return server.GetPlayers().Need(request.Need("player_id")).id;
  };

  area.Open("/player/get-link", [&server, inviter](const Request& request) {
    return Json::Object({{"link", server.Address() + "/referrals/invite?player_id=" +
                                      engine::PercentEncode(inviter(request))}});
  });

  area.Open("/invite", [&db, &server, inviter](const Request& request) {
    db.Run("INSERT INTO link_clicks VALUES (?, ?)", inviter(request), server.UnixSeconds());
    return Answer::Bytes("A friend invites you to defend a castle.", "text/plain");
  });

  area.Signed("/player/get-reward-list", {"player_id"}, [&db, inviter](const Request& request) {
    const std::string id = inviter(request);
    // Before the reading below, so that the very first list already shows his installations.
    WelcomeInviter(db, id);
    return Json::Object(
        {{"rewarded_list", Installs(db, id)},
         {"clicked_list", db.Rows("SELECT click_timestamp FROM link_clicks WHERE inviter = ?", id)}});
  });

  // Only the first of the list is signed, so only that one is taken.
  area.Signed("/player/take-reward-for-list", {kInstallation, "player_id"},
              [&db, inviter, secret, marker](const Request& request) {
                const std::string id = inviter(request), installation = request.Need(kInstallation);
                // Asked first, so that a count of 0 below can only mean that the reward is gone.
                if (Installs(db, id, installation).Size() == 0)
                  throw Refusal(kUnknown, "There is no such installation");
                // A free reward is taken, and one taken by the same deal counts again: "a" gets 1,
                // "a" once more gets 1, "b" gets 0. Without a deal_id null is stored, which equals
                // nothing, so such a request cannot be repeated.
                const int64_t count = db.Run(R"(UPDATE installs SET status = 1, deal = nullif(?1, '')
                                        WHERE inviter = ?2 AND installation_id = ?3 AND (NOT status OR deal = ?1))",
                                             request.Text("deal_id", 0, 64), id, installation);
                if (count == 0) throw Refusal(kConflict, "This reward has been taken");
                // The count is 1 here, as the key of the table allows one row. The rand_key of the
                // request ties the proof to this answer.
                const std::string proof =
                    request.Need("rand_key") + marker + id + std::to_string(count) + secret;
                // The installation is read again after the update, so it is shown with its new
                // status.
                return Json::Object({{"reward_count", count},
                                     {"rewards", Installs(db, id, installation)},
                                     {"out_key", engine::ToUpper(engine::Md5Hex(proof))}});
              });
}

}  // namespace services
