#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/core/configs/common.h"

namespace Tovaru::Game {

enum class LocationSwipeDirection : int32_t { Right = 0, Left = 1 };  // to the next one, to the one before

// Turns a drag across the page into a step.
class LocationSwipeContainer final : public engine::Component, public engine::ui::IDrag {
 public:
  void SetInteractable(bool on) { interactable = on; }
  const engine::Event<LocationSwipeDirection>& OnSuccess() const { return succeeded; }
  const engine::Event<float>& OnProgress() const { return progressed; }  // from 1 on it is a swipe

  void OnBeginDrag(const engine::ui::PointerEvent&) override {}
  void OnDrag(const engine::ui::PointerEvent& event) override;
  void OnEndDrag(const engine::ui::PointerEvent& event) override;

  static void Fields(auto& self, auto& field) { field("swipeDistance", self.swipeDistance, {.min = 1}); }

 private:
  float GetSwipeDistance(const engine::ui::PointerEvent& event);  // above 0: the finger went left

  float swipeDistance = 120;  // units of the canvas
  bool interactable = true;
  engine::EventSource<LocationSwipeDirection> succeeded;
  engine::EventSource<float> progressed;
};

struct ChestViewParams {
  engine::Asset<engine::Sprite> sprite;
  ChestTier tier{};

  static void Fields(auto& self, auto& field) {
    field("sprite", self.sprite, {.required = true});
    field("tier", self.tier, {.required = true});
  }
};

// The chest at the end of a location. It draws more attention once the player has come near.
class LocationChestContainer final : public engine::Component {
 public:
  void Init(ChestTier tier);
  void SetWaveProgress(float progress) const;
  void SetContainersStates(bool isShown) const;

  static void Fields(auto& self, auto& field) {
    field("near", self.tipsContainer);
    field("far", self.chestContainer);
    field("changeStateProgress", self.changeStateProgress, {.min = 0, .max = 1});
    field("chestIcons", self.chestIcons);
    field("chestParams", self.chestParams);
  }

 private:
  engine::Ref<engine::Object> tipsContainer, chestContainer;
  float changeStateProgress = 0;
  std::vector<engine::Ref<engine::ui::Image>> chestIcons;
  std::vector<ChestViewParams> chestParams;
  ChestTier currentTier{};
};

// How many chests wait, when it is more than one.
class ChestNotificationContainer final : public engine::Component {
 public:
  void SetCount(int32_t count) const;

  static void Fields(auto& self, auto& field) { field("text", self.text); }

 private:
  engine::Ref<engine::ui::Label> text;
};

}  // namespace Tovaru::Game
