/*
 * Takes players into clans and out of them, changes their roles and scores, and answers questions
 * about them. A membership is one row of clan_members, found by the player alone, so nobody is in
 * two clans; role 0 marks an applicant. Changes follow one order: the row first, then Recount
 * where the membership or a score has changed, then the chat item that tells the clan. What breaks
 * a rule is thrown as a Refusal, while a request that no longer fits the state gets a plain
 * negative Outcome. ComeTo and Accept take a date, because the seeded players use them for moments
 * already past.
 */
#include "services/clans/world.h"

namespace services::clans {

namespace {

// SpheresOf sums these in 64 bits, which at this bound holds for more than nine million members.
constexpr int64_t kMostSpheres = 1'000'000'000'000;  // so that those of a clan add up

Json By(const std::string& moderatorId) { return Json::Object({{"admin_id", moderatorId}}); }

Refusal NoRoom() { return Refusal(kClanIsFull, "The clan is full"); }

// Needs no Recount: both callers move somebody between Member and Moderator, which leaves the
// number of members as it was.
void SetRole(const World& world, const Member& member, Role role) {
  world.db.Run("UPDATE clan_members SET role = ? WHERE player_id = ?", role, member.id);
}

// The departure is what ViewMember tells the player afterwards, and it keeps NextVisitor from
// sending a seeded player back to the same clan. The row must be gone before Recount, or he would
// still be counted.
void Remove(const World& world, const Member& member, Status how, const std::string& by) {
  world.db.Run("DELETE FROM clan_members WHERE player_id = ?", member.id);
  world.db.Run("REPLACE INTO clan_departures VALUES (?, ?, ?, ?)", member.id, member.clan, how, by);
  Recount(world, member.clan);
}

// Whom a moderator acts on; none when that player is not in his clan, or no longer.
std::optional<Member> TargetOf(const World& world, const Request& request, const Member& sender, Role least) {
  // The sender's own right is checked before the target is looked up. An absent target is no
  // Refusal: all callers turn it into a negative Outcome.
  sender.NeedIn(world.NeedClan(request, "clan_id"), least);
  const Member target = world.MemberOf(world.players.Need(request.Need("player_id")).id);
  return target.clan == sender.clan ? std::optional(target) : std::nullopt;
}

// Within a day the count goes up, and on another day it starts again at 1; the comparison sees the
// stored day, although the same statement replaces it. With a limit of 5 the fifth kick returns 5
// and passes, the sixth returns 6 and is refused.
void CountKick(const World& world, const Member& kicker) {
  const Json kicks = world.db.Value(R"(
      INSERT INTO clan_kicks VALUES (?1, ?2, 1)
      ON CONFLICT DO UPDATE SET kicks = iif(day = ?2, kicks + 1, 1), day = ?2 RETURNING kicks)",
                                    kicker.id, StartOfDay(world.now));
  if (kicks.AsLong() > world.seed.limits.kicksPerDay) throw Refusal(kKickLimit, "No more kicks today");
}

Json ViewMember(const World& world, const Request& request) {
  const std::string& id = request.Need("player_id");
  // Only a player who looks at himself goes through Arrive; looking at another one must not count
  // as that one's arrival.
  const Member member =
      id == request.Need("cur_player_id") ? world.Arrive(id) : world.MemberOf(world.players.Need(id).id);
  // An applicant has a clan as well and is answered here; his role in clan_user tells the
  // difference.
  if (member.clan != 0)
    return Json::Object({{"state", Status::InClan}, {"clan_user", MemberAnswer(world, id)}});
  const Json departure = world.db.Row(R"(SELECT state, title AS clan_title, kicked_by, icon AS clan_icon
                                         FROM clan_departures JOIN clans ON id = clan_id WHERE player_id = ?)",
                                      id);
  return departure.IsNull() ? Json::Object({{"state", Status::NoClan}}) : departure;
}

