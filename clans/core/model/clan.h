#pragma once
#include "engine/core/event.h"
#include "foundation/adapters/badges.h"
#include "foundation/assets/icons.h"

namespace Tovaru::Clans {

enum class PushType : int32_t { Disabled, Enabled, OnlyAnswers };

namespace Model {

// None is the role of an applicant: he stands in the clan's list, but is no member.
enum class ClanRole : int32_t { None, Member, Moderator, Administrator };

enum class UserStatus : int32_t { InClan, Kicked, Left, NoClan, ClanDisbanded };

constexpr bool IsClanMember(ClanRole role) { return role > ClanRole::None; }
constexpr bool IsModerator(ClanRole role) { return role > ClanRole::Member; }  // the administrator too
constexpr bool IsAdministrator(ClanRole role) { return role == ClanRole::Administrator; }
constexpr ClanRole Promote(ClanRole role) {
  return IsClanMember(role) ? ClanRole::Moderator : ClanRole::Member;
}
constexpr ClanRole Demote(ClanRole role) {
  return role > ClanRole::Moderator ? ClanRole::Moderator : ClanRole::Member;
}

// A member of a clan, or an applicant. His name and picture are in his profile.
class ClanUser {
 public:
  std::string Id, ClanId;
  ClanRole Role = ClanRole::None;
  int64_t OnlineDate = 0, JoinDate = 0;  // Unix seconds
  double Score = 0;
  uint64_t DonationCount = 0;
  int64_t DonationsGiven = 0, DonationsRequested = 0;
  PushType PushesStatus = PushType::Disabled;
  int64_t BattleId = -1;  // the clan battle that the two scores belong to
  double BattleStartScore = 0, BattleScore = 0;

  static std::shared_ptr<ClanUser> Read(const engine::Json& data);
  void FromJson(const engine::Json& data);  // what is absent stays, but for the values of the battle
};
using UserPtr = std::shared_ptr<ClanUser>;

void SortById(std::vector<UserPtr>& users);
void SortByScore(std::vector<UserPtr>& users);        // the highest first; equals keep their order
void SortByBattleScore(std::vector<UserPtr>& users);  // the highest first; nearly equal ones by id

// A perk as a clan has it.
struct GamePerk {
  int64_t id = 0;
  int32_t level = 0;

  static void Fields(auto& self, auto& field) {
    field("perk_id", self.id);
    field("level", self.level);
  }
};

// Screens keep a clan while it is read again: it stays the same object, and so do its members.
class Clan {
 public:
  static constexpr int64_t ValidTime = 120;  // seconds for which a loaded clan counts as fresh

  explicit Clan(std::string id = {}) : Id(std::move(id)) {}
  static std::shared_ptr<Clan> Read(const engine::Json& data);

  std::string Id, Title, Description, Country, Tag;
  GameCore::Icon Icon = GameCore::kDefaultIcon;
  bool IsDeleted = false;
  bool IsPublic = false;  // anybody may join without being accepted
  int32_t Amount = 0, Capacity = 0;
  double Score = 0;
  double JoinRequirement = 0;                            // the score that a player needs
  int64_t WorldPlace = 0, OldPlace = 0, LocalPlace = 0;  // 0: not known
  double TimeTopScore = 0;                               // in the top of a period that it came with
  int64_t TimeTopPlace = 0;
  int64_t CreateUtcDate = 0;

  const std::vector<UserPtr>& Users() const { return users; }  // by score, applicants among them
  const std::vector<GamePerk>& Perks() const { return perks; }
  const std::vector<GameCore::Adapters::ClanBadge>& Badges() const { return badges; }
  int32_t JoinRequests() const { return joinRequests; }
  bool IsRideHigherInTop() const { return OldPlace != 0 && WorldPlace != 0 && WorldPlace < OldPlace; }

  UserPtr GetUser(const std::string& id) const;           // or none
  int32_t GetUserPlace(const std::string& id) const;      // from 1; -1 for a stranger
  ClanRole GetUserClanRole(const std::string& id) const;  // None for a stranger

  const engine::Event<>& OnUpdated() const { return updated; }  // after every FromJson
  const engine::Event<>& OnJoinRequestsCountChanged() const { return joinRequestsChanged; }

  // What is absent stays, but for the icon and IsDeleted.
  void FromJson(const engine::Json& data, const engine::Json& badgesData = {});
  void FromTopJson(const engine::Json& entry);

  // What the server has just agreed to.
  void AddClanUser(UserPtr user);  // in the place of one with his id
  void RemoveUser(const std::string& id);
  void RecalculateJoinRequests();

  void Apply(int64_t now) { lastSyncTime = now; }  // it has been loaded
  bool IsValid(int64_t now) const { return lastSyncTime && now - *lastSyncTime <= ValidTime; }
  void Invalidate() { lastSyncTime.reset(); }

 private:
  void ReadMembers(const engine::Json& data);
  void ReadBadges(const engine::Json& data);

  std::vector<UserPtr> users;
  std::vector<GamePerk> perks;
  std::vector<GameCore::Adapters::ClanBadge> badges;
  int32_t joinRequests = 0;
  std::optional<int64_t> lastSyncTime;
  engine::EventSource<> updated, joinRequestsChanged;
};
using ClanPtr = std::shared_ptr<Clan>;

// The form with which a clan is founded or changed.
struct ClanEdit {
  std::string adminId;  // who fills it in
  std::string Title;
  std::optional<std::string> Description;  // without one, a change keeps the clan's
  GameCore::Icon Icon = GameCore::kDefaultIcon;
  std::string Country;
  double JoinRequirement = 0;
  bool IsPublic = true;

  ClanEdit() = default;
  explicit ClanEdit(std::string adminId, const Clan* clan = nullptr);  // begins with what the clan has

  friend bool operator==(const ClanEdit& a, const ClanEdit& b);  // whoever filled them in

  static void Fields(auto& self, auto& field) {
    field("title", self.Title);
    field("description", self.Description);
    field("icon", self.Icon);
    field("country", self.Country);
    field("join_requirement", self.JoinRequirement);
    field("is_public", self.IsPublic);
  }
};

struct ClanSearch {
  std::string search;   // a part of the title, or "#tag"
  std::string country;  // "" for any
  bool publicOnly = false;
  bool canJoin = false;  // only those whose requirement the player meets

  bool CanSearch() const;  // the text is long enough
  friend bool operator==(const ClanSearch&, const ClanSearch&) = default;
};

}  // namespace Model

using namespace Model;

}  // namespace Tovaru::Clans
