#pragma once
#include <set>

#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer.h"

namespace Tovaru::Clans {

// "clans/widgets/photo": shows its picture over everything. A pinch, the wheel or a double tap zooms; a
// single tap, a swipe, a pinch to small or the back key closes it. Its object has a group, a pinch and a
// scroll view.
class PhotoController final : public engine::ui::RectComponent,
                              public engine::ui::IPointerDown,
                              public engine::ui::IPointerUp,
                              public engine::ui::IPointerClick,
                              public engine::ui::IDrag {
 public:
  void Show();
  void Close();

  void OnStarted() override;
  void OnPointerDown(const engine::ui::PointerEvent& event) override;
  void OnPointerUp(const engine::ui::PointerEvent& event) override;
  void OnPointerClick(const engine::ui::PointerEvent&) override;
  void OnBeginDrag(const engine::ui::PointerEvent&) override {}
  void OnDrag(const engine::ui::PointerEvent& event) override;
  void OnEndDrag(const engine::ui::PointerEvent&) override {}

  static void Fields(auto& self, auto& field) {
    field("background", self.background);
    field("image", self.image);
  }

 private:
  engine::Object& Picture() const { return image->GetObject(); }
  float Zoom() const { return Picture().Scale().x; }
  bool IsFitted() const { return std::abs(Zoom() - minScale) <= 1e-6f * minScale; }
  void ZoomTo(float scale);
  void OnManualScale(float delta);
  void OnPinchEnded();
  void StopTweens();

  engine::Ref<engine::ui::Image> background, image;
  std::set<int> pointers;
  float minScale = 1;  // at which it fits
  bool dragged = false, closeBlocked = false, closesOnRelease = false;
  int32_t clickCount = 0;
  engine::Tween singleTap;
  engine::Subscription backKey;
};

}  // namespace Tovaru::Clans
