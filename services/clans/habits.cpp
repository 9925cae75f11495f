// What the seeded players do, so that one player alone finds a living clan.
#include "services/clans/world.h"

namespace services::clans {

namespace {

// The index runs from 0 to size - 1, so the list must not be empty: callers check that first. The
// result refers into the list, which has to outlive it.
template <class Items>
const auto& AnyOf(const World& world, const Items& items) {
  return items[size_t(world.chance.Range(0, int32_t(items.size())))];
}

// Rows of "player_id" and "date_clan_join".
Json SeededMembers(const World& world, int64_t clan) {
  // Role 0 is an applicant, so seeded players still waiting at the door neither talk, ask nor
  // attack for the clan.
  return world.db.Rows(
      "SELECT player_id, date_clan_join FROM clan_members WHERE clan_id = ? AND is_seeded = 1 AND role > 0",
      clan);
}

// Works only where the administrator is himself a seeded player; a clan led by a real one decides
// for itself. The acceptance is dated when it fell due, not when somebody looked: with a wait of
// 600, who applied at 1000 is accepted at 1600, even if the clan is next looked at at 5000.
void AcceptApplicants(const World& world, int64_t clan) {
  const int64_t wait = world.seed.habits.acceptAfter;
  const Json leader =
      world.db.Value("SELECT player_id FROM clan_members WHERE clan_id = ? AND is_seeded = 1 AND role = ?",
                     clan, Role::Administrator);
  if (wait == 0 || leader.IsNull()) return;
  // The longest waiting come first, so they get the last free places.
  const Json due = world.db.Rows(R"(SELECT player_id, date_clan_join + ?1 AS date FROM clan_members
                                    WHERE clan_id = ?2 AND role = 0 AND date <= ?3 ORDER BY date)",
                                 wait, clan, world.now);
  for (const Json& applicant : due.AsList()) {
    // Asked again before each one, as the acceptance before may have taken the last place.
    if (!HasRoom(world, clan)) return;
    Accept(world, {applicant["player_id"].Text(), clan}, leader.Text(), applicant["date"].AsLong());
  }
}

// A free one who is good enough, unless this clan has sent him away.
Json NextVisitor(const World& world, int64_t clan) {
  // Counts applicants too, so visitors still waiting in a clan that is not public use up the
  // allowance as well.
  const Json visitors =
      world.db.Value("SELECT count(*) FROM clan_members WHERE clan_id = ? AND is_seeded = 1", clan);
  if (visitors.AsInt() >= world.seed.habits.mostVisitors || !HasRoom(world, clan)) return {};
  // Free means without any row in clan_members, not even as an applicant elsewhere. The lowest
  // score that meets the requirement goes first. CROSS JOIN makes SQLite start from the short list
  // of seeded players instead of going through all players. Without a match the row is null, which
  // ends the loop in Visit.
  return world.db.Row(R"(
      SELECT id, score FROM clan_seeded_players seeded CROSS JOIN players ON id = player_id
      WHERE NOT EXISTS (SELECT 1 FROM clan_members WHERE player_id = seeded.player_id)
        AND NOT EXISTS (SELECT 1 FROM clan_departures WHERE player_id = seeded.player_id AND clan_id = ?1)
        AND score >= (SELECT join_requirement FROM clans WHERE id = ?1)
      ORDER BY score, id LIMIT 1)",
                      clan);
}

// Makes up for the visits since the last one, each at its own moment. With one every 100, the last
// at 1000 and now 1350, players come at 1100, 1200 and 1300.
void Visit(const World& world, int64_t clan, int64_t last) {
  const int64_t every = world.seed.habits.visitEvery;
  if (every == 0 || last + every > world.now) return;
  // ComeTo enrols the visitor, so the next search finds somebody else.
  for (Json visitor; last + every <= world.now && !(visitor = NextVisitor(world, clan)).IsNull();)
    ComeTo(world, clan, visitor["id"].Text(), visitor["score"].AsDouble(), last += every);
  // Moments at which nobody could come are used up too, so a place that opens later brings no
  // crowd at once. The remainder keeps the rhythm: 1350 - 350 % 100 is 1300. It comes out the same
  // whether or not the loop has moved last, since that moves by whole steps.
  world.db.Run("UPDATE clans SET last_visit = ? WHERE id = ?", world.now - (world.now - last) % every, clan);
}

