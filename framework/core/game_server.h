#pragma once
#include "engine/core/task.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameServer {

class LocalPlayer;

// The feature that talks to the game's server, as far as it is about the player himself.
class IGameServer {
 public:
  virtual ~IGameServer() = default;
  virtual bool NoInternetConnection() const = 0;
  virtual bool IsRegistered() const = 0;  // he has made a profile that others see

  virtual engine::Task<AsyncResult> CreatePlayer(LocalPlayer& player) = 0;  // fills in his id and his key
  virtual engine::Task<AsyncResult> UpdatePlayer(const LocalPlayer& player, std::string recalcId,
                                                 std::string updateId, int32_t battlePoints) = 0;
};

}  // namespace Tovaru::GameServer
