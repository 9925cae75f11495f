/*
 * Fills clans and their members from the server's JSON, keeps the member list in order and
 * compares the forms that change a clan. A full answer goes through Clan::FromJson, which hands
 * members and badges to their own readers and raises `updated` at the end. The server's list and a
 * single added user both end in a sort by score and a recount, which tells applicants from
 * members. Members are matched by id, so objects that others hold are refilled rather than
 * replaced.
 */
#include "clans/core/model/clan.h"

#include "clans/core/model/wire.h"
#include "engine/core/text.h"

using engine::Json;

namespace Tovaru::Clans::Model {

using Wire::Take;

// ---- Members ----

UserPtr ClanUser::Read(const Json& data) {
  auto user = std::make_shared<ClanUser>();
  user->FromJson(data);
  return user;
}

void ClanUser::FromJson(const Json& data) {
  if (!data.IsObject()) return;
  Take(data["player_id"], Id);
  Take(data["clan_id"], ClanId);
  Take(data["role"], Role);
  Take(data["last_online_date"], OnlineDate);
  Take(data["date_clan_join"], JoinDate);
  Take(data["score"], Score);
  Take(data["donation_count"], DonationCount);
  Take(data["donations_given"], DonationsGiven);
  Take(data["donations_requested"], DonationsRequested);
  Take(data["accept_pushes"], PushesStatus);
  // Take leaves a missing value alone, so without this reset a member would keep the id of a
  // battle that the answer no longer names.
  BattleId = -1;
  Take(data["battle_id"], BattleId);
  BattleStartScore = Wire::Read<double>(data["battle_start_score"]);
  BattleScore = Wire::Read<double>(data["battle_score"]);
}

void SortById(std::vector<UserPtr>& users) {
  std::stable_sort(users.begin(), users.end(), [](auto& a, auto& b) { return a->Id < b->Id; });
}

void SortByScore(std::vector<UserPtr>& users) {
  std::stable_sort(users.begin(), users.end(), [](auto& a, auto& b) { return a->Score > b->Score; });
}

// "Nearly equal" is no strict order, which the library's sorts insist on.
void SortByBattleScore(std::vector<UserPtr>& users) {
  auto comesBefore = [](const ClanUser& a, const ClanUser& b) {
    // 10.0000 and 10.0005 count as equal and go by id; 10 and 10.002 go by score.
    return std::abs(a.BattleScore - b.BattleScore) < 0.001 ? a.Id < b.Id : a.BattleScore > b.BattleScore;
  };
  // An insertion sort that only swaps neighbours: it ends whatever the comparison says, but its
  // cost grows with the square of the list.
  for (size_t next = 1; next < users.size(); ++next) {
    for (size_t at = next; at > 0 && comesBefore(*users[at], *users[at - 1]); --at)
      std::swap(users[at], users[at - 1]);
  }
}

// ---- The clan ----

ClanPtr Clan::Read(const Json& data) {
  auto clan = std::make_shared<Clan>();
  clan->FromJson(data);
  return clan;
}

int32_t Clan::GetUserPlace(const std::string& id) const {
  // Applicants stand in the same list and count too, so one with a higher score pushes a member a
  // place down.
  const auto at = std::find_if(users.begin(), users.end(), [&](auto& user) { return user->Id == id; });
  return at == users.end() ? -1 : int32_t(at - users.begin()) + 1;
}

UserPtr Clan::GetUser(const std::string& id) const {
  const int32_t place = GetUserPlace(id);
  return place > 0 ? users[size_t(place - 1)] : nullptr;
}

ClanRole Clan::GetUserClanRole(const std::string& id) const {
  const UserPtr user = GetUser(id);
  // None may mean an applicant or a stranger; GetUser tells them apart.
  return user ? user->Role : ClanRole::None;
}

void Clan::FromJson(const Json& data, const Json& badgesData) {
  Take(data["id"], Id);
  Take(data["title"], Title);
  Take(data["description"], Description);
  Take(data["amount_users"], Amount);
  Take(data["max_users"], Capacity);
  Take(data["is_public"], IsPublic);
  Take(data["score"], Score);
  Take(data["place"], WorldPlace);
  Take(data["old_place"], OldPlace);
  Take(data["local_place"], LocalPlace);
  Take(data["created"], CreateUtcDate);
  Take(data["join_requirement"], JoinRequirement);
  Take(data["country"], Country);
  Take(data["tag"], Tag);
  IsDeleted = Wire::Flag(data["is_deleted"]);
  Take(data["icon"], Icon);
  // If members come along, their recount replaces the Amount taken above. It may also raise the
  // event for join requests while perks and badges are still the old ones.
  ReadMembers(data["clan_members"]);
  Take(data["perks"], perks);
  ReadBadges(badgesData);
  updated.Raise();
}

// Touches only the values of the period's top; Score and WorldPlace stay, and no event is raised.
void Clan::FromTopJson(const Json& entry) {
  Take(entry["clan_id"], Id);
  Take(entry["score"], TimeTopScore);
  Take(entry["place"], TimeTopPlace);
}

void Clan::ReadMembers(const Json& data) {
  // Without a list the members stay; an empty list removes them all.
  if (!Wire::IsCollection(data)) return;
  std::vector<UserPtr> listed;
  for (const Json* entry : Wire::Children(data)) {
    if (!entry->IsObject()) continue;
    // Looks in the old list, which must therefore stay whole until the loop is done.
    UserPtr known = GetUser((*entry)["player_id"].AsText());
    listed.push_back(known ? std::move(known) : std::make_shared<ClanUser>());
    listed.back()->FromJson(*entry);
  }
  SortByScore(listed);
  users = std::move(listed);
  RecalculateJoinRequests();
}

void Clan::ReadBadges(const Json& data) {
  if (!Wire::IsCollection(data)) return;
  badges.clear();
  for (const Json* entry : Wire::Children(data)) {
    GameCore::Adapters::ClanBadge badge;
    Take((*entry)["badge_id"], badge.Id);
    Take((*entry)["level"], badge.Level);
    // A badge of level 0 is left out.
    if (badge.Level != 0) badges.push_back(std::move(badge));
  }
}

void Clan::AddClanUser(UserPtr user) {
  // Compares objects, not ids: the same object is left in place, while another one with his id
  // takes over below.
  if (!user || user->ClanId != Id || GetUser(user->Id) == user) return;
  std::erase_if(users, [&](auto& each) { return each->Id == user->Id; });
  users.push_back(std::move(user));
  SortByScore(users);
  RecalculateJoinRequests();
}

void Clan::RemoveUser(const std::string& id) {
  std::erase_if(users, [&](auto& user) { return user->Id == id; });
  RecalculateJoinRequests();
}

void Clan::RecalculateJoinRequests() {
  const auto count = int32_t(
      std::count_if(users.begin(), users.end(), [](auto& user) { return !IsClanMember(user->Role); }));
  // Of 10 users with 3 applicants, Amount becomes 7. The event is raised only if the count of
  // applicants was not 3 before.
  Amount = int32_t(users.size()) - count;
  if (std::exchange(joinRequests, count) != count) joinRequestsChanged.Raise();
}

// ---- Forms ----

ClanEdit::ClanEdit(std::string adminId, const Clan* clan) : adminId(std::move(adminId)) {
  if (!clan) return;
  Title = clan->Title;
  Description = clan->Description;
  Icon = clan->Icon;
  Country = clan->Country;
  JoinRequirement = clan->JoinRequirement;
  IsPublic = clan->IsPublic;
}

// The admin's id is left out, and a missing description equals an empty one.
bool operator==(const ClanEdit& a, const ClanEdit& b) {
  return a.Title == b.Title && a.Description.value_or("") == b.Description.value_or("") &&
         a.Country == b.Country && a.Icon == b.Icon && a.IsPublic == b.IsPublic &&
         std::abs(a.JoinRequirement - b.JoinRequirement) <= 0.001f;
}

// At least three UTF-16 units, the "#" of a tag included: "ab" is too short, "#ab" will do.
bool ClanSearch::CanSearch() const { return engine::Utf16Length(search) > 2; }

}  // namespace Tovaru::Clans::Model
