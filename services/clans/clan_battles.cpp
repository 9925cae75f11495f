// A clan battle is a period that the seed names. What members add to their scores in it counts for them and
// for their clans.
#include "services/clans/world.h"

namespace services::clans {

namespace {

constexpr int64_t kListedClans = 100;

Json RunningBattle(const World& world) {
  return world.db.Value("SELECT id FROM clan_battles WHERE start_date <= ?1 AND end_date > ?1", world.now);
}

Json NeedBattle(const World& world, const Request& request) {
  const Json battle = world.db.Row("SELECT * FROM clan_battles WHERE id = ?", request.NeedLong("battle_id"));
  if (battle.IsNull()) throw Refusal(kUnknown, "There is no such battle");
  return battle;
}

Json LeadersOf(const World& world, const Json& battle, int64_t most) {
  return world.db.Rows(R"(
      SELECT player_id, CAST(clan_id AS TEXT) AS clan_id, battle_id, start_score AS battle_start_score,
        score AS battle_score
      FROM clan_battle_players WHERE battle_id = ? AND score > 0 ORDER BY score DESC, time_upd LIMIT ?)",
                       battle["id"], most);
}

Json BattleInfo(const World& world, const Request& request) {
  Json battle = NeedBattle(world, request);
  battle.Remove("personal_prizes");
  battle.Set("clans",
             world.db.Rows(R"(SELECT CAST(clan_id AS TEXT) AS id, score, time_upd FROM clan_battle_clans
                                       WHERE battle_id = ? ORDER BY score DESC, time_upd LIMIT ?)",
                           battle["id"], kListedClans));
  return Json::Object({{"battle", battle}});
}

Json BattleTopUsers(const World& world, const Request& request) {
  const Json leaders = LeadersOf(world, NeedBattle(world, request), kPageSize);
  Json users = Json::List();
  for (const Json& leader : leaders.AsList()) {
    Json user = MemberAnswer(world, leader["player_id"].Text());  // null when he has left since
    for (const auto& [name, value] : leader.AsObject()) user.Set(name, value);
    users.Add(std::move(user));
  }
  return Json::Object({{"users", users}});
}

Json GrabBattleReward(const World& world, const Request& request, const Member& member) {
  const Json battle = NeedBattle(world, request);
  const Json leaders = LeadersOf(world, battle, battle["personal_prizes"].AsLong());
  const bool hasWon = world.now >= battle["end_date"].AsLong() &&
                      std::ranges::any_of(leaders.AsList(), [&](const Json& leader) {
                        return leader["player_id"].Text() == member.id;
                      });
  return Outcome(hasWon && world.db.Run(R"(UPDATE clan_battle_players SET is_rewarded = 1
                                           WHERE battle_id = ? AND player_id = ? AND NOT is_rewarded)",
                                        battle["id"], member.id),
                 "success");
}

}  // namespace

void ScoreInClanBattle(const World& world, const Member& member, double before, double after) {
  const Json battle = RunningBattle(world);
  if (battle.IsNull()) return;
  world.db.Run(
      R"(INSERT INTO clan_battle_players (battle_id, player_id, clan_id, start_score, score, time_upd)
                  VALUES (?1, ?2, ?3, ?4, ?5, ?6)
                  ON CONFLICT DO UPDATE SET score = score + ?5, clan_id = ?3, time_upd = ?6)",
      battle, member.id, member.clan, before, after - before, world.now);
  world.db.Run(R"(INSERT INTO clan_battle_clans VALUES (?1, ?2, ?3, ?4)
                  ON CONFLICT DO UPDATE SET score = score + ?3, time_upd = ?4)",
               battle, member.clan, after - before, world.now);
}

// Of the battle that began last; before the first one, of that.
void AddBattleScores(const World& world, Json& member) {
  const Json scores = world.db.Row(R"(
      SELECT id AS battle_id, coalesce(start_score, ?3) AS battle_start_score, coalesce(score, 0) AS battle_score
      FROM clan_battles LEFT JOIN clan_battle_players ON clan_battle_players.battle_id = id AND player_id = ?2
      WHERE start_date = coalesce((SELECT max(start_date) FROM clan_battles WHERE start_date <= ?1),
                                  (SELECT min(start_date) FROM clan_battles)))",
                                   world.now, member["player_id"], member["score"]);
  for (const auto& [name, value] : scores.AsObject()) member.Set(name, value);
}

void AddBattleTimes(const World& world, Json& mainInfo) {
  const Json next =
      world.db.Value("SELECT min(start_date) FROM clan_battles WHERE start_date > ?", world.now);
  mainInfo.Set("next_battle_time", next.AsLong(-1)).Set("have_battle", !RunningBattle(world).IsNull());
}

void AddClanBattles(Commands& commands) {
  commands.Signed("/clan-user/battle-info", {"battle_id"}, BattleInfo);
  commands.Signed("/clan-user/battle-top-users", {"battle_id"}, BattleTopUsers);
  commands.FromPlayer("/clan-user/grab-battle-reward", "player_id", {"player_id", "battle_id"},
                      GrabBattleReward);
}

}  // namespace services::clans
