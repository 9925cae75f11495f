/*
 * Declares the buttons that lie over the field and the layer that lends them out. The layer keeps
 * a pool per pattern and a list of what is in use, while a button knows its entity and listens for
 * its own clicks. Both can name a button for the tutorial to point at.
 */
#pragma once
#include "foundation/base/object_pool.h"
#include "game/api/click_target.h"
#include "game/battle/ui/field/field_layer.h"
#include "game/meta/tutorial/tutorial_manager.h"
#include "game/ui/kit/basics/tutorial_target.h"
#include "game/ui/kit/basics/ui_button.h"

namespace Tovaru::Game {

// A button over something on the field that can be tapped.
class ClickTarget final : public FieldLayer, public IClickTarget, public ITutorialTarget {
 public:
  engine::Component& SceneComponent() override { return *this; }
  const engine::Event<>& OnClick() const override { return button->OnClick(); }
  void UpdateCanvasPosition(Vec3 worldPosition) override { PlaceOver(GetObject(), worldPosition); }
  void InjectPlay(Entity next) override;
  void ReleaseAsset() override;  // its entity ends
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override {
    return key == TutorialTriggerKey::TapDogMops ? button.Get() : nullptr;
  }

  static void Fields(auto& self, auto& field) { field("button", self.button); }

 private:
  void TellEntity() const;

  engine::Ref<UIButton> button;
  Entity entity;
  // Replaced whenever the button is bound anew and ended on release, so an idle button tells no
  // entity.
  engine::Subscription clicks;
  LazyInject<TutorialManager> tutorial;
};

// The layer of all buttons that lie over the field.
class ClickTargetContainer final : public engine::Component,
                                   public IClickTargetContainer,
                                   public ITutorialTarget {
 public:
  void Init();  // takes all buttons back
  IClickTarget* CreateClickTarget(Entity entity) override;
  void ReleaseItem(IClickTarget& target) override;
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

 private:
  using Pool = ObjectPool<engine::Object>;
  // A button in use, with the pool it must go back to.
  struct HandedOut {
    engine::Ref<engine::Object> button;
    Pool* pool = nullptr;
  };
  Pool& PoolOf(engine::Object& pattern);
  static void TakeBack(const HandedOut& item);

  // HandedOut keeps pointers to these pools. They stay valid as patterns are added, because
  // std::map does not move its elements; a vector would.
  std::map<const engine::Object*, Pool> pools;
  std::vector<HandedOut> spawnedItems;
  engine::Subscription offer;
};

}  // namespace Tovaru::Game
