#pragma once
#include "foundation/assets/icons.h"
#include "framework/backend/game_server/server_player.h"

namespace Tovaru::GameCore::Adapters {
class IGameAdapter;
}

namespace Tovaru::GameServer {

// A player as screens see him. A view may keep it, and read it again after it has been refreshed.
class IPlayerProfile {
 public:
  virtual ~IPlayerProfile() = default;
  virtual std::string Id() const = 0;
  virtual bool IsLocal() const = 0;
  virtual std::string Nickname() const = 0;  // "" for another one who has none, or has not been loaded
  virtual int64_t RegisterDate() const = 0;  // Unix seconds
  virtual double Score() const = 0;
  virtual double WeeklyScore() const = 0;
  virtual std::string Country() const = 0;
  virtual int64_t League() const = 0;
  virtual GameCore::Icon Icon() const = 0;
  virtual int64_t Spheres() const = 0;
  virtual int64_t WeeklySpheres() const = 0;
  virtual std::string ClanJoinToken() const = 0;
  virtual GameCore::Adapters::ActiveBadge ActiveBadge() const = 0;  // without an id: none
  virtual std::vector<GameCore::Adapters::PlayerBadge> UnlockedBadges() const = 0;

  std::string ShownName() const;  // the nickname, or else a made-up one
};

using ProfilePtr = std::shared_ptr<const IPlayerProfile>;

// Asks the game for everything, each time.
class LocalPlayerProfile final : public IPlayerProfile {
 public:
  explicit LocalPlayerProfile(const GameCore::Adapters::IGameAdapter& game) : game(game) {}

  std::string Id() const override;
  bool IsLocal() const override { return true; }
  std::string Nickname() const override;
  int64_t RegisterDate() const override;  // his first start
  double Score() const override;
  double WeeklyScore() const override;
  std::string Country() const override;
  int64_t League() const override;
  GameCore::Icon Icon() const override;
  int64_t Spheres() const override;
  int64_t WeeklySpheres() const override;
  std::string ClanJoinToken() const override;
  GameCore::Adapters::ActiveBadge ActiveBadge() const override;
  std::vector<GameCore::Adapters::PlayerBadge> UnlockedBadges() const override;

 private:
  const GameCore::Adapters::IGameAdapter& game;
};

// Somebody else, as the server last answered him; empty before that.
class PlayerProfile final : public IPlayerProfile {
 public:
  static constexpr int64_t ValidTime = 600;  // seconds

  explicit PlayerProfile(std::string id);

  bool IsValid(int64_t now) const { return lastSyncTime && now - *lastSyncTime <= ValidTime; }
  void Apply(std::shared_ptr<const ServerPlayer> answered, int64_t now);  // ignores none and strangers

  std::string Id() const override { return player->Id; }
  bool IsLocal() const override { return false; }
  std::string Nickname() const override { return player->Nick; }
  int64_t RegisterDate() const override { return player->RegisterDate; }  // -1 while it is empty
  double Score() const override { return player->Score; }
  double WeeklyScore() const override { return player->WeeklyScore; }
  std::string Country() const override { return player->Country; }
  int64_t League() const override { return player->League; }
  GameCore::Icon Icon() const override { return GameCore::ParseIcon(player->Icon, GameCore::kDefaultIcon); }
  int64_t Spheres() const override { return player->Spheres; }
  int64_t WeeklySpheres() const override { return player->WeeklySpheres; }
  std::string ClanJoinToken() const override { return player->ClanJoinToken; }
  GameCore::Adapters::ActiveBadge ActiveBadge() const override { return player->ActiveBadge; }
  std::vector<GameCore::Adapters::PlayerBadge> UnlockedBadges() const override {
    return player->UnlockedBadges;
  }

 private:
  std::shared_ptr<const ServerPlayer> player;
  std::optional<int64_t> lastSyncTime;
};

namespace PlayerValidationHelper {

constexpr const char* DefaultNickname = "CLANS_DEFAULT_NICK";
constexpr const char* ErrorShortNickname = "CLANS_ERROR_SHORT_NICKNAME";
constexpr int32_t NicknameMinLength = 3, NicknameMaxLength = 15;
constexpr int32_t NicknameMaxLengthAlert = 2;  // with no more letters left, the field counts them

std::string DefaultNick();
std::string PlayerIdToTempNick(const std::string& playerId);  // "Player#42"
// The key of what is wrong with it, or "". That it is not too long is up to the field.
std::string GetPlayerNameValidationError(std::string_view nickname);

}  // namespace PlayerValidationHelper

}  // namespace Tovaru::GameServer
