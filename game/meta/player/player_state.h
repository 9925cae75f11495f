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
  GameCore::Deals& Deals() { return deals; }        // with the game's server

  // He has another one at each server on which he has played.
  struct Account {
    std::string id, privateKey;  // never to be logged
    engine::Json kept, deals;    // of the save, for his return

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
};

}  // namespace Tovaru::Game
