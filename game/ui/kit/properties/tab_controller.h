#pragma once
#include "engine/core/event.h"
#include "game/core/configs/common.h"

namespace Tovaru::Game {

// Some tabs of a sheet that belong together. The page shows one controller at a time.
class ITabController {
 public:
  virtual ~ITabController() = default;
  virtual const std::vector<CurrencyType>& CurrencyTypes() const = 0;  // what its tabs are paid with
  virtual const engine::Event<ITabController&>& OnSelect() const = 0;  // one of its tabs is opened
  virtual void Switch(bool isActive) = 0;
};

}  // namespace Tovaru::Game
