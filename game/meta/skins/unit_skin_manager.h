#pragma once
#include "game/meta/currencies/purchase.h"
#include "game/meta/skins/meta_player_state.h"

namespace Tovaru::Game {

class MetaCurrencyManager;

// Sells and grants skins, and puts them on. Whether the player may wear one is asked by the screens, of the
// Invoker.
class UnitSkinManager {
 public:
  explicit UnitSkinManager(MetaPlayerState& player);  // puts on again what was worn last
  InvokerMethodsSkinState& Invoker() const { return player.Invoker(); }

  void ExecuteMethod(std::string commandId);  // takes off what is worn, unless the id is unknown
  PurchaseCheck CheckBuySkin(const std::string& commandId) const;
  bool BuySkin(const std::string& commandId);  // for the game's money
  bool TryPay(const std::string& commandId);   // as a reward; false for an unknown id

  const engine::Event<const std::string&>& OnUpdateSkin() const { return updated; }
  const engine::Event<const std::string&>& OnPaySkin() const { return paid; }

 private:
  MetaPlayerState& player;
  LazyInject<MetaCurrencyManager> money;
  engine::EventSource<const std::string&> updated, paid;
};

}  // namespace Tovaru::Game
