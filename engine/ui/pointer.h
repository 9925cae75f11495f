#pragma once
#include "engine/render/window.h"
#include "engine/scene/scenes.h"
#include "engine/ui/intent.h"

namespace engine::ui {

// One finger, or the mouse. Points are in the terms of the touched object's canvas: pixels with y up for
// overlays.
struct PointerEvent {
  int pointer = 0;
  Vec2 point;
  Vec2 delta;  // since the last event of a drag
  Vec2 pressPoint;
  Vec2 wheel;
  Object* touched = nullptr;  // what lies under the point
};

// A component takes part in what its interface names. Each event goes to the nearest object, at or above the
// touched one, that has a component for it, and there to all such components.
struct IPointerDown {
  virtual ~IPointerDown() = default;
  virtual void OnPointerDown(const PointerEvent& event) = 0;
};
struct IPointerUp {  // to whoever got the press, wherever the finger is lifted
  virtual ~IPointerUp() = default;
  virtual void OnPointerUp(const PointerEvent& event) = 0;
};
struct IPointerClick {  // pressed and released on the same one, without a drag between
  virtual ~IPointerClick() = default;
  virtual void OnPointerClick(const PointerEvent& event) = 0;
  virtual TapMeaning Meaning() const { return {}; }
};
struct IPointerHover {
  virtual ~IPointerHover() = default;
  virtual void OnPointerEnter(const PointerEvent& event) = 0;
  virtual void OnPointerExit(const PointerEvent& event) = 0;
};
struct IDrag {
  virtual ~IDrag() = default;
  virtual void OnPressForDrag(const PointerEvent&) {}  // a drag may follow
  virtual void OnBeginDrag(const PointerEvent& event) = 0;
  virtual void OnDrag(const PointerEvent& event) = 0;
  virtual void OnEndDrag(const PointerEvent& event) = 0;
};
struct IScroll {
  virtual ~IScroll() = default;
  virtual void OnScroll(const PointerEvent& event) = 0;
};

enum class TouchPhase : int32_t { Began, Moved, Stationary, Ended };
struct Touch {
  int pointer = 0;
  Vec2 point;
  TouchPhase phase = TouchPhase::Began;
};

// Turns what the window reports into events of the interface. On release: up, click, then end of drag.
// Taps that are not meant for what they hit have no effect: see Intent.
class Pointers {
 public:
  void Listen();                          // to the window, from now on
  bool WouldIgnoreTap(Vec2 windowPoint);  // just now, as one that is meant for something else
  // For what has come or moved by itself: no tap of the next half second is meant for anything.
  void Startle() { intent.Startle(); }
  // What has been pressed in there gets no click: it shows something else from now on.
  void LetGoOf(const Object& screen);
  // Those of this frame; the one released is still there.
  const std::vector<Touch>& Touches() const { return touches; }
  int DragThreshold() const { return dragThreshold; }
  void SetDragThreshold(int pixels) { dragThreshold = pixels; }
  // Gives the drag under way to another handler, as a list does that lies in another one. For the old one it
  // ends, for the new one it begins, as soon as the present event has been handled.
  void HandOverDrag(int pointer, IDrag& next);
  const Event<const PointerEvent&>& OnPress() const { return presses; }     // every press, whoever takes it
  const Event<const PointerEvent&>& OnRelease() const { return releases; }  // before anybody takes it

  // The keyboard, as it stood in this frame.
  bool WentDown(std::string_view key) const;
  // Whoever has used a key keeps it from those who ask later in this frame.
  void TakeKey(std::string_view key);
  Object* Focus() const { return focus.Get(); }
  void SetFocus(Object* object);  // the one that gets what is typed
  const Event<Object*>& OnFocus() const { return focusChanged; }
  const Event<const InputEvent&>& OnKey() const { return keys; }

 private:
  struct Press {
    int pointer = 0;
    PointerEvent event;
    Vec2 windowPoint;  // where it was pressed
    Ref<Object> clickTarget, down, up, drag, nextDrag;
    bool dragging = false;
    Intent::Target hit;  // what it would click
    bool isMeant = true;
  };
  void Look();
  void Take(const InputEvent& input);
  void Begin(const InputEvent& input);
  void Move(const InputEvent& input);
  void End(const InputEvent& input);
  void PassOnDrag(const PointerEvent& event);
  void LetGo(Press& press, const Object& dragged, const PointerEvent& event);
  void Hover(const InputEvent& input);
  void Wheel(const InputEvent& input);
  void BeginFrame();
  Press* Find(int pointer);
  PointerEvent Describe(const InputEvent& input, Object* touched) const;
  void Note(const InputEvent& input, TouchPhase phase);

  std::vector<InputEvent> waiting;
  std::vector<Press> held;
  Intent intent;
  std::vector<Touch> touches;
  std::vector<std::string> keysDown;
  Ref<Object> focus;
  Ref<Object> hovered;
  int dragThreshold = 10;
  EventSource<const PointerEvent&> presses, releases;
  EventSource<Object*> focusChanged;
  EventSource<const InputEvent&> keys;
  Bag bag;
};

}  // namespace engine::ui