// One share after the other, each from whoever has given the fewest.
void GiveTo(const World& world, int64_t clan, const Json& request) {
  // Rounding the share up lets mostGifts shares cover the request. For a value of 100 and 8 gifts
  // a share is 13: seven make 91, and the eighth is cut to 9.
  const int64_t every = world.seed.habits.giveEvery, id = request["id"].AsLong();
  const int32_t mostGifts = world.seed.limits.giftsPerRequest;
  // The last second in which the request is still open; no gift may be dated later.
  const int64_t until = std::min(world.now, request["expires"].AsLong() - 1);
  const double value = request["value"].AsDouble(), share = std::ceil(value / mostGifts);
  double collected = request["cur_value"].AsDouble();
  for (int64_t at = request["last_seeded_gift"].AsLong() + every; at <= until && collected < value;
       at += every) {
    // Only members who had joined by that moment can give. Equal counts are settled by
    // donation_count and then by id, so the choice is the same each time.
    const Json giver = world.db.Value(R"(
        SELECT player_id, (SELECT count(*) FROM clan_gifts WHERE request_id = ? AND giver_id = player_id) AS gifts
        FROM clan_members WHERE clan_id = ? AND is_seeded = 1 AND role > 0 AND date_clan_join <= ? AND gifts < ?
        ORDER BY gifts, donation_count, player_id LIMIT 1)",
                                      id, clan, at, mostGifts);
    // Goes on instead of stopping, because somebody may have joined before a later moment. The
    // share that nobody gave is not counted as collected.
    if (giver.IsNull()) continue;
    Give(world, id, giver.Text(), std::min(share, value - collected), at);
    // The last share may take this above the value. That merely ends the loop, as the gift itself
    // was cut to what was missing.
    collected += share;
  }
  // Stays on the grid of gift moments: from 1000 with a step of 300 and until 2000 it becomes
  // 1900, and the next gift is due at 2200.
  world.db.Run("UPDATE clan_requests SET last_seeded_gift = ?1 - (?1 - last_seeded_gift) % ?2 WHERE id = ?3",
               until, every, id);
}

// Picks requests of real players that are unfilled and have at least one gift moment due. GiveTo
// relies on that last condition, as its final update expects until to lie at least one step after
// last_seeded_gift.
void GiveToRequests(const World& world, int64_t clan, int64_t since) {
  const int64_t every = world.seed.habits.giveEvery;
  if (every == 0) return;
  const Json due = world.db.Rows(R"(
      SELECT * FROM clan_requests WHERE clan_id = ? AND expires > ? AND cur_value < value
        AND last_seeded_gift + ? <= min(?, expires - 1) AND requester_id NOT IN clan_seeded_players)",
                                 clan, since, every, world.now);
  for (const Json& request : due.AsList()) GiveTo(world, clan, request);
}

// However long nobody has looked, there is one new request: the older ones would have ended unseen.
void Ask(const World& world, int64_t clan, const Json& members, int64_t last) {
  // Unlike visits and gifts this keeps no grid: last_ask becomes the present moment, so the next
  // request is a full askEvery away. CatchUp also hands last_ask to GiveToRequests as the border
  // for ended requests.
  const ClanSeed::Habits& habits = world.seed.habits;
  if (habits.askEvery == 0 || habits.wishes.empty() || last + habits.askEvery > world.now) return;
  const Member asker{AnyOf(world, members.AsList())["player_id"].Text(), clan};
  AskFor(world, asker, AnyOf(world, habits.wishes), world.now);
  world.db.Run("UPDATE clans SET last_ask = ? WHERE id = ?", world.now, clan);
}

