/*
 * Small components and a function that adapt touch input: a button that focuses a field, a drag
 * threshold fitted to the screen, and a made-up pointer event.
 */
#include "engine/ui/touch_helpers.h"

#include "engine/platform/screen.h"

namespace engine::ui {

void InputFieldButton::OnCreated() {
  bag += button->OnClick().Subscribe([this] { Activate(); });
}

void DragCorrector::OnStarted() {
  Pointers& pointers = The<Pointers>();
  const int density = int(The<Screen>().DotsPerInch());
  // With a basePPI of 210, a threshold of 10 becomes 20 on a screen of 420 dots per inch.
  if (density > 0) pointers.SetDragThreshold(pointers.DragThreshold() * density / basePPI);
  Destroy();
}

PointerEvent FakePointerEventData::Generate() {
  const std::vector<Touch>& touches = The<Pointers>().Touches();
  PointerEvent event;
  if (!touches.empty()) event.point = event.pressPoint = touches.front().point;
  return event;
}

}  // namespace engine::ui
