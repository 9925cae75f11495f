/*
 * Lets a screen fill a reward's cell with an icon and a text and switch its state, without knowing
 * the concrete component behind it.
 */
#pragma once
#include "engine/scene/object.h"
#include "foundation/assets/addressable_sprite.h"

namespace Tovaru::Game {

enum class RewardItemParamState : int32_t { Available = 0, NotAvailable = 1, Invisible = 2 };

// The cell of one reward, on whatever screen.
class IRewardItem {
 public:
  virtual ~IRewardItem() = default;
  virtual engine::Component& SceneComponent() = 0;
  virtual void Init(const AddressableSprites::AddressableSprite& icon, const std::string& text) = 0;
  virtual void SetState(RewardItemParamState state) = 0;
};

}  // namespace Tovaru::Game
