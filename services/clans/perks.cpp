/*
 * Turns the spheres of a clan's members into points and the points into levels of perks. The
 * points are not stored: they are worked out from the present spheres and the levels already
 * bought, so members coming, going or reporting new spheres change them at once. Spending and
 * resetting write clan_perks only, and PerksAnswer reads it for all answers. UpdateScore brings in
 * new spheres through SetSpheres, which tells the chat when the clan has more points than before.
 */
#include "services/clans/world.h"

namespace services::clans {

namespace {

// The spheres of an applicant count from his acceptance on.
int64_t SpheresOf(const World& world, int64_t clan) {
  return world.db.Value("SELECT sum(spheres) FROM clan_members WHERE clan_id = ? AND role > 0", clan)
      .AsLong();
}

// Who leaves takes his spheres along, but no level that they have paid for.
int64_t FreePoints(const World& world, int64_t clan) {
  // At 100 spheres a point, 250 spheres and one level bought leave one point. If departures bring
  // the sum down to 80, the result of -1 becomes 0, and the clan needs 200 spheres before it has a
  // point again.
  const int64_t spent = world.db.Value("SELECT sum(level) FROM clan_perks WHERE clan_id = ?", clan).AsLong();
  return std::clamp<int64_t>(SpheresOf(world, clan) / world.seed.perks.spheresPerPoint - spent, 0, INT32_MAX);
}

Json GetPerks(const World& world, const Request&, const Member& member) {
  member.Need(Role::Member);
  const ClanSeed::Perks& rules = world.seed.perks;
  // Spheres_count is the progress towards the next point: 50 for a sum of 250 at 100 a point.
  return Json::Object({{"available_perks", FreePoints(world, member.clan)},
                       {"spheres_count", SpheresOf(world, member.clan) % rules.spheresPerPoint},
                       {"spheres_for_perk", rules.spheresPerPoint},
                       {"max_level", rules.mostLevel}});
}

Json SpendPerk(const World& world, const Request& request, const Member& sender) {
  const int64_t perk = request.NeedLong("perk_id");
  sender.Need(Role::Moderator);
  // Checked before the insert, which would take any number as a new perk.
  if (std::ranges::count(world.seed.perks.ids, perk) == 0) throw Refusal(kUnknown, "There is no such perk");
  if (FreePoints(world, sender.clan) == 0) throw Refusal(kForbidden, "The clan has no point to spend");
  // Returns the level after the purchase: 1 for the first, otherwise one more than before.
  const Json level = world.db.Value(
      "INSERT INTO clan_perks VALUES (?, ?, 1) ON CONFLICT DO UPDATE SET level = level + 1 RETURNING level",
      sender.clan, perk);
  if (level.AsInt() > world.seed.perks.mostLevel) throw Refusal(kForbidden, "The perk is at its last level");
  Post(world, sender.clan, ChatType::PerkSpent, sender.id,
       Json::Object({{"perk_id", perk}, {"level", level}}), world.now);
  return Json::Object({{"perks", PerksAnswer(world, sender.clan)}});
}

// The game takes a price for a success, so there is none when nothing was spent.
Json ResetPerks(const World& world, const Request&, const Member& sender) {
  sender.Need(Role::Moderator);
  // With the levels gone nothing counts as spent, so all points are free again.
  return Outcome(world.db.Run("DELETE FROM clan_perks WHERE clan_id = ?", sender.clan) > 0);
}

Json PerkList(const World& world, const Request& request) {
  Json players = Json::List();
  for (const std::string& id : request.List("player_ids")) {
    const Member member = world.MemberOf(id);
    // Applicants and players without a clan get an empty list, but each id asked for has its
    // entry.
    const Json perks = PerksAnswer(world, member.Is(Role::Member) ? member.clan : 0);
    players.Add(Json::Object({{"player_id", id}, {"perks", perks}}));
  }
  return Json::Object({{"players", players}});
}

}  // namespace

Json PerksAnswer(const World& world, int64_t clan) {
  return world.db.Rows("SELECT perk_id, level FROM clan_perks WHERE clan_id = ? ORDER BY perk_id", clan);
}

void SetSpheres(const World& world, const Member& member, int64_t spheres) {
  // Taken before the update, to tell afterwards whether points were gained.
  const int64_t before = FreePoints(world, member.clan);
  // The comparison keeps an unchanged value from counting as a changed row, so a repeated report
  // ends here.
  if (!world.db.Run("UPDATE clan_members SET spheres = ?1 WHERE player_id = ?2 AND spheres != ?1", spheres,
                    member.id)) {
    return;
  }
  // Tells the points now free, not the gain: from 190 to 210 spheres at 100 a point, with none
  // spent, it says 2.
  if (const int64_t points = FreePoints(world, member.clan); points > before)
    Post(world, member.clan, ChatType::PerkPoints, "", Json::Object({{"points", points}}), world.now);
}

void AddPerks(Commands& commands) {
  commands.FromPlayer("/clan/get-perks", GetPerks);
  commands.FromPlayer("/clan/spend-perk", "player_id", {"player_id", "perk_id"}, SpendPerk);
  commands.FromPlayer("/clan/reset-perks", ResetPerks);
  commands.Open("/clan-user/perk-list", PerkList);
}

}  // namespace services::clans
