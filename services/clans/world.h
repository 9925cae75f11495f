#pragma once
#include "services/clans/seed.h"
#include "services/players/game_server.h"

// What the files of the clan server share.
namespace services::clans {

// The codes that the game's screens react to.
constexpr int64_t kNotInChat = 9, kKickLimit = 9, kUnknownRequest = 9;
constexpr int64_t kClanIsFull = 10, kRequestIsOver = 12, kGiftLimit = 13, kNotInClan = 99;

constexpr int64_t kPageSize = 20;

enum class Role : int32_t { Applicant, Member, Moderator, Administrator };

struct Member {
  std::string id;
  int64_t clan = 0;  // 0 for a player who is in none and has applied to none
  Role role = Role::Applicant;

  bool Is(Role least) const { return clan != 0 && role >= least; }
  // These refuse the request unless he has that role, in his clan or in the one that is named.
  void Need(Role least, int64_t code = kForbidden) const;
  void NeedIn(int64_t named, Role least, int64_t code = kForbidden) const;
};

// What a command works with.
struct World {
  Database& db;
  Players& players;
  engine::Random& chance;
  const ClanSeed& seed;
  int64_t now;

  Member MemberOf(const std::string& playerId) const;
  // The same for a player who asks: he must exist, and his clan and the global chat have lived up to now.
  Member Arrive(const std::string& playerId) const;
  int64_t NeedClan(const Request& request, std::string_view field) const;  // one that is not disbanded
};

// Adds commands under "/clans", and hands each its World.
class Commands {
 public:
  using Command = Json (*)(const World&, const Request&);
  using PlayerCommand = Json (*)(const World&, const Request&, const Member& sender);

  Commands(Server& server, Database& db, std::shared_ptr<const ClanSeed> seed);

  void Open(const std::string& path, Command command);
  void Signed(const std::string& path, Area::FieldNames fields, Command command);
  void FromPlayer(const std::string& path, PlayerCommand command);  // "player_id" sends and is signed
  void FromPlayer(const std::string& path, const std::string& sender, Area::FieldNames fields,
                  PlayerCommand command);
  // "player_id" is signed, and with his private key when he also stands in the field `asker`.
  void AboutPlayer(const std::string& path, const std::string& asker, Command command);

 private:
  Server& server;
  std::function<std::string(const Signature&)> signedText;
  std::function<World()> begin;
  Area area;
};

// ---- Fields and answers ----

int64_t PageOffset(const Request& request);
// Not negative, and small enough to add up.
double NeedAmount(const Request& request, std::string_view field);
int64_t NeedWithin(const Request& request, std::string_view field, int64_t least, int64_t most);
std::string NeedText(const Request& request, std::string_view field, size_t most);
std::string CountryIn(const Request& request, std::string_view field);
Json ListIn(const Request& request, std::string_view field);
Json Outcome(bool value, std::string_view key = "successful");

// ---- clans.cpp ----

struct ClanForm {
  std::string title, description, country;
  Json icon;
  bool isPublic = true;
  double requirement = 0;
};
void AddClanKeeping(Commands& commands);
int64_t FoundClan(const World& world, const ClanForm& form, int32_t capacity, int64_t date);
void Disband(const World& world, const Member& administrator);
Json ClanAnswer(const World& world, int64_t clan);  // without its members; null for an unknown one

// ---- members.cpp ----

enum class Status : int32_t { InClan, Kicked, Left, NoClan, Disbanded };
void AddMembers(Commands& commands);
bool HasRoom(const World& world, int64_t clan);
void Enrol(const World& world, const Member& member, double score, int64_t date);
// Into an open clan as a member, into a closed one as an applicant.
void ComeTo(const World& world, int64_t clan, const std::string& playerId, double score, int64_t date);
void Accept(const World& world, const Member& applicant, const std::string& moderatorId, int64_t date);
Json MemberAnswer(const World& world, const std::string& playerId);
Json MembersAnswer(const World& world, int64_t clan);  // the applicants too

// ---- tops.cpp ----

void AddTops(Commands& commands);
void TurnPeriods(const World& world);            // a new day or week begins its top anew
void Recount(const World& world, int64_t clan);  // after members or their scores have changed
void AddGain(const World& world, int64_t clan, double gain);
int64_t PlaceOf(const World& world, int64_t clan, std::string_view period, const std::string& country = "");

// ---- chats.cpp ----

void AddChats(Commands& commands);
int64_t Post(const World& world, int64_t clan, ChatType type, const std::string& playerId, const Json& info,
             int64_t date);
Json MentionOf(const World& world, int64_t clan, int64_t messageId);  // what an answer carries of it
void PostGlobal(const World& world, const std::string& playerId, const std::string& country,
                const std::string& text, int64_t advertisedClan, int64_t date);
void AddUnread(const World& world, const Member& member, int64_t lastGlobalId, Json& mainInfo);

// ---- gifts.cpp ----

void AddGifts(Commands& commands);
int64_t AskFor(const World& world, const Member& asker, const ClanSeed::Resource& wish, int64_t date);
void Give(const World& world, int64_t requestId, const std::string& giverId, double value, int64_t date);
void AddGiftCounts(const World& world, const Member& member, Json& mainInfo);

// ---- perks.cpp ----

void AddPerks(Commands& commands);
Json PerksAnswer(const World& world, int64_t clan);
void SetSpheres(const World& world, const Member& member, int64_t spheres);

// ---- versus.cpp ----

struct Map {
  int64_t id = 0;
  int64_t start = 0, end = 0;  // of the battle phase
  int64_t closes = 0;          // at the latest; then its clans go on to their next maps
  bool isSettled = false;

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("start_time", self.start);
    field("end_time", self.end);
    field("closes", self.closes);
    field("is_settled", self.isSettled);
  }
};
void AddVersus(Commands& commands);
std::optional<Map> FindMap(const World& world, int64_t clan);
Map MapFor(const World& world, int64_t clan);  // a clan without one gets one
void AddStars(const World& world, int64_t map, const Member& member, size_t point, int64_t stars);
int32_t PlaceOn(const World& world, int64_t map, int64_t clan);
void Settle(const World& world, const Map& map);  // its battle phase is over: prizes, and the winner's badge
bool ClaimPrize(const World& world, int64_t map, const std::string& playerId);

// ---- calendar.cpp, clan_battles.cpp ----

void AddCalendar(Commands& commands);
void AddClanBattles(Commands& commands);
void ScoreInClanBattle(const World& world, const Member& member, double before, double after);
void AddBattleScores(const World& world, Json& member);
void AddBattleTimes(const World& world, Json& mainInfo);

// ---- habits.cpp, seed.cpp ----

// Nothing runs between commands. This does what the clock has brought a clan since the last one: the deeds of
// the seeded players, and the end of its map.
void CatchUp(const World& world, int64_t clan);
void TalkToTheWorld(const World& world);  // the same for the global chat
void Plant(const World& world);           // the seed, into a database without clans

}  // namespace services::clans
