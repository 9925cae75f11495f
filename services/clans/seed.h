#pragma once
#include "engine/data/fields.h"

namespace services {

// The kinds of items in a clan's chat that this server makes or is seeded with.
enum class ChatType : int32_t {
  UserKicked = 302,
  JoinRequest = 303,
  JoinConfirmed = 304,
  ResourceRequest = 305,
  UserPromoted = 309,
  UserDemoted = 310,
  Message = 311,
  UserLeft = 312,
  UserAccepted = 313,
  Administration = 314,
  NewLeader = 315,
  Duel = 318,
  Sticker = 319,
  PerkPoints = 320,
  PerkSpent = 321,
  PlayerBadge = 322,
  ClanBadge = 323,
};
engine::NameTable<ChatType> EnumNames(ChatType);

// content/servers/clans.json: the rules of the clan server, and what it holds before the first player comes.
// All times are seconds; "ago" and "after" count from the moment at which the database gets its clans.
struct ClanSeed {
  static ClanSeed Load();

  struct Limits {
    int32_t members = 1;
    int32_t kicksPerDay = 0;
    int32_t giftsPerRequest = 1;  // of one player
    int64_t requestLasts = 0;
    int64_t requestEvery = 0;  // as the games are told, so it does not stand here

    static void Fields(auto& self, auto& field) {
      field("max_users", self.members, {.required = true, .min = 1});
      field("kicks_per_day", self.kicksPerDay, {.required = true, .min = 0});
      field("gifts_per_request", self.giftsPerRequest, {.required = true, .min = 1});
      field("request_lasts", self.requestLasts, {.required = true, .min = 1});
    }
  };

  struct Perks {
    std::vector<int64_t> ids;
    int32_t mostLevel = 0;
    int64_t spheresPerPoint = 1;

    static void Fields(auto& self, auto& field) {
      field("ids", self.ids);
      field("max_level", self.mostLevel, {.required = true, .min = 0});
      field("spheres_for_perk", self.spheresPerPoint, {.required = true, .min = 1});
    }
  };

  struct Versus {
    std::vector<int32_t> pointsScore, pointBonus;  // by point
    int32_t bossPoint = 0;                         // its id, which counts from 1
    int32_t minStars = 0;
    int32_t mostBattleScore = 0;
    int64_t battlePhase = 1, leastResults = 0, mostResults = 0;
    int32_t mostEnergy = 1, buysLeft = 0;
    int64_t energyEvery = 1;
    std::string victoryBadge;
    int32_t victoryBadgeLevels = 0;

