/*
 * Builds the clans' tables and registers the handlers that work on them. The SQL constants are
 * steps: the first creates the tables for clans, members, chats, requests, maps and clan battles,
 * and the later ones alter what stands by then. AddClanCommands hands these steps, the date
 * columns from ClanDates and a planting function to server.Keep, and joins the result with the
 * seed in one Commands object. The groups of handlers are then added to that object, so they share
 * one database and one set of rules.
 */
#include "services/clans/commands.h"

#include "services/clans/world.h"

namespace services {

namespace {

// A disbanded clan keeps its row, since chats, maps and former members still name it. It leaves the tops.
constexpr Sql kClanTables = R"(
  CREATE TABLE clans (
    id INTEGER PRIMARY KEY, tag TEXT NOT NULL UNIQUE, title TEXT NOT NULL, lower_title TEXT NOT NULL,
    description TEXT NOT NULL, country TEXT NOT NULL, icon JSON TEXT NOT NULL, is_public BOOLEAN NOT NULL,
    join_requirement REAL NOT NULL, max_users INTEGER NOT NULL, created INTEGER NOT NULL,
    amount_users INTEGER NOT NULL DEFAULT 0, old_place INTEGER NOT NULL DEFAULT 0,
    is_deleted INTEGER NOT NULL DEFAULT 0, is_seeded BOOLEAN NOT NULL DEFAULT 0,
    pinned INTEGER, map_id INTEGER, last_visit INTEGER NOT NULL, last_ask INTEGER NOT NULL DEFAULT 0);
  CREATE TABLE clan_perks (clan_id INTEGER, perk_id INTEGER, level INTEGER NOT NULL,
    PRIMARY KEY (clan_id, perk_id)) WITHOUT ROWID;
  CREATE TABLE clan_badges (clan_id INTEGER, badge_id TEXT, level INTEGER NOT NULL,
    PRIMARY KEY (clan_id, badge_id)) WITHOUT ROWID;

  CREATE TABLE clan_tops (period TEXT, clan_id INTEGER, country TEXT NOT NULL, score REAL NOT NULL DEFAULT 0,
    PRIMARY KEY (clan_id, period)) WITHOUT ROWID;
  CREATE INDEX clan_tops_of_world ON clan_tops (period, score DESC, clan_id);
  CREATE INDEX clan_tops_of_country ON clan_tops (period, country, score DESC, clan_id);
  CREATE TABLE clan_periods (period TEXT PRIMARY KEY, start INTEGER NOT NULL) WITHOUT ROWID;

  CREATE TABLE clan_members (
    player_id TEXT PRIMARY KEY REFERENCES players, clan_id INTEGER NOT NULL REFERENCES clans,
    role INTEGER NOT NULL, score REAL NOT NULL, date_clan_join INTEGER NOT NULL,
    last_online_date INTEGER NOT NULL, is_seeded BOOLEAN NOT NULL, spheres INTEGER NOT NULL DEFAULT 0,
    donation_count INTEGER NOT NULL DEFAULT 0, donations_given REAL NOT NULL DEFAULT 0,
    donations_requested REAL NOT NULL DEFAULT 0, accept_pushes INTEGER NOT NULL DEFAULT 1,
    last_entry INTEGER NOT NULL DEFAULT 0) WITHOUT ROWID;
  CREATE INDEX clan_members_by_clan ON clan_members (clan_id, is_seeded, role);
  CREATE TABLE clan_departures (player_id TEXT PRIMARY KEY, clan_id INTEGER NOT NULL, state INTEGER NOT NULL,
    kicked_by TEXT NOT NULL) WITHOUT ROWID;
  CREATE TABLE clan_kicks (player_id TEXT PRIMARY KEY, day INTEGER NOT NULL, kicks INTEGER NOT NULL)
    WITHOUT ROWID;
  CREATE TABLE clan_seeded_players (player_id TEXT PRIMARY KEY REFERENCES players) WITHOUT ROWID;

  -- The room is a clan's id, or 0 for the global chat.
  CREATE TABLE chat_items (id INTEGER PRIMARY KEY, room INTEGER NOT NULL, type INTEGER NOT NULL,
    player_id TEXT NOT NULL, date INTEGER NOT NULL, info JSON TEXT NOT NULL, country TEXT, advertised INTEGER);
  CREATE INDEX chat_items_by_room ON chat_items (room, id);
  CREATE INDEX chat_items_by_country ON chat_items (country, id) WHERE country IS NOT NULL;

