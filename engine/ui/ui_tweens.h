#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"

namespace engine::ui {

// Tweens for what the interface is made of; see engine/tween/tween.h for how they are told more.
//
//   Fade(group, 0, 0.15f).OnDone([this] { Close(); });

inline Tween Fade(Group& group, float alpha, float seconds) {
  return Tween::Change(group, &Group::Alpha, &Group::SetAlpha, alpha, seconds);
}

inline Tween Fade(Graphic& graphic, float alpha, float seconds) {
  return Tween::Change(
      graphic, [](Graphic& g) { return g.GetColor().a; }, &Graphic::SetAlpha, alpha, seconds);
}

inline Tween Recolor(Graphic& graphic, Color color, float seconds) {
  return Tween::Change(graphic, &Graphic::GetColor, &Graphic::SetColor, color, seconds);
}

inline Tween Fill(Image& image, float share, float seconds) {
  return Tween::Change(image, &Image::Fill, &Image::SetFill, share, seconds);
}

inline Tween Slide(Slider& slider, float value, float seconds) {
  return Tween::Change(slider, &Slider::Value, &Slider::SetValue, value, seconds);
}

// Positions as in ScrollView: 1 is the top, or the right.
inline Tween Scroll(ScrollView& view, Vec2 position, float seconds) {
  return Tween::Change(view, &ScrollView::NormalizedPosition, &ScrollView::SetNormalizedPosition, position,
                       seconds);
}

}  // namespace engine::ui
