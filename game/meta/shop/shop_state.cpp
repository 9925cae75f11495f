/*
 * Reads and writes the shop's save in two stages. ReadSaveData keeps the raw data, ReadParts later
 * turns it into parts and items, and CreateSaveData lays the current state over the raw data.
 */
#include "game/meta/shop/shop_state.h"

namespace Tovaru::Game {

namespace {
constexpr const char* kShopItems = "shp_itms";
}

ShopState::ShopState(const ShopConfig& config, const HubConfig& hub, const HeroesConfig& heroes,
                     const IBattlePasses* passes, const IRoulette* roulette)
    : config(config),
      keysStorage(hub.keysStorage),
      keysBox(hub.keysBox),
      free(config.freeShopItems),
      status(config),
      battlePasses(passes),
      roulette(roulette),
      temporary(heroes) {}

void ShopState::ReadSaveData(const engine::Json& data) {
  saved = data;
  purchases = engine::Read<ById<PurchaseFlag>>(saved[kShopItems]);
  for (BaseSubState* part : Parts()) KeepSubState(saved, *part);
}

void ShopState::ReadParts(const std::string& playerId) {
  for (BaseSubState* part : Parts()) ReadSubState(saved, *part);
  // A second call would otherwise double the items; pointers from FindItem do not outlive this.
  items.clear();
  for (const ShopItemData& data : config.shopItems) {
    items.emplace_back(data, playerId).SetPurchasedState(purchases[data.id].isPurchased);
  }
}

void ShopState::CreateSaveData(engine::Json& object) {
  // Starting from the raw data keeps the keys that nothing here writes.
  object = saved;
  for (BaseSubState* part : Parts()) SaveSubState(object, *part);
  // Flags of items that the settings lack stay in purchases and are saved again unchanged.
  for (const ShopItem& item : items) purchases[item.Data().id].isPurchased = item.Purchased();
  object.Set(kShopItems, engine::Write(purchases));
}

ShopItem* ShopState::FindItem(int32_t id) {
  auto at = std::find_if(items.begin(), items.end(), [&](auto& each) { return each.Data().id == id; });
  return at == items.end() ? nullptr : &*at;
}

}  // namespace Tovaru::Game