  -- A request has the id of its item in the chat.
  CREATE TABLE clan_requests (id INTEGER PRIMARY KEY, clan_id INTEGER NOT NULL, requester_id TEXT NOT NULL,
    resource_type INTEGER NOT NULL, resource_id INTEGER NOT NULL, value REAL NOT NULL,
    cur_value REAL NOT NULL DEFAULT 0, expires INTEGER NOT NULL, last_seeded_gift INTEGER NOT NULL);
  CREATE INDEX clan_requests_by_clan ON clan_requests (clan_id, expires);
  CREATE INDEX clan_requests_by_player ON clan_requests (requester_id, expires);
  CREATE TABLE clan_gifts (id INTEGER PRIMARY KEY, request_id INTEGER NOT NULL REFERENCES clan_requests,
    giver_id TEXT NOT NULL, receiver_id TEXT NOT NULL, value REAL NOT NULL,
    is_grabbed BOOLEAN NOT NULL DEFAULT 0);
  CREATE INDEX clan_gifts_by_request ON clan_gifts (request_id, giver_id);
  CREATE INDEX clan_gifts_by_receiver ON clan_gifts (receiver_id, is_grabbed);

  CREATE TABLE maps (id INTEGER PRIMARY KEY, start_time INTEGER NOT NULL, end_time INTEGER NOT NULL,
    closes INTEGER NOT NULL, is_settled BOOLEAN NOT NULL DEFAULT 0, last_attack INTEGER NOT NULL);
  -- A seeded clan may be a guest: then its real members, if it has any, play on another map.
  CREATE TABLE map_clans (map_id INTEGER, seat INTEGER, clan_id INTEGER NOT NULL, is_guest BOOLEAN NOT NULL,
    PRIMARY KEY (map_id, seat)) WITHOUT ROWID;
  CREATE INDEX map_clans_by_clan ON map_clans (clan_id, is_guest, map_id);
  CREATE TABLE map_stars (map_id INTEGER, clan_id INTEGER, player_id TEXT, point INTEGER,
    stars INTEGER NOT NULL, PRIMARY KEY (map_id, clan_id, player_id, point)) WITHOUT ROWID;
  CREATE TABLE map_energy (map_id INTEGER, player_id TEXT, energy INTEGER NOT NULL, since INTEGER NOT NULL,
    buys_left INTEGER NOT NULL, PRIMARY KEY (map_id, player_id)) WITHOUT ROWID;
  CREATE TABLE map_battles (player_id TEXT, id TEXT, map_id INTEGER NOT NULL, clan_id INTEGER NOT NULL,
    is_finished BOOLEAN NOT NULL DEFAULT 0, PRIMARY KEY (player_id, id)) WITHOUT ROWID;
  CREATE TABLE map_prizes (map_id INTEGER, player_id TEXT, place INTEGER NOT NULL,
    is_claimed BOOLEAN NOT NULL DEFAULT 0, PRIMARY KEY (map_id, player_id)) WITHOUT ROWID;
  CREATE INDEX map_prizes_by_player ON map_prizes (player_id, is_claimed);

  CREATE TABLE clan_battles (id INTEGER PRIMARY KEY, start_date INTEGER NOT NULL UNIQUE,
    end_date INTEGER NOT NULL, personal_prizes INTEGER NOT NULL);
  CREATE TABLE clan_battle_clans (battle_id INTEGER, clan_id INTEGER, score REAL NOT NULL,
    time_upd INTEGER NOT NULL, PRIMARY KEY (battle_id, clan_id)) WITHOUT ROWID;
  CREATE INDEX clan_battle_clans_by_score ON clan_battle_clans (battle_id, score DESC, time_upd);
  CREATE TABLE clan_battle_players (battle_id INTEGER, player_id TEXT, clan_id INTEGER NOT NULL,
    start_score REAL NOT NULL, score REAL NOT NULL, is_rewarded BOOLEAN NOT NULL DEFAULT 0,
    PRIMARY KEY (battle_id, player_id)) WITHOUT ROWID;
  CREATE INDEX clan_battle_players_by_score ON clan_battle_players (battle_id, score DESC, player_id))";

// The newest item of the chat when he last opened it, whether or not his filters let it through.
constexpr Sql kReadMarks = "ALTER TABLE clan_members ADD COLUMN read_up_to INTEGER NOT NULL DEFAULT 0";

// Up to when its seeded players have talked.
constexpr Sql kTalks = "ALTER TABLE clans ADD COLUMN last_talk INTEGER NOT NULL DEFAULT 0";

// Of equal scores the one that was reached first stands ahead. An earlier version did not note when, and put
// the seeded clans first. Now they come second.
constexpr Sql kScoreDates = R"(
  ALTER TABLE clan_tops ADD COLUMN since INTEGER NOT NULL DEFAULT 0;
  UPDATE clan_tops SET since = 1 WHERE clan_id IN (SELECT id FROM clans WHERE is_seeded);
  DROP INDEX clan_tops_of_world;
  DROP INDEX clan_tops_of_country;
  CREATE INDEX clan_tops_of_world ON clan_tops (period, score DESC, since, clan_id);
  CREATE INDEX clan_tops_of_country ON clan_tops (period, country, score DESC, since, clan_id);
  ALTER TABLE clan_battle_players ADD COLUMN time_upd INTEGER NOT NULL DEFAULT 0;
  DROP INDEX clan_battle_players_by_score;
  CREATE INDEX clan_battle_players_by_score ON clan_battle_players (battle_id, score DESC, time_upd))";