// Also for an applicant, whose game asks it as a member's does.
Json MainInfo(const World& world, const Request& request) {
  const Member member = world.Arrive(request.Need("player_id"));
  // Zero for an applicant, so he sees no perks, no standing and no battle of a clan that has not
  // taken him yet. The unread items and gift counts below work from the member himself.
  const int64_t clan = member.Is(Role::Member) ? member.clan : 0;
  Json info = Json::Object({{"perks", PerksAnswer(world, clan)}});
  AddUnread(world, member, request.Long("last_chat_id"), info);
  AddGiftCounts(world, member, info);
  AddBattleTimes(world, info);
  if (request.Flag("with_top_reward") && clan != 0) {  // where the clan stood when this day began
    info.Set("top", world.db.Row("SELECT ? AS date_reward, old_place AS place_reward FROM clans WHERE id = ?",
                                 StartOfDay(world.now), clan));
  }
  if (clan != 0) {
    const Map map = MapFor(world, clan);
    info.At("events").Set("clan_battle", Json::Object({{"event_id", map.id}, {"battle_end_time", map.end}}));
  }
  return info;
}

Json UpdateScore(const World& world, const Request& request, const Member& member) {
  const double score = NeedAmount(request, "score");
  const int64_t spheres = NeedWithin(request, "spheres_count", 0, kMostSpheres);
  member.NeedIn(world.NeedClan(request, "clan_id"), Role::Member);
  // Read before the update, as the gain is worked out from the old score.
  const Json known = world.db.Row(
      "SELECT member.score, brought FROM clan_members member JOIN players ON id = player_id WHERE id = ?",
      member.id);
  const double before = known["score"].AsDouble(), brought = known["brought"].AsDouble();
  if (score != before) {
    world.db.Run("UPDATE clan_members SET score = ? WHERE player_id = ?", score, member.id);
    Recount(world, member.clan);
    // The gain counts from brought when the score passes it on the way up. From 100 to 350 with
    // 300 brought, the clan gains 50, not 250; from 100 to 250 it gains 150, since 300 is not
    // reached. A falling score gives a negative gain. The clan battle below gets the plain scores
    // instead.
    AddGain(world, member.clan, score - (before < brought && brought <= score ? brought : before));
    ScoreInClanBattle(world, member, before, score);
  }
  // Outside the condition, because spheres can change while the score stays the same.
  SetSpheres(world, member, spheres);
  const Json total =
      world.db.Value("SELECT score FROM clan_tops WHERE clan_id = ? AND period = 'all_time'", member.clan);
  return Outcome(true, "score_updated").Set("clan_score", total);
}

Json Join(const World& world, const Request& request, const Member& player) {
  const double score = NeedAmount(request, "score");
  const int64_t clan = world.NeedClan(request, "clan_id");
  // Also for somebody who has applied elsewhere: he has to leave that clan first.
  if (player.clan != 0) return Outcome(false);
  // Before the room is checked, so that seeded players whose acceptance or visit was due earlier
  // have taken their places.
  CatchUp(world, clan);
  if (!HasRoom(world, clan)) throw NoRoom();
  if (score < world.db.Value("SELECT join_requirement FROM clans WHERE id = ?", clan).AsDouble())
    throw Refusal(kForbidden, "Your score is too low for this clan");
  ComeTo(world, clan, player.id, score, world.now);
  return Outcome(true);
}

Json Leave(const World& world, const Request& request, const Member& member) {
  // The second test is needed for a player without a clan who sends 0, as the two numbers would
  // then agree.
  if (request.NeedLong("clan_id") != member.clan || member.clan == 0) return Outcome(false);
  // A clan does not outlive its administrator: his leaving disbands it.
  if (member.Is(Role::Administrator)) {
    Disband(world, member);
    return Outcome(true);
  }
  Remove(world, member, Status::Left, "");
  // The member passed in still holds his old role after the removal. An applicant goes without a
  // word in the chat.
  if (member.Is(Role::Member))
    Post(world, member.clan, ChatType::UserLeft, member.id, Json::Object(), world.now);
  return Outcome(true);
}

