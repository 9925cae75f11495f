#pragma once
#include "foundation/adapters/badges.h"

namespace Tovaru::GameServer {

struct SocialNetworkData {
  std::string Network, Id;

  static void Fields(auto& self, auto& field) {
    field("network", self.Network);
    field("soc_id", self.Id);
  }
};

// What the game's server knows of the player on this device. The game saves it and fills it in.
class LocalPlayer {
 public:
  static constexpr int32_t DaysInWeek = 7;

  std::string Id;                 // "" until the server has created him
  std::string PrivateKey, Token;  // never to be logged
  std::string Nick, Country, Icon;
  std::string ClanJoinToken;
  double Score = 0;
  double HardCurrency = 0;  // for the next update; not saved
  int64_t Spheres = 0, League = 0, RegisterDate = 0;
  int32_t LeaguePlace = 0;
  std::optional<GameCore::Adapters::ActiveBadge> ActiveBadge;
  std::vector<GameCore::Adapters::PlayerBadge> UnlockedBadges;
  std::vector<SocialNetworkData> Networks;

  // What was gained since the end of the oldest of the last seven days.
  double WeeklyScore() const { return daysScore[size_t(Today())] - daysScore[0]; }
  int64_t WeeklySpheres() const { return daysSpheres[size_t(Today())] - daysSpheres[0]; }
  // Notes score and spheres for that day; Unix seconds. Only a verified clock can go back.
  void UpdateWeeklyScore(int64_t now, bool isVerified = true);
  void ResetWeeklyScore(int64_t day);
  void ResetSpheres();

  engine::Json ToJson() const;
  void FromJson(const engine::Json& saved);

 private:
  static void Fields(auto& self, auto& field) {
    field("lp_pid", self.Id);
    field("lp_score", self.Score);
    field("lp_spheres", self.Spheres);
    field("lp_nick", self.Nick);
    field("lp_country", self.Country);
    field("lp_icon", self.Icon);
    field("lp_privk", self.PrivateKey);
    field("lp_league", self.League);
    field("lp_league_place", self.LeaguePlace);
    field("lp_register", self.RegisterDate);
    field("lp_token", self.Token);
    field("lp_clan_join_token", self.ClanJoinToken);
    field("lp_active_badge", self.ActiveBadge);
    field("lp_networks", self.Networks);
    field("lp_first_day_ts", self.firstDay);
    field("lp_last_day_ts", self.lastDay);
    field("lp_days_score", self.daysScore);
    field("lp_days_spheres", self.daysSpheres);
  }
  int32_t Today() const;  // its place among the days

  int64_t firstDay = -1, lastDay = -1;  // midnights, in Unix seconds
  std::vector<double> daysScore = std::vector<double>(DaysInWeek);
  std::vector<int64_t> daysSpheres = std::vector<int64_t>(DaysInWeek);
};

}  // namespace Tovaru::GameServer
