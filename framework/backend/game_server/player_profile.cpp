/*
 * Answers what screens ask about a player from two sources. The local profile passes its questions
 * on to the game and keeps no copy, so its answers change with the game; the profile of somebody
 * else reads one server record, which Apply swaps as a whole. The helpers at the end make and
 * check nicknames, and ShownName uses them for both kinds.
 */
#include "framework/backend/game_server/player_profile.h"

#include "engine/core/names.h"
#include "engine/core/text.h"
#include "foundation/adapters/game_adapter.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::GameServer {

std::string IPlayerProfile::ShownName() const {
  const std::string nickname = Nickname();
  return nickname.empty() ? PlayerValidationHelper::PlayerIdToTempNick(Id()) : nickname;
}

std::string LocalPlayerProfile::Id() const { return game.PlayerId(); }
std::string LocalPlayerProfile::Nickname() const { return game.Nickname(); }
int64_t LocalPlayerProfile::RegisterDate() const { return game.StartGameDate(); }
double LocalPlayerProfile::Score() const { return game.Score(); }
double LocalPlayerProfile::WeeklyScore() const { return game.WeeklyScore(); }
std::string LocalPlayerProfile::Country() const { return game.Country(); }
int64_t LocalPlayerProfile::League() const { return game.League(); }
int64_t LocalPlayerProfile::Spheres() const { return game.Spheres(); }
int64_t LocalPlayerProfile::WeeklySpheres() const { return game.WeeklySpheres(); }
std::string LocalPlayerProfile::ClanJoinToken() const { return game.ClanJoinToken(); }
GameCore::Adapters::ActiveBadge LocalPlayerProfile::ActiveBadge() const { return game.ActiveBadge(); }

GameCore::Icon LocalPlayerProfile::Icon() const {
  return GameCore::ParseIcon(game.Icon(), GameCore::kDefaultIcon);
}

std::vector<GameCore::Adapters::PlayerBadge> LocalPlayerProfile::UnlockedBadges() const {
  return game.UnlockedBadges();
}

// The record is never null from here on, which the accessors rely on when they read through it
// unchecked.
PlayerProfile::PlayerProfile(std::string id) {
  const auto empty = std::make_shared<ServerPlayer>();
  empty->Id = std::move(id);
  empty->RegisterDate = -1;
  player = empty;
}

// A refused answer leaves the sync time alone too, so it cannot make an old profile count as
// fresh.
void PlayerProfile::Apply(std::shared_ptr<const ServerPlayer> answered, int64_t now) {
  if (!answered || answered->Id != player->Id) return;
  player = std::move(answered);
  lastSyncTime = now;
}

namespace PlayerValidationHelper {

std::string DefaultNick() { return GameCore::Localize(DefaultNickname); }

std::string PlayerIdToTempNick(const std::string& playerId) { return DefaultNick() + "#" + playerId; }

// Length counts UTF-16 units: "ab" has 2 and fails, "abc" has 3 and goes on to IsName. Both faults
// give the same key, still to be localized.
std::string GetPlayerNameValidationError(std::string_view nickname) {
  const bool isLongEnough = engine::Utf16Length(nickname) >= size_t(NicknameMinLength);
  return isLongEnough && engine::IsName(nickname) ? "" : ErrorShortNickname;
}

}  // namespace PlayerValidationHelper

}  // namespace Tovaru::GameServer