using Talk = ClanSeed::Habits::Talk;
using PostLine = std::function<void(const Json& speaker, const std::string& line, int64_t date)>;

// Speakers take the lines in turn from a random start, and the talk is cut to their number so that
// none speaks twice. With three speakers and a start at 2 the order is 2, 0, 1.
void Say(const World& world, const Json& speakers, const Talk& talk, int64_t date, const PostLine& post) {
  constexpr int64_t kSecondsToAnswer = 240;
  if (speakers.Size() == 0) return;
  const auto first = size_t(world.chance.Range(0, int32_t(speakers.Size())));
  for (size_t line = 0; line < std::min(talk.size(), speakers.Size()); ++line, date += kSecondsToAnswer) {
    const Json& speaker = speakers[(first + line) % speakers.Size()];
    // A talk made up for the past ends at the first speaker who had not joined by then.
    if (speaker["date_clan_join"].AsLong() > date) return;
    // A talk that starts just now has later lines in the future; they are dated now.
    post(speaker, talk[line], std::min(date, world.now));
  }
}

// Whoever writes in a chat has let them talk up to that moment, so they go on from its newest item.
int64_t LastInChat(const World& world, int64_t room) {
  // The room is a clan's id, or 0 for the chat of the world.
  return world.db.Value("SELECT date FROM chat_items WHERE room = ? ORDER BY id DESC LIMIT 1", room).AsLong();
}

// One talk of the list after the other, so that each comes again after all others. Of those that nobody was
// there to hear, the last ones are made up for.
void TalkInClan(const World& world, int64_t clan, const Json& members) {
  constexpr int64_t kMostTalks = 5;
  const ClanSeed::Habits& habits = world.seed.habits;
  const int64_t every = habits.talkEvery;
  if (every == 0) return;
  // Time is cut into numbered slots of talkEvery seconds with one talk each. If the newest item is
  // in slot 100 and now is slot 103, talks 101 to 103 follow; if it is in slot 50, only 99 to 103.
  const int64_t last = LastInChat(world, clan) / every, latest = world.now / every;
  if (last == latest) return;
  const std::string country = world.db.Value("SELECT country FROM clans WHERE id = ?", clan).Text();
  const auto talks = habits.talks.find(habits.talks.contains(country) ? country : "*");
  if (talks == habits.talks.end() || talks->second.empty()) return;
  for (int64_t number = std::max(last, latest - kMostTalks) + 1; number <= latest; ++number) {
    // Each line after the first mentions the one before it, so a talk reads as a chain of answers.
    // Adding the clan's id shifts the list: of ten talks, in slot 103, clan 4 takes number 7 and
    // clan 5 number 8.
    int64_t message = 0;
    Say(world, members, talks->second[size_t(number + clan) % talks->second.size()], number * every,
        [&](const Json& speaker, const std::string& line, int64_t date) {
          Json info = message == 0 ? Json::Object() : MentionOf(world, clan, message);
          message = Post(world, clan, ChatType::Message, speaker["player_id"].Text(),
                         info.Set("message", line), date);
        });
  }
}

// All of one country. For "*" it is one that has no list of its own.
Json SpeakersFor(const World& world, const std::string& list) {
  // The query gives one row for each player, not for each country, so a country with 30 players is
  // drawn three times as often as one with 10. A country without a list counts as "*".
  Json listed = Json::List();
  for (const auto& [country, talks] : world.seed.habits.worldTalks) listed.Add(country);
  const Json countries = world.db.Rows(R"(
      SELECT country FROM clan_seeded_players JOIN players ON id = player_id
      WHERE iif(country IN (SELECT value FROM json_each(?)), country, '*') = ?)",
                                       listed, list);
  if (countries.Size() == 0) return countries;
  return world.db.Rows(R"(SELECT player_id, country FROM clan_seeded_players JOIN players ON id = player_id
                          WHERE country = ?)",
                       AnyOf(world, countries.AsList())["country"]);
}

