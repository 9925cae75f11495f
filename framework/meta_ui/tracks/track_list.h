#pragma once
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"

namespace Tovaru::GameCore::Features::Tracks {

// The stages or days, in the scroll view on its object: down from the top, or from left to right. Their cards
// tilt with its speed. All items exist at all times, but what they hold is switched off while they are out
// of sight, so that a long list costs no more to scroll than a short one.
class TrackList final : public engine::Component {
 public:
  // An item out of the template. It keeps all that it shows below its one child.
  engine::Object& AddItem();
  void SetToRotate(bool on) { canRotate = on; }

  // Lengths along the list, from its beginning; right after a layout pass.
  bool IsUpright() const;
  float Along(engine::Vec2 size) const { return IsUpright() ? size.y : size.x; }
  float ViewLength() const;
  float ScrollRange() const;  // below 0 when it does not fill its view
  float CentreOf(const engine::Object& item) const;
  void ScrollTo(float offset, float seconds) const;  // no further than its ends

  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("itemTemplate", self.itemTemplate, {.required = true});
  }

 private:
  struct Item {
    engine::Ref<engine::Object> object;
    std::vector<engine::Ref<engine::Object>> cards;
  };

  engine::ui::ScrollView& View() const { return GetObject().Get<engine::ui::ScrollView>(); }
  float Offset() const;
  void ShowItemsInSight() const;
  void TiltWithSpeed();
  void Tilt(float degrees) const;

  std::string itemTemplate;
  std::vector<Item> items;
  bool canRotate = true;
  float velocity = 0;
  std::optional<float> previousPosition;
  engine::Tween settling;
};

// A bar that fills up the first time, and jumps afterwards.
class FillingBar {
 public:
  void Fill(engine::ui::Slider& bar, float share, float firstSeconds);

 private:
  engine::Tween filling;
  bool wasFilled = false;
};

}  // namespace Tovaru::GameCore::Features::Tracks
