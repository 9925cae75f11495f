#pragma once
#include "services/core/area.h"

// What the parts of the game server share.

namespace services {

constexpr int64_t kSecondsInDay = 86400;
constexpr int64_t kSecondsInWeek = 7 * kSecondsInDay;

// Weeks begin on Monday, UTC. The first day of 1970 was a Thursday.
constexpr int64_t StartOfDay(int64_t now) { return now - now % kSecondsInDay; }
constexpr int64_t StartOfWeek(int64_t now) { return now - (now + 3 * kSecondsInDay) % kSecondsInWeek; }

// content/servers/players.json
struct PlayersSeed {
  struct Rival {
    std::string id, nick, country;
    int32_t avatar = 0, daysPlayed = 0;
    double score = 0, weeklyGain = 0, dailyGain = 0;

    static void Fields(auto& self, auto& field) {
      field("id", self.id, {.required = true});
      field("nick", self.nick, {.required = true});
      field("country", self.country, {.required = true});
      field("avatar", self.avatar, {.min = 0});
      field("score", self.score, {.min = 0});
      field("weeklyGain", self.weeklyGain, {.min = 0});
      field("dailyGain", self.dailyGain, {.min = 0});
      field("daysPlayed", self.daysPlayed, {.min = 0});
    }
  };
  struct League {
    int32_t type = 0, least = 0, most = 0;  // of score

    static void Fields(auto& self, auto& field) {
      field("type", self.type, {.required = true, .min = 1});
      field("start_bound", self.least, {.required = true});
      field("end_bound", self.most, {.required = true});
    }
  };

  std::vector<League> leagues;  // the lowest first
  int32_t leagueSize = 50;
  std::vector<int32_t> flagsDelta;  // what the first places of a league win
  std::vector<Rival> rivals;

  static void Fields(auto& self, auto& field) {
    field("leagues", self.leagues, {.required = true});
    field("leagueSize", self.leagueSize, {.min = 1});
    field("flagsDelta", self.flagsDelta);
    field("rivals", self.rivals, {.required = true});
  }
};

// As games get to see them, in the order of the list of ids. Unknown ones are left out.
Json PublicPlayers(Database& db, const Json& ids);

void LetRivalsPlay(Database& db, int64_t now);  // up to this moment; whoever reads their scores asks first

void AddLeagueCommands(Server& server, Area& area, const PlayersSeed& seed);
void AddTopCommands(Server& server, Area& area);
void CountGain(Database& db, const std::string& playerId, double gain, int64_t now);  // after his record

}  // namespace services
