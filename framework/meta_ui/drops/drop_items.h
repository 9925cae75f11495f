#pragma once
#include <deque>

#include "engine/camera/camera.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"

// What the game brings to the drop system: requests, the icons for them, and the places that they fly to.
namespace Tovaru::GameCore::Features::Drops {

class DropItemSystem;

// One burst of icons.
struct DropItemData {
  static constexpr float kConfiguredPause = -1;

  virtual ~DropItemData() = default;
  virtual int32_t RandomItemsCount() const;

  std::string dropTag;
  engine::Vec3 globalPos;
  int32_t minItemsCount = 1, maxItemsCount = 1;  // the maximum itself is never drawn, unless both are equal
  engine::Ref<engine::Camera> targetCamera;      // that shows the place; none for one in the interface
  float separationRadius = 0;                    // 0: the configured one
  float pauseBetweenItems = kConfiguredPause;
};

struct AnimationSettings {
  float appearTime = 0, appearPause = 0;
  engine::Vec2 startOffsetPos;
  float waitNextPauseTime = 0, disappearTime = 0, halfAppearTime = 0, alphaDisappearTime = 0;
};

// One icon. It pops out, sinks a little, and darts to its receiver.
struct DropItemView {
  virtual ~DropItemView() = default;
  virtual engine::Tween MoveAnimationSequence(const AnimationSettings& settings, float waitDelta,
                                              engine::Vec2 goal);
  virtual engine::Tween ScaleAnimationSequence(const AnimationSettings& settings,
                                               const DropItemData& request);
  virtual engine::Tween AlphaAnimationSequence(const AnimationSettings& settings,
                                               const DropItemData& request);

  engine::Ref<engine::Object> object;
  engine::Ref<engine::ui::Image> mainImage;
  engine::Ref<engine::ui::Group> canvasGroup;
};
using DropViewPtr = std::shared_ptr<DropItemView>;

// Receivers and builders are known to the system from when they are first seen.
class DropSystemMember : public engine::Component {
 public:
  virtual const std::string& DropTag() const = 0;

  void OnActivated() override;
  void OnDeactivated() override;

  static void Fields(auto& self, auto& field) {
    field("unregisterOnDisable", self.unregisterOnDisable);
    field("autoregister", self.autoregister);
  }

 protected:
  virtual void Register(DropItemSystem& system, bool on) = 0;

 private:
  bool unregisterOnDisable = false, autoregister = true;
  bool registered = false;
};

class DropItemReceiver : public DropSystemMember {
 public:
  virtual bool TypeEquals(const DropItemData& request) const = 0;  // whether it wants this burst
  engine::Camera* TargetCamera() const { return targetCamera.Get(); }

  const engine::Event<>& OnItemDelivered() const { return delivered; }  // for each icon
  void ItemDelivered() { delivered.Raise(); }

  static void Fields(auto& self, auto& field) {
    DropSystemMember::Fields(self, field);
    field("targetCamera", self.targetCamera, {.optional = true});
  }

 private:
  void Register(DropItemSystem& system, bool on) final;

  engine::Ref<engine::Camera> targetCamera;  // that shows it; none for one in the interface
  engine::EventSource<> delivered;
};

// Makes the icons of one tag and keeps those that have landed.
class DropItemViewBuilder : public DropSystemMember {
 public:
  virtual engine::Object& Parent() const = 0;  // unless the caller names another
  virtual DropViewPtr TakeItem(const DropItemData& request, engine::Object& parent) = 0;  // or none
  void AddItem(DropViewPtr view) { viewPool.push_back(std::move(view)); }

 protected:
  // The view that has rested longest, or a new one, with this picture at this length of its longer side.
  DropViewPtr TakeIcon(const engine::Asset<engine::Sprite>& icon, engine::Object& parent, float size);

 private:
  void Register(DropItemSystem& system, bool on) final;

  std::deque<DropViewPtr> viewPool;
};

// Lets its object pulse at each landing.
class DropReceiveScaleFx final : public engine::Component {
 public:
  DropReceiveScaleFx() = default;
  explicit DropReceiveScaleFx(DropItemReceiver& receiver) : receiver(&receiver) {}

  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    field("receiver", self.receiver, {.optional = true});
    field("animScale", self.animScale);
    field("animTime", self.animTime, {.min = 0});
  }

 private:
  engine::Ref<DropItemReceiver> receiver;
  engine::Vec3 animScale{1.1f, 1.1f, 1};
  float animTime = 0.2f;
  engine::Tween pulse;
};

}  // namespace Tovaru::GameCore::Features::Drops
