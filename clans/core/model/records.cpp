/*
 * Turns server answers into records where a plain list of fields is not enough: the state decides
 * which members count, relations have to point at a clan that exists, and a top needs its clans
 * built. Each reader starts from defaults and fills in what the answer brings.
 */
#include "clans/core/model/records.h"

#include "clans/core/model/wire.h"

using engine::Json;

namespace Tovaru::Clans::Model {

ClanUserAnswer ClanUserAnswer::Read(const Json& response) {
  ClanUserAnswer answer{.status = Wire::Read<UserStatus>(response["state"])};
  // A member that does not belong to the state is ignored even if it was sent. A state without a
  // case keeps its number and leaves the rest at the defaults.
  switch (answer.status) {
    case UserStatus::InClan:
      if (response["clan_user"].IsObject()) answer.user = ClanUser::Read(response["clan_user"]);
      break;
    case UserStatus::Kicked:
    case UserStatus::ClanDisbanded:
      Wire::Take(response["kicked_by"], answer.kickerId);
      Wire::Take(response["clan_icon"], answer.clanIcon);
      [[fallthrough]];
    case UserStatus::Left:
      Wire::Take(response["clan_title"], answer.clanTitle);
      break;
    case UserStatus::NoClan:
      break;
  }
  return answer;
}

PlayersClanDataUnion PlayersClanDataUnion::Read(const Json& response) {
  PlayersClanDataUnion all;
  // Even a broken entry gets a place, because relations count by position in this list.
  for (const Json& clan : response["clans"].AsList()) all.clansData.push_back(Wire::Read<ClanData>(clan));
  for (const auto& [playerId, relation] : response["relations"].AsObject()) {
    const int64_t index = relation.AsLong(-1);
    // The sign is checked before the cast, since -1 as size_t would be huge. Lookups can then use
    // a stored index unchecked.
    if (index >= 0 && size_t(index) < all.clansData.size()) all.indexByPlayerId[playerId] = size_t(index);
  }
  return all;
}

const ClanData* PlayersClanDataUnion::GetClanDataByPlayerId(const std::string& playerId) const {
  const auto at = indexByPlayerId.find(playerId);
  // The pointer leads into this object's own vector and must not outlive it.
  return at == indexByPlayerId.end() ? nullptr : &clansData[at->second];
}

TopResponse TopResponse::Read(const Json& response) {
  TopResponse top;
  if (response["user_clan"].IsObject()) top.UserClan = Clan::Read(response["user_clan"]);
  for (const Json* clan : Wire::Children(response["clans"])) {
    if (clan->IsObject()) top.Clans.push_back(Clan::Read(*clan));
  }
  if (response["country_top"].IsList()) Wire::Take(response["country_top"], top.countries.emplace());
  return top;
}

TopResponse TopResponse::ReadTimeTop(const Json& response, const std::string& playerClanId) {
  TopResponse top;
  for (const Json* entry : Wire::Children(response["top"])) {
    if (entry->IsObject()) top.Clans.emplace_back(std::make_shared<Clan>())->FromTopJson(*entry);
  }
  if (!playerClanId.empty()) {
    // The period's answer gives only a place for the player's clan, so the clan is made from its
    // id.
    top.UserClan = std::make_shared<Clan>(playerClanId);
    Wire::Take(response["place"], top.UserClan->TimeTopPlace);
  }
  return top;
}

}  // namespace Tovaru::Clans::Model
