#pragma once
#include "engine/scene/object.h"
#include "game/api/names.h"

namespace Tovaru::Game {

// A button of the battle screen that follows an entity over the field.
class IClickTarget {
 public:
  virtual ~IClickTarget() = default;
  virtual engine::Component& SceneComponent() = 0;
  virtual const engine::Event<>& OnClick() const = 0;
  virtual void UpdateCanvasPosition(Vec3 worldPosition) = 0;
  virtual void InjectPlay(Entity entity) = 0;  // a tap puts ClickTag on it and on its invoker
  virtual void ReleaseAsset() = 0;
};

// Hands those buttons out. It is in "core" for as long as the battle screen is open.
class IClickTargetContainer {
 public:
  virtual ~IClickTargetContainer() = default;
  virtual IClickTarget* CreateClickTarget(Entity entity) = 0;  // of its CreateTargetUIView; or none
  virtual void ReleaseItem(IClickTarget& target) = 0;          // also takes one that has been given back
};

namespace Components {
struct CreateTargetUIView {  // the wish for such a button
  engine::Ref<IClickTarget> pattern;
};
}  // namespace Components

}  // namespace Tovaru::Game
