/*
 * A shop item is turned into the JSON object that describes it to the store.
 */
#include "game/core/configs/shop_config.h"

#include "engine/core/format.h"

namespace Tovaru::Game {

engine::Json ShopItemData::StoreDescription() const {
  return engine::Json::Object({{"id", id},
                               {"name", name},
                               {"product_type", productType},
                               {"equivalent", equivalent},
                               {"default_price", engine::Format("${0}", defaultPrice)},
                               {"iap", iap},
                               {"iap_ios", iosIap},
                               {"iap_android", androidIap}});
}

}  // namespace Tovaru::Game