// They go on from the newest item of their chat.
constexpr Sql kTalksWithoutDate = "ALTER TABLE clans DROP COLUMN last_talk";

// What a clan battle's dates say is planned, so it may lie in the future.
std::vector<Database::Dates> ClanDates() {
  // An entry names a table and a column that holds a date. The third field lists further date
  // columns of the same row that belong with the first: AskFor, for example, writes
  // last_seeded_gift as the date of the request and expires as that date plus requestLasts, so the
  // two must keep their distance. The fourth field is SQL that gives a length in seconds, worked
  // out per row for clan_periods: a weekly period has 7 * 86400 = 604800, any other 86400. A new
  // column with a date in it has to be considered for this list too.
  return {{"clans", "created"},
          {"clans", "last_visit"},
          {"clans", "last_ask"},
          {"clan_tops", "since"},
          {"clan_periods", "start", {}, "iif(period = 'weekly', 604800, 86400)"},
          {"clan_members", "date_clan_join"},
          {"clan_members", "last_online_date"},
          {"clan_kicks", "day", {}, "86400"},
          {"chat_items", "date"},
          {"clan_requests", "last_seeded_gift", {"expires"}},
          {"maps", "last_attack", {"start_time", "end_time", "closes"}},
          {"map_energy", "since"},
          {"clan_battle_clans", "time_upd"},
          {"clan_battle_players", "time_upd"}};
}

}  // namespace

// The seed comes by value, so the caller's own copy stays untouched and one given as a temporary
// is simply moved on. The server is held by reference beyond this call, in the planting function,
// and so must outlive whatever keeps that function.
void AddClanCommands(Server& server, ClanSeed given) {
  // Two holders share this one seed, the planting function and the Commands object, and it lives
  // as long as either still has it. It is const, so neither can change the rules under the other.
  // A second call makes a seed of its own and leaves the earlier one as it was.
  const auto seed = std::make_shared<const ClanSeed>(std::move(given));
  // The seed is captured by value, as a shared pointer, because this function may run after
  // AddClanCommands has returned. A reference to the local variable would dangle by then.
  auto plant = [&server, seed](Database& db) {
    // Players, chance and clock are asked for when the planting runs, not when the function is
    // made. The time is read once, so everything planted in one run has the same now.
    clans::Plant({db, server.GetPlayers(), server.Chance(), *seed, server.UnixSeconds()});
  };
  // The steps work only in this order. kTalksWithoutDate drops the column that kTalks adds, so
  // both stay in the list, and kScoreDates drops indexes that kClanTables creates. SQLite adds a
  // NOT NULL column only with a default that is not null, hence the DEFAULT 0 in the later steps.
  // That default also decides old ties in clan_tops: with two scores of 500, a real clan has since
  // 0 and a seeded one 1, and the new index lists the 0 first. A further change belongs at the
  // end, as a step of its own.
  clans::Commands commands(
      server,
      server.Keep(
          {"clans", {kClanTables, kReadMarks, kTalks, kScoreDates, kTalksWithoutDate}, ClanDates(), plant}),
      seed);
  // The object is a local and ends with this function, so a handler added through it must not keep
  // a reference to it. A new group of handlers needs its own call here, or its paths stay unknown
  // to the server.
  clans::AddClanKeeping(commands);
  clans::AddMembers(commands);
  clans::AddTops(commands);
  clans::AddChats(commands);
  clans::AddGifts(commands);
  clans::AddPerks(commands);
  clans::AddVersus(commands);
  clans::AddCalendar(commands);
  clans::AddClanBattles(commands);
}

}  // namespace services