    static void Fields(auto& self, auto& field) {
      field("points_score", self.pointsScore, {.required = true});
      field("point_bonus", self.pointBonus, {.required = true});
      field("boss_id", self.bossPoint, {.min = 0});
      field("min_stars", self.minStars, {.min = 0});
      field("max_battle_score", self.mostBattleScore, {.required = true, .min = 0, .max = 100'000});
      field("battle_phase", self.battlePhase, {.required = true, .min = 1});
      field("results_at_least", self.leastResults, {.required = true, .min = 0});
      field("results_at_most", self.mostResults, {.required = true, .min = 0});
      field("max_energy", self.mostEnergy, {.required = true, .min = 1});
      field("energy_every", self.energyEvery, {.required = true, .min = 1});
      field("buys_left", self.buysLeft, {.required = true, .min = 0});
      field("victory_badge", self.victoryBadge, {.required = true});
      field("victory_badge_levels", self.victoryBadgeLevels, {.required = true, .min = 1});
    }
  };

  // What the calendar lists where a player has no maps of his own: one battle phase after the other.
  struct Calendar {
    int64_t firstStart = 0;  // Unix time
    int32_t ended = 0, coming = 0;

    static void Fields(auto& self, auto& field) {
      field("first_start", self.firstStart, {.min = 0});
      field("ended", self.ended, {.min = 0});
      field("coming", self.coming, {.min = 0});
    }
  };

  struct ClanBattle {
    int64_t startsAfter = 0, lasts = 1;
    int32_t personalPrizes = 0;

    static void Fields(auto& self, auto& field) {
      field("starts_after", self.startsAfter);
      field("lasts", self.lasts, {.required = true, .min = 1});
      field("personal_prizes", self.personalPrizes, {.min = 0});
    }
  };

  struct Resource {
    int32_t type = 0;
    int64_t id = 0;
    double value = 0;

    static void Fields(auto& self, auto& field) {
      field("resource_type", self.type);
      field("resource_id", self.id, {.required = true});
      field("value", self.value, {.required = true, .min = 1});
    }
  };

  // What the seeded players do. With a time of 0 they never do it.
  struct Habits {
    using Talk = std::vector<std::string>;                   // each line by somebody else
    using Talks = std::map<std::string, std::vector<Talk>>;  // by country; all others take those of "*"

    int64_t acceptAfter = 0, visitEvery = 0, giveEvery = 0, askEvery = 0, attackEvery = 0;
    int64_t talkEvery = 0, worldTalkEvery = 0;
    int32_t mostVisitors = 0;  // in the clan of a real player
    int32_t mostAttackScore = 0;
    std::vector<Resource> wishes;
    Talks talks, worldTalks;  // in the clans, and in the chat of all

    static void Fields(auto& self, auto& field) {
      field("accept_after", self.acceptAfter, {.min = 0});
      field("visit_every", self.visitEvery, {.min = 0});
      field("max_visitors", self.mostVisitors, {.min = 0});
      field("give_every", self.giveEvery, {.min = 0});
      field("ask_every", self.askEvery, {.min = 0});
      field("ask_for", self.wishes);
      field("talk_every", self.talkEvery, {.min = 0});
      field("talks", self.talks);
      field("world_talk_every", self.worldTalkEvery, {.min = 0});
      field("world_talks", self.worldTalks);
      field("attack_every", self.attackEvery, {.min = 0});
      field("max_attack_score", self.mostAttackScore, {.min = 0});
    }
  };

  struct ChatItem {
    int64_t ago = 0;
    std::string player;
    ChatType type = ChatType::Message;
    engine::Json info = engine::Json::Object();  // as the game receives it
    bool isAnswer = false;                       // to the message before it
    bool isPinned = false;

    static void Fields(auto& self, auto& field) {
      field("ago", self.ago, {.required = true, .min = 0});
      field("player", self.player);
      field("kind", self.type);
      field("info", self.info);
      field("is_answer", self.isAnswer);
      field("is_pinned", self.isPinned);
    }
  };

  struct GlobalItem {
    int64_t ago = 0;
    std::string player, text;
    bool isAdvert = false;  // for his clan

    static void Fields(auto& self, auto& field) {
      field("ago", self.ago, {.required = true, .min = 0});
      field("player", self.player, {.required = true});
      field("text", self.text, {.required = true});
      field("is_advert", self.isAdvert);
    }
  };

  struct Clan {
    std::string title, description, country;
    int32_t icon = 0;
    bool isPublic = true;
    double requirement = 0;
    std::optional<int32_t> capacity;
    int64_t ago = 0;
    std::vector<std::string> members;              // the administrator, a moderator, the others
    int64_t spheres = 0;                           // of each of them
    std::map<std::string, int32_t> perks, badges;  // levels by id
    std::vector<ChatItem> chat;                    // the oldest first

    static void Fields(auto& self, auto& field) {
      field("title", self.title, {.required = true});
      field("description", self.description);
      field("country", self.country, {.required = true});
      field("icon", self.icon, {.min = 0});
      field("is_public", self.isPublic);
      field("join_requirement", self.requirement, {.min = 0});
      field("max_users", self.capacity);
      field("ago", self.ago, {.min = 0});
      field("members", self.members, {.required = true});
      field("spheres", self.spheres, {.min = 0});
      field("perks", self.perks);
      field("badges", self.badges);
      field("chat", self.chat);
    }
  };

  Limits limits;
  Perks perks;
  Versus versus;
  Calendar calendar;
  std::vector<ClanBattle> clanBattles;
  Habits habits;
  std::vector<Clan> clans;
  std::vector<std::string> freePlayers;  // they come to the clans of real players
  std::vector<GlobalItem> globalChat;    // the oldest first

  static void Fields(auto& self, auto& field) {
    field("limits", self.limits, {.required = true});
    field("perks", self.perks, {.required = true});
    field("versus", self.versus, {.required = true});
    field("calendar", self.calendar, {.required = true});
    field("clan_battles", self.clanBattles);
    field("habits", self.habits);
    field("clans", self.clans);
    field("free_players", self.freePlayers);
    field("global_chat", self.globalChat);
  }
};

}  // namespace services
