/*
 * Turns a point of the interface into a share of the window and hands it to the camera controller
 * late in the frame, again whenever the window's size changes.
 */
#include "game/ui/kit/widgets/camera_position.h"

#include "engine/ui/canvas.h"

namespace Tovaru::Game {

void CameraPositionContainer::Init() {
  if (safeAreaPos) safeAreaPos->UpdateSafeArea();
  askedInFrame = engine::The<engine::Clock>().Frame();
}

void CameraPositionContainer::OnLateFrame() {
  if (!cameras || askedInFrame == engine::The<engine::Clock>().Frame()) return;
  const auto* canvas = GetObject().FindAbove<engine::ui::Canvas>();
  const engine::Rect window = canvas ? canvas->Rect().WorldBounds() : engine::Rect{};
  if (window.IsEmpty()) return;
  if (!std::exchange(askedInFrame, std::nullopt)) {
    const bool isLive = framedWindow && cameras->Current() && cameras->Current()->type == type;
    if (isLive && framedWindow != window.Size()) Init();
    return;
  }
  framedWindow = window.Size();
  const engine::Vec2 point = (uiTarget ? *uiTarget : GetObject()).Position().Flat() - window.Low();
  // The vertical share counts from the top: in a 1000 by 500 window, a point at (250, 100) gives
  // (0.25, 0.8).
  cameras->SetVirtualCamera(type, {point.x / window.width, 1 - point.y / window.height});
}

}  // namespace Tovaru::Game
