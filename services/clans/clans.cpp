#include "engine/core/text.h"
#include "services/clans/world.h"

namespace services::clans {

namespace {

// An odd factor gives every id a tag of its own, and neighbours unlike ones.
std::string TagOf(int64_t clan) {
  constexpr std::string_view kLetters = "23456789ABCDEFGHJKLMNPQRSTUVWXYZ";
  std::string tag;
  for (uint64_t bits = uint64_t(clan) * 0x2F0B'4C47; tag.size() < 6; bits >>= 5) tag += kLetters[bits % 32];
  return tag;
}

Json IconIn(const Request& request) {
  request.Need("clan[icon]");
  const Json icon = request.Parsed("clan[icon]");
  if (!icon["id"].IsNumber()) throw Refusal(kBadField, "The field clan[icon] is no icon");
  return Json::Object({{"t", icon["t"].AsInt()}, {"id", icon["id"].AsInt()}});
}

// What is left out of the request stays as it is in `clan`.
ClanForm FormIn(const Request& request, const Json& clan = {}) {
  request.Need("clan[title]");
  request.Need("clan[is_public]");
  return {
      .title = request.Name("clan[title]", 3, 25, clan["title"].Text()),
      .description = request.Has("clan[description]") ? request.Text("clan[description]", 0, 255)
                                                      : clan["description"].Text(),
      .country = request.Has("clan[country]") ? CountryIn(request, "clan[country]") : clan["country"].Text(),
      .icon = IconIn(request),
      .isPublic = request.Flag("clan[is_public]"),
      .requirement = NeedAmount(request, "clan[join_requirement]")};
}

Json WholeClanAnswer(const World& world, int64_t clan) {
  Json answer = ClanAnswer(world, clan);
  answer.Set("clan_members", MembersAnswer(world, clan));
  return answer;
}

Json ClansAnswer(const World& world, const Json& rows) {
  Json clans = Json::List();
  for (const Json& row : rows.AsList()) clans.Add(ClanAnswer(world, row["id"].AsLong()));
  return Json::Object({{"clans", clans}});
}

// Without the members: the game adds the founder to them itself.
Json Create(const World& world, const Request& request, const Member& founder) {
  const ClanForm form = FormIn(request);
  const double score = request.Has("player[score]") ? NeedAmount(request, "player[score]")
                                                    : world.players.Need(founder.id).score;
  if (founder.clan != 0) throw Refusal(kForbidden, "Leave your clan first");
  const int64_t clan = FoundClan(world, form, world.seed.limits.members, world.now);
  Enrol(world, {founder.id, clan, Role::Administrator}, score, world.now);
  Recount(world, clan);
  return ClanAnswer(world, clan);
}

Json Update(const World& world, const Request& request, const Member& editor) {
  editor.NeedIn(world.NeedClan(request, "clan[id]"), Role::Moderator);
  const Json old = ClanAnswer(world, editor.clan);
  const ClanForm form = FormIn(request, old);
  if (form.title != old["title"].Text() || form.description != old["description"].Text() ||
      form.country != old["country"].Text() || form.isPublic != old["is_public"].AsBool()) {
    editor.Need(Role::Administrator);
  }
  world.db.Run(R"(UPDATE clans SET title = ?, lower_title = ?, description = ?, country = ?, icon = ?,
                    is_public = ?, join_requirement = ? WHERE id = ?)",
               form.title, engine::ToLower(form.title), form.description, form.country, form.icon,
               form.isPublic, form.requirement, editor.clan);
  world.db.Run("UPDATE clan_tops SET country = ? WHERE clan_id = ?", form.country, editor.clan);
  return Outcome(true).Set("updated_clan", WholeClanAnswer(world, editor.clan));
}

Json Delete(const World& world, const Request& request, const Member& sender) {
  sender.NeedIn(world.NeedClan(request, "clan_id"), Role::Administrator);
  Disband(world, sender);
  return Outcome(true);
}

Json ViewClan(const World& world, const Request& request) {
  const int64_t clan = request.NeedLong("id");
  if (world.db.Row("SELECT 1 FROM clans WHERE id = ?", clan).IsNull())
    throw Refusal(kUnknown, "There is no such clan");
  CatchUp(world, clan);
  return Json::Object(
      {{"clan", WholeClanAnswer(world, clan)},
       {"badges", world.db.Rows("SELECT badge_id, level FROM clan_badges WHERE clan_id = ?", clan)}});
}

Json GetClans(const World& world, const Request& request) {
  return ClansAnswer(world, world.db.Rows(R"(SELECT clans.id FROM json_each(?) asked
                                             CROSS JOIN clans ON clans.id = asked.value)",
                                          ListIn(request, "ids")));
}

// Whoever has a clan's code means that clan, wherever it is and whether or not he can join it yet.
Json Search(const World& world, const Request& request) {
  const std::string text(engine::Trim(request.Text("search")));
  const Json tag = text.starts_with('#') ? Json(engine::ToUpper(text.substr(1))) : Json();
  const Json score = request.Text("score").empty() ? Json() : Json(request.NeedDouble("score"));
  return ClansAnswer(world, world.db.Rows(R"(
      SELECT id FROM clan_tops CROSS JOIN clans ON id = clan_id
      WHERE period = 'all_time' AND (tag = ?2 OR instr(lower_title, ?1) AND ?3 IN ('', clans.country)
        AND (is_public OR NOT ?4) AND (?5 IS NULL OR (join_requirement <= ?5 AND amount_users < max_users)))
      ORDER BY score DESC, since, clan_id LIMIT ?6 OFFSET ?7)",
                                          engine::ToLower(text), tag, CountryIn(request, "country"),
                                          request.Flag("public"), score, kPageSize, PageOffset(request)));
}

