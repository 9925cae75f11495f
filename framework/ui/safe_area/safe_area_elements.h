#pragma once
#include "engine/core/reactive.h"
#include "framework/ui/safe_area/safe_area.h"

// What a SafeAreaElement can do to keep clear of what is hidden. The negative ones let something reach below
// it, as backgrounds do.
namespace Tovaru::SafeArea {

enum class SafeAreaSide : int32_t { Left = 1, Right = 2, Top = 4, Bottom = 8 };
inline engine::NameTable<SafeAreaSide> EnumNames(SafeAreaSide) {
  return {{"left", SafeAreaSide::Left},
          {"right", SafeAreaSide::Right},
          {"top", SafeAreaSide::Top},
          {"bottom", SafeAreaSide::Bottom}};
}

// Heeds only some edges of the screen:  "sides": ["top", "left"]
class SafeAreaSidesElement : public SafeAreaElement {
 public:
  static void Fields(auto& self, auto& field) {
    SafeAreaElement::Fields(self, field);
    field("sides", self.sides, {.required = true});
  }

 protected:
  struct Insets {
    float top = 0, bottom = 0, left = 0, right = 0;  // 0 where a side is not heeded
  };
  explicit SafeAreaSidesElement(float sign) : sign(sign) {}
  Insets Chosen() const;

 private:
  float sign;
  std::vector<SafeAreaSide> sides;
};

// Adds the safe area's distance to the padding of the layout beside it.
struct SafeAreaLayoutGroup : SafeAreaSidesElement {
  explicit SafeAreaLayoutGroup(float sign = 1) : SafeAreaSidesElement(sign) {}
  void UpdatePaddings() override;
};
// Takes the safe area's distance off the padding, so that a list reaches the screen's edge again.
struct SafeAreaNegativeLayoutGroup final : SafeAreaLayoutGroup {
  SafeAreaNegativeLayoutGroup() : SafeAreaLayoutGroup(-1) {}
};

// Moves its edges in by the safe area's distance.
struct SafeAreaOffset : SafeAreaSidesElement {
  explicit SafeAreaOffset(float sign = 1) : SafeAreaSidesElement(sign) {}
  void UpdatePaddings() override;
};
// Moves its edges out by the safe area's distance, so that it reaches the screen's edge again.
struct SafeAreaNegativeOffset final : SafeAreaOffset {
  SafeAreaNegativeOffset() : SafeAreaOffset(-1) {}
};

// Moves in by the safe area's distance.
struct SafeAreaPos : SafeAreaSidesElement {
  explicit SafeAreaPos(float sign = 1) : SafeAreaSidesElement(sign) {}
  void UpdatePaddings() override;
};
// Moves out by the safe area's distance.
struct SafeAreaNegativePos final : SafeAreaPos {
  SafeAreaNegativePos() : SafeAreaPos(-1) {}
};

// Grows by the safe area's distance.
struct SafeAreaSize final : SafeAreaSidesElement {
  SafeAreaSize() : SafeAreaSidesElement(1) {}
  void UpdatePaddings() override;
};

// The least size that the layout element beside it asks for.
struct SafeAreaLayoutElementSize final : SafeAreaSidesElement {
  SafeAreaLayoutElementSize() : SafeAreaSidesElement(1) {}
  void UpdatePaddings() override;
};

// Draws the particles beside it as large as the interface of its key, whatever canvas they are on.
struct UIParticleScale final : SafeAreaElement {
  void UpdatePaddings() override;
};

// Makes room at the bottom by showing the whole element smaller. What it holds keeps its proportions.
class BottomSafeAreaOffsetWithScale final : public SafeAreaElement {
 public:
  // By how much the content was laid out larger than it is shown; none until that is known.
  const engine::Observable<std::optional<float>>& Scale() const { return scale; }

  void UpdatePaddings() override { changeScale = false; }
  void OnLateFrame() override;

 private:
  bool changeScale = true;  // done, or not yet wanted
  engine::Property<std::optional<float>> scale;
};

// Lets something below such an element reach the bottom of the screen again.
class BottomSafeAreaNegativeOffsetWithScale final : public SafeAreaElement {
 public:
  void UpdatePaddings() override;

 private:
  void Lower(float scale);
  engine::Subscription waiting;
};

// The same for something that keeps its size.
struct BottomSafeAreaNegativePosWithScale final : SafeAreaElement {
  void UpdatePaddings() override;
};

void DeclareSafeArea();

}  // namespace Tovaru::SafeArea