// Each clan with seeded members wins one battle a turn, whatever its size. So real players decide the map.
void Attack(const World& world, const Map& map) {
  // The map moves as a whole: whichever of its clans is looked at first plays the turns of all,
  // and last_attack keeps them from being played again.
  const ClanSeed::Habits& habits = world.seed.habits;
  const std::vector<int32_t>& scores = world.seed.versus.pointsScore;
  const int64_t last = world.db.Value("SELECT last_attack FROM maps WHERE id = ?", map.id).AsLong();
  const int64_t until = std::min(world.now, map.end - 1), every = habits.attackEvery;
  if (every == 0 || scores.empty() || last + every > until) return;
  const Json seats = world.db.Rows("SELECT clan_id FROM map_clans WHERE map_id = ?", map.id);
  for (const Json& seat : seats.AsList()) {
    const int64_t clan = seat["clan_id"].AsLong();
    const Json members = SeededMembers(world, clan);
    for (int64_t at = last + every; at <= until && members.Size() > 0; at += every) {
      const Json& attacker = AnyOf(world, members.AsList());
      // The turn is lost when the one drawn had not joined by then.
      if (attacker["date_clan_join"].AsLong() > at) continue;
      const auto point = size_t(world.chance.Range(0, int32_t(scores.size())));
      // The chosen point's score plus a bonus from 0 to mostAttackScore: with 20 and 5 that is 20
      // to 25 stars.
      const int32_t stars = scores[point] + world.chance.Range(0, habits.mostAttackScore + 1);
      AddStars(world, map.id, {attacker["player_id"].Text(), clan}, point, stars);
    }
  }
  world.db.Run("UPDATE maps SET last_attack = ? WHERE id = ?", until - (until - last) % every, map.id);
}

}  // namespace

// Brings a clan up to the present. Acceptances and visits come first, so that the members read
// afterwards include the newcomers. A deleted clan lives no further, but its map is still played
// and settled.
void CatchUp(const World& world, int64_t clan) {
  const Json state =
      world.db.Row("SELECT is_seeded, is_deleted, last_visit, last_ask FROM clans WHERE id = ?", clan);
  if (!state["is_deleted"].AsBool()) {
    AcceptApplicants(world, clan);
    if (!state["is_seeded"].AsBool()) Visit(world, clan, state["last_visit"].AsLong());
    if (const Json members = SeededMembers(world, clan); members.Size() > 0) {
      // Whatever ended before their last request has been served then.
      GiveToRequests(world, clan, state["last_ask"].AsLong());
      TalkInClan(world, clan, members);
      Ask(world, clan, members, state["last_ask"].AsLong());  // now, so all that is older is said first
    }
  }
  // The turns due before the end have to be played before the map is settled, or their stars would
  // miss the result.
  if (const auto map = FindMap(world, clan); map && !map->isSettled) {
    Attack(world, *map);
    if (world.now >= map->end) Settle(world, *map);
  }
}

// The lists take turns. The players of one talk come from one country, whose own chat then has it whole.
void TalkToTheWorld(const World& world) {
  constexpr int64_t kMostTalks = 40;  // a week, which fills the first pages
  const ClanSeed::Habits& habits = world.seed.habits;
  const int64_t every = habits.worldTalkEvery, lists = std::ssize(habits.worldTalks);
  if (every == 0 || lists == 0) return;
  const int64_t last = LastInChat(world, 0) / every, latest = world.now / every;
  for (int64_t number = std::max(last, latest - kMostTalks) + 1; number <= latest; ++number) {
    // With three lists, slot 100 takes list 1 and its talk 33, modulo the list's length. Dividing
    // by the number of lists moves each list on by one talk a round instead of skipping some.
    const auto& [country, talks] = *std::next(habits.worldTalks.begin(), number % lists);
    if (talks.empty()) continue;
    Say(world, SpeakersFor(world, country), talks[size_t(number / lists) % talks.size()], number * every,
        [&](const Json& speaker, const std::string& line, int64_t date) {
          PostGlobal(world, speaker["player_id"].Text(), speaker["country"].Text(), line, 0, date);
        });
  }
}

}  // namespace services::clans