// Those that he can join: of his country first, and the open ones before the closed.
Json Recommend(const World& world, const Request& request) {
  const int64_t own = request.Long("clan_id");
  Json answer = ClansAnswer(
      world, world.db.Rows(R"(
      SELECT id FROM clan_tops CROSS JOIN clans ON id = clan_id
      WHERE period = 'all_time' AND id != ? AND join_requirement <= ? AND amount_users < max_users
      ORDER BY clans.country = ? DESC, is_public DESC, score DESC, id LIMIT ?)",
                           own, request.Double("score"), CountryIn(request, "country"), kPageSize));
  if (Json clan = ClanAnswer(world, own); !clan.IsNull()) answer.Set("user_clan", std::move(clan));
  answer.Set("country_top", world.db.Rows(R"(
      SELECT country, sum(score) AS total FROM clan_tops WHERE period = 'all_time' AND country != ''
      GROUP BY country ORDER BY total DESC, country LIMIT ?)",
                                          kPageSize));
  return answer;
}

Json IncomingPlayers(const World& world, const Request& request) {
  const int64_t clan = world.NeedClan(request, "clan_id");
  world.Arrive(request.Need("admin_id")).NeedIn(clan, Role::Moderator);
  const Json members = MembersAnswer(world, clan);
  Json incoming = Json::Object();
  for (const Json& member : members.AsList()) {
    if (Role(member["role"].AsInt()) == Role::Applicant) incoming.Set(member["player_id"].Text(), member);
  }
  return Json::Object({{"incoming", incoming}});
}

Json PlayersClans(const World& world, const Request& request) {
  Json clans = Json::List(), relations = Json::Object();
  std::map<int64_t, size_t> places;
  for (const std::string& id : request.List("ids")) {
    const Member member = world.MemberOf(id);
    if (!member.Is(Role::Member)) continue;
    const auto [place, isNew] = places.emplace(member.clan, clans.Size());
    if (isNew) {
      clans.Add(world.db.Row("SELECT CAST(id AS TEXT) AS clan_id, title, icon FROM clans WHERE id = ?",
                             member.clan));
    }
    relations.Set(id, place->second);
  }
  return Json::Object({{"clans", clans}, {"relations", relations}});
}

}  // namespace

int64_t FoundClan(const World& world, const ClanForm& form, int32_t capacity, int64_t date) {
  const int64_t clan = world.db.Value("SELECT max(id) FROM clans").AsLong() + 1;
  world.db.Run(R"(INSERT INTO clans (id, tag, title, lower_title, description, country, icon, is_public,
                    join_requirement, max_users, created, last_visit) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?))",
               clan, TagOf(clan), form.title, engine::ToLower(form.title), form.description, form.country,
               form.icon, form.isPublic, form.requirement, capacity, date, date);
  world.db.Run(R"(INSERT INTO clan_tops (period, clan_id, country, since)
                  VALUES ('all_time', ?1, ?2, ?3), ('weekly', ?1, ?2, ?3), ('daily', ?1, ?2, ?3))",
               clan, form.country, date);
  return clan;
}

void Disband(const World& world, const Member& administrator) {
  const int64_t clan = administrator.clan;
  world.db.Run(
      "REPLACE INTO clan_departures SELECT player_id, clan_id, ?, ? FROM clan_members WHERE clan_id = ?",
      Status::Disbanded, administrator.id, clan);
  world.db.Run("DELETE FROM clan_members WHERE clan_id = ?", clan);
  world.db.Run("DELETE FROM clan_tops WHERE clan_id = ?", clan);
  world.db.Run("UPDATE clans SET is_deleted = 1, amount_users = 0 WHERE id = ?", clan);
}

Json ClanAnswer(const World& world, int64_t clan) {
  Json answer = world.db.Row(R"(
      SELECT CAST(id AS TEXT) AS id, title, description, amount_users, max_users, is_public,
        coalesce(score, 0) AS score, old_place, created, join_requirement, clans.country, tag, is_deleted, icon
      FROM clans LEFT JOIN clan_tops ON clan_id = clans.id AND period = 'all_time' WHERE clans.id = ?)",
                             clan);
  if (answer.IsNull()) return answer;
  answer.Set("place", PlaceOf(world, clan, "all_time"));
  answer.Set("local_place", PlaceOf(world, clan, "all_time", answer["country"].Text()));
  answer.Set("perks", PerksAnswer(world, clan));
  return answer;
}

void AddClanKeeping(Commands& commands) {
  commands.FromPlayer("/clan/create", "clan[player_id]", {"clan[player_id]"}, Create);
  commands.FromPlayer("/clan/update", "admin_id", {"clan[id]", "admin_id"}, Update);
  commands.FromPlayer("/clan/delete", "admin_id", {"admin_id", "clan_id"}, Delete);
  commands.Signed("/clan/view", {"id"}, ViewClan);
  commands.Open("/clan/get-clans", GetClans);
  commands.Open("/clan/search", Search);
  commands.Open("/clan/search-recommend", Recommend);
  commands.Signed("/clan/incoming-players", {"clan_id", "admin_id"}, IncomingPlayers);
  commands.Open("/clan/get-players-clans", PlayersClans);
}

}  // namespace services::clans