Json Kick(const World& world, const Request& request, const Member& sender) {
  const auto target = TargetOf(world, request, sender, Role::Moderator);
  if (!target) return Outcome(false);
  // Equal roles are refused too, so moderators cannot kick each other and nobody can kick himself.
  if (target->role >= sender.role) throw Refusal(kForbidden, "You may only kick those below you");
  // Turning an applicant away uses up no kick and is not announced, but it still leaves a
  // departure. For a member the limit is checked first, so a refusal comes before the chat item
  // and the removal.
  if (target->Is(Role::Member)) {
    CountKick(world, sender);
    Post(world, sender.clan, ChatType::UserKicked, target->id, By(sender.id), world.now);
  }
  Remove(world, *target, Status::Kicked, sender.id);
  return Outcome(true);
}

// Does two things by the target's role: an applicant becomes a member, a member becomes a
// moderator.
Json Promote(const World& world, const Request& request, const Member& sender) {
  const auto target = TargetOf(world, request, sender, Role::Moderator);
  if (!target) return Outcome(false);
  if (target->role == Role::Applicant) {
    if (!HasRoom(world, sender.clan)) throw NoRoom();
    Accept(world, *target, sender.id, world.now);
    return Outcome(true);
  }
  // Comes after the branch for applicants, because a moderator may accept them but not appoint
  // other moderators.
  sender.Need(Role::Administrator);
  if (target->role != Role::Member) return Outcome(false);
  SetRole(world, *target, Role::Moderator);
  Post(world, sender.clan, ChatType::UserPromoted, target->id, By(sender.id), world.now);
  return Outcome(true);
}

Json Demote(const World& world, const Request& request, const Member& sender) {
  const auto target = TargetOf(world, request, sender, Role::Administrator);
  if (!target || target->role != Role::Moderator) return Outcome(false);
  SetRole(world, *target, Role::Member);
  Post(world, sender.clan, ChatType::UserDemoted, target->id, By(sender.id), world.now);
  return Outcome(true);
}

Json AcceptPushes(const World& world, const Request& request, const Member& member) {
  // SQLite counts a matched row even if its value stays the same, so a negative answer means that
  // the player has no row here, not that nothing was new.
  const int64_t changed = world.db.Run("UPDATE clan_members SET accept_pushes = ? WHERE player_id = ?",
                                       NeedWithin(request, "accept", 0, 2), member.id);
  return Outcome(changed > 0, "sent_successful");
}

// There is no push service to hand it to: the answer says whether the other one would get it.
Json Ping(const World& world, const Request& request) {
  const int64_t clan = world.NeedClan(request, "clan_id");
  const Member sender = world.Arrive(request.Need("player_id"));
  const std::string receiver = world.players.Need(request.Need("receiver_id")).id;
  sender.NeedIn(clan, Role::Member);
  // Finds a row only for a full member of the same clan, so nobody can ping applicants or players
  // of other clans. Pinging oneself is answered negatively below.
  const Json listens = world.db.Value(
      "SELECT accept_pushes FROM clan_members WHERE player_id = ? AND clan_id = ? AND role > 0", receiver,
      clan);
  return Outcome(receiver != sender.id && listens.AsInt() != 0, "ping_sent");
}

// A game asks so for a lost answer. It comes by itself where the deal has been made; one that has not is off,
// also when its request still arrives.
Json CloseDeal(const World&, const Request&, const Member&) { return Outcome(false); }

}  // namespace

// Compares stored numbers and counts no rows: 49 of 50 leaves room, 50 of 50 does not.
bool HasRoom(const World& world, int64_t clan) {
  return world.db.Value("SELECT amount_users < max_users FROM clans WHERE id = ?", clan).AsBool();
}

// Whether the player is seeded is looked up at this moment, so he must be in clan_seeded_players
// before he is enrolled. Recount is left to the caller, which lets PlantMembers do it once for a
// whole clan.
void Enrol(const World& world, const Member& member, double score, int64_t date) {
  world.db.Run(R"(
      INSERT INTO clan_members (player_id, clan_id, role, score, date_clan_join, last_online_date, is_seeded)
      VALUES (?1, ?2, ?3, ?4, ?5, ?5, ?1 IN clan_seeded_players))",
               member.id, member.clan, member.role, score, date);
}

