#pragma once
#include "foundation/assets/addressable_sprite.h"

namespace Tovaru::GameCore::Features::BattlePass {

// The pictures in which the game dresses a pass.
class IBattlePassMainViewConfig {
 public:
  using Picture = AddressableSprites::AddressableSprite;

  virtual ~IBattlePassMainViewConfig() = default;
  virtual const Picture& PointsIcon() const = 0;
  virtual const Picture& GameIcon() const = 0;  // its emblem
  virtual const Picture& PaidGameIcon() const = 0;
  virtual const Picture& Background() const = 0;
};

}  // namespace Tovaru::GameCore::Features::BattlePass
