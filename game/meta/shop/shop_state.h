/*
 * Gathers the shop's purchase flags and its smaller states under one save key. Construction sets
 * the parts up from the settings; ReadSaveData stores the raw data, and ReadParts then fills the
 * parts and builds the items, so the item list is empty before that call. Reading and saving the
 * sub-states both go through Parts().
 */
#pragma once
#include "game/meta/free_rewards/free_info.h"
#include "game/meta/heroes/temporary_heroes.h"
#include "game/meta/roulette/roulette_info.h"
#include "game/meta/shop/battle_passes.h"
#include "game/meta/shop/keys.h"
#include "game/meta/shop/shop_item.h"
#include "game/meta/status/status_info.h"

namespace Tovaru::Game {

// What the shop remembers. Its parts are read when the shop opens, because its items need the player's id;
// until then what was saved stays as it was.
class ShopState final : public BaseState {
 public:
  ShopState(const ShopConfig& config, const HubConfig& hub, const HeroesConfig& heroes,
            const IBattlePasses* passes, const IRoulette* roulette);
  std::string Key() const override { return "str_stt_im"; }
  void ReadParts(const std::string& playerId);

  const ShopConfig& Config() const { return config; }
  std::span<ShopItem> ShopItems() { return items; }
  std::span<const ShopItem> ShopItems() const { return items; }
  ShopItem* FindItem(int32_t id);  // or none

  KeysStorageInfo& KeysStorage() { return keysStorage; }
  KeysBoxInfo& KeysBox() { return keysBox; }
  FreeInfo& Free() { return free; }
  StatusInfo& Status() { return status; }
  const BattlePassInfo& BattlePasses() const { return battlePasses; }
  RouletteInfo& Roulette() { return roulette; }
  HeroRewardsTemporaryInfo& TemporaryHeroes() { return temporary.Heroes(); }

 protected:
  void ReadSaveData(const engine::Json& data) override;
  void CreateSaveData(engine::Json& object) override;

 private:
  struct PurchaseFlag {
    int32_t id = 0;
    bool isPurchased = false;

    static void Fields(auto& self, auto& field) {
      field("id", self.id);
      field("prchd", self.isPurchased);
    }
  };
  // A part missing here is neither read nor saved. The size has to match the list, since a surplus
  // slot would hold a null that the callers dereference.
  std::array<BaseSubState*, 7> Parts() {
    return {&keysStorage, &keysBox, &free, &status, &battlePasses, &roulette, &temporary};
  }

  const ShopConfig& config;
  engine::Json saved;
  KeysStorageInfo keysStorage;
  KeysBoxInfo keysBox;
  FreeInfo free;
  StatusInfo status;
  BattlePassInfo battlePasses;
  RouletteInfo roulette;
  RewardsTemporaryInfo temporary;
  // Each item points into config.shopItems, which must therefore stay in place while the items
  // live.
  std::vector<ShopItem> items;
  ById<PurchaseFlag> purchases;
};

}  // namespace Tovaru::Game
