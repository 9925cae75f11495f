#pragma once
#include "clans/core/clan_core.h"

namespace Tovaru::GameServer {
class IPlayerProfile;
}

namespace Tovaru::Clans {

struct PingAvailability {
  bool Available = false;
  std::optional<int64_t> TimeLeft;  // seconds, while he has to wait; none when it cannot be done at all

  friend bool operator==(const PingAvailability&, const PingAvailability&) = default;
};

// A member nudges another one of his clan. For each of them he then has to wait a while.
class PingManager final : public ClanModule {
 public:
  explicit PingManager(ClanCore& core) : core(core) {}

  PingAvailability CanPingPlayer(const std::string& playerId, const Clan* clan) const;
  Outcome PingPlayer(const GameServer::IPlayerProfile& profile, const Clan* clan);

  std::string SaveKey() const override { return "pngs"; }
  engine::Json ToJson() const override;
  void FromJson(const engine::Json& section) override;

 private:
  int64_t TimeLeft(int64_t pingTime) const;
  Outcome Send(PingToSend ping);

  ClanCore& core;
  std::map<std::string, int64_t> pingTimes;  // by player, in the game's total time
};

}  // namespace Tovaru::Clans