// A public clan takes the player as a member at once, any other as an applicant. Room and score
// requirement are for the caller to check.
void ComeTo(const World& world, int64_t clan, const std::string& playerId, double score, int64_t date) {
  const bool isPublic = world.db.Value("SELECT is_public FROM clans WHERE id = ?", clan).AsBool();
  Enrol(world, {playerId, clan, isPublic ? Role::Member : Role::Applicant}, score, date);
  Recount(world, clan);
  Post(world, clan, isPublic ? ChatType::JoinConfirmed : ChatType::JoinRequest, playerId, Json::Object(),
       date);
}

// Replaces the date of the application by that of the acceptance, from which on he can give, speak
// and attack. Callers check the room first.
void Accept(const World& world, const Member& applicant, const std::string& moderatorId, int64_t date) {
  world.db.Run("UPDATE clan_members SET role = ?, date_clan_join = ? WHERE player_id = ?", Role::Member, date,
               applicant.id);
  Recount(world, applicant.clan);
  Post(world, applicant.clan, ChatType::UserAccepted, applicant.id, By(moderatorId), date);
}

// Seeded players have always been here within the last hours, and some are younger than their place in the
// clan.
Json MemberAnswer(const World& world, const std::string& playerId) {
  // A seeded player's last visit is a moment that holds still for up to four hours and then jumps
  // to the present, shifted by his id so that they do not all move together. For id 3 at 100000,
  // (100000 + 23757) % 14400 is 8557, which gives 91443; a second later it is 91443 still. It is
  // never before he joined.
  Json member = world.db.Row(R"(
      SELECT player_id, CAST(clan_id AS TEXT) AS clan_id, role, score, donation_count,
        max(date_clan_join, (SELECT created_at FROM players WHERE id = player_id)) AS date_clan_join,
        iif(is_seeded, max(date_clan_join, last_online_date, ?1 - (?1 + player_id * 7919) % 14400),
            last_online_date) AS last_online_date,
        CAST(donations_given AS INTEGER) AS donations_given,
        CAST(donations_requested AS INTEGER) AS donations_requested, accept_pushes
      FROM clan_members WHERE player_id = ?2)",
                             world.now, playerId);
  if (!member.IsNull()) AddBattleScores(world, member);
  return member;
}

Json MembersAnswer(const World& world, int64_t clan) {
  // Applicants are in the list too. Equal scores are ordered by score_since, then by id, so the
  // order does not waver between two answers.
  const Json rows = world.db.Rows(R"(
      SELECT player_id FROM clan_members member JOIN players ON id = player_id
      WHERE clan_id = ? ORDER BY member.score DESC, score_since, player_id)",
                                  clan);
  Json members = Json::List();
  for (const Json& row : rows.AsList()) members.Add(MemberAnswer(world, row["player_id"].Text()));
  return members;
}

// For the kick, promote and demote commands the acting player is admin_id, while player_id names
// the one acted on; elsewhere player_id is the one who acts.
void AddMembers(Commands& commands) {
  commands.AboutPlayer("/clan-user/view", "cur_player_id", ViewMember);
  commands.Signed("/clan-user/main-info", {"player_id"}, MainInfo);
  commands.FromPlayer("/clan-user/update-score", "player_id", {"player_id", "clan_id", "score"}, UpdateScore);
  commands.FromPlayer("/clan-user/join-clan", "player_id", {"player_id", "clan_id"}, Join);
  commands.FromPlayer("/clan-user/leave-clan", "player_id", {"player_id", "clan_id"}, Leave);
  commands.FromPlayer("/clan-user/kick-user", "admin_id", {"clan_id", "admin_id"}, Kick);
  commands.FromPlayer("/clan-user/promote-user", "admin_id", {"clan_id", "admin_id"}, Promote);
  commands.FromPlayer("/clan-user/demote-user", "admin_id", {"clan_id", "admin_id"}, Demote);
  commands.FromPlayer("/clan-user/accept-pushes", AcceptPushes);
  commands.Signed("/clan-user/ping", {"player_id", "receiver_id"}, Ping);
  commands.FromPlayer("/clan-user/close-deal", CloseDeal);
}

}  // namespace services::clans
