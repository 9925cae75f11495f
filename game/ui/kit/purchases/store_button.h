#pragma once
#include "engine/core/event.h"

namespace Tovaru::Game {

class ShopItem;

// A component that sells an item of the shop for real money.
class IStoreButton {
 public:
  virtual ~IStoreButton() = default;
  // Until the subscription ends. The call comes after each purchase that has gone through.
  [[nodiscard]] virtual engine::Subscription Sell(ShopItem& item, std::function<void()> onSuccess) = 0;
};

}  // namespace Tovaru::Game
