#pragma once
#include "game/meta/skins/meta_player_state.h"

namespace Tovaru::Game {

// Grants skins and puts them on. Whether the player may is asked by the screens, of the Invoker.
class UnitSkinManager {
 public:
  explicit UnitSkinManager(MetaPlayerState& player);  // puts on again what was worn last
  InvokerMethodsSkinState& Invoker() const { return player.Invoker(); }

  void ExecuteMethod(std::string commandId);  // takes off what is worn, unless the id is unknown
  // Free is for rewards, and for buttons that have taken the price themselves. False for an unknown id.
  bool TryPay(const std::string& commandId, bool isFree = true);

  const engine::Event<const std::string&>& OnUpdateSkin() const { return updated; }
  const engine::Event<const std::string&>& OnPaySkin() const { return paid; }

 private:
  MetaPlayerState& player;
  engine::EventSource<const std::string&> updated, paid;
};

}  // namespace Tovaru::Game
