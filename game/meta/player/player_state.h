#pragma once
#include "framework/backend/game_server/local_player.h"
#include "framework/save/deals.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

// The player's record for the game's server, and the day on which he began.
class PlayerState final : public BaseState, public GameServer::LocalPlayer {
 public:
  std::string Key() const override { return "player_state"; }
  bool IsNewPlayer() const { return isNewPlayer; }  // he had no id when this run began
  int64_t StartGameDate() const;                    // Unix seconds

  // ---- Of the game's server. Its deals are read once it has said who he is there ----
  GameCore::Deals& Deals() { return deals; }
  void ReadDeals();
  // Before that: takes those that he has left at another server, and returns these.
  engine::Json ChangeServer(engine::Json left) { return std::exchange(unreadDeals.value(), std::move(left)); }

  // He has one at each server on which he has played.
  struct Account {
    std::string id, privateKey;  // never to be logged
    engine::Json kept, deals;    // what the save holds of that server, for his return

    static void Fields(auto& self, auto& field) {
      field("id", self.id);
      field("privk", self.privateKey);
      field("kept", self.kept);
      field("deals", self.deals);
    }
  };
  std::vector<Account> elsewhere;

 protected:
  void ReadSaveData(const engine::Json& data) override;
  void CreateSaveData(engine::Json& object) override;

 private:
  bool isNewPlayer = true;
  int64_t startGameDate = 0;
  GameCore::Deals deals;
  std::optional<engine::Json> unreadDeals = engine::Json();
};

}  // namespace Tovaru::Game
