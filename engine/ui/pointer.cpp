/*
 * Queues what the window reports and handles it once a frame, in the input phase. A press finds
 * its handlers by walking up from the touched object and keeps them in a Press; later moves and
 * the release go by that record, not by what lies under the pointer then, except that a click also
 * needs the release to hit its target. Handlers may change the pressed pointers or end objects, so
 * presses are looked up again after telling them and objects are held by Ref. The intent decides
 * at the press whether a tap counts.
 */
#include "engine/ui/pointer.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/ui/canvas.h"
#include "engine/ui/fingers.h"

namespace engine::ui {

namespace {

template <class Handler>
Handler* AsHandler(const Component& component) {
  // An inactive component counts as having no handler, so HandlerOf goes on to the parent.
  return component.IsActive() ? dynamic_cast<Handler*>(const_cast<Component*>(&component)) : nullptr;
}

// The nearest object, at or above this one, that takes part in this kind of event.
template <class Handler>
Object* HandlerOf(Object* object) {
  for (; object; object = object->Parent()) {
    for (const auto& component : object->Components()) {
      if (AsHandler<Handler>(*component)) return object;
    }
  }
  return nullptr;
}

template <class Handler>
void Tell(Object* object, void (Handler::*what)(const PointerEvent&), const PointerEvent& event) {
  if (!object) return;
  std::vector<Ref<Component>> components;  // a handler may change the object, or end it
  for (const auto& component : object->Components()) components.emplace_back(component.get());
  for (const Ref<Component>& component : components) {
    // Looked up only now, since a handler before it may have ended this component or switched it
    // off.
    Handler* handler = component ? AsHandler<Handler>(*component) : nullptr;
    if (!handler) continue;
    // A handler that throws is logged and does not keep the event from the others.
    try {
      (handler->*what)(event);
    } catch (...) {
      LogCaught("Handling a touch of \"" + object->Path() + "\" failed");
    }
  }
}

Intent::Target TargetOf(Object* touched) {
  Intent::Target target{HandlerOf<IPointerClick>(touched), {}};
  if (!target.object) return target;
  for (const auto& component : target.object->Components()) {
    if (const auto* handler = AsHandler<IPointerClick>(*component)) target.meaning.Add(handler->Meaning());
  }
  return target;
}

}  // namespace

void Pointers::Listen() {
  // Without this, listening a second time would queue each input twice.
  bag.Clear();
  bag += The<Window>().OnInput().Subscribe([this](const InputEvent& input) { waiting.push_back(input); });
  bag += The<Loop>().On(Phase::Input, [this] { BeginFrame(); });
}

void Pointers::BeginFrame() {
  keysDown.clear();
  std::erase_if(touches, [](const Touch& touch) { return touch.phase == TouchPhase::Ended; });
  for (Touch& touch : touches) touch.phase = TouchPhase::Stationary;
  // Whatever was switched off since it was pressed gets no click.
  for (Press& press : held) {
    // Checked at the start of each frame, so a target found switched off here loses its click even
    // if it is on again by the release.
    if (press.clickTarget && !press.clickTarget->IsActive()) press.clickTarget = nullptr;
  }
  if (focus && !focus->IsActive()) SetFocus(nullptr);
  Look();
  // The queue is emptied before the loop, so input that arrives while handlers run waits for the
  // next frame and cannot disturb the iteration.
  for (const InputEvent& input : std::exchange(waiting, {})) Take(input);
}

void Pointers::Take(const InputEvent& input) {
  switch (input.kind) {
    case InputKind::PointerDown:
      return Begin(input);
    case InputKind::PointerMove:
      return Move(input);
    case InputKind::PointerUp:
      return End(input);
    case InputKind::Wheel:
      return Wheel(input);
    case InputKind::KeyDown:
      // A held key that repeats does not count as going down again, but it is still raised to the
      // listeners below.
      if (!input.repeated) keysDown.push_back(input.key);
      intent = {};  // whoever does something else means something new
      [[fallthrough]];
    default:
      keys.Raise(input);
  }
}

Pointers::Press* Pointers::Find(int pointer) {
  auto at =
      std::find_if(held.begin(), held.end(), [&](const Press& press) { return press.pointer == pointer; });
  return at == held.end() ? nullptr : &*at;
}

PointerEvent Pointers::Describe(const InputEvent& input, Object* touched) const {
  const Vec2 point = touched ? The<Canvases>().ToWorld(*touched, input.point) : input.point;
  return {input.pointer, point, {}, point, input.wheel, touched};
}

void Pointers::Note(const InputEvent& input, TouchPhase phase) {
  auto at =
      std::find_if(touches.begin(), touches.end(), [&](auto& each) { return each.pointer == input.pointer; });
  if (at == touches.end()) {
    // Only a press starts a touch, so a mouse that moves with no button down leaves none.
    if (phase == TouchPhase::Began) touches.push_back({input.pointer, input.point, phase});
    return;
  }
  at->point = input.point;
  // A press that also moves within its first frame still reads as Began; only the release replaces
  // that.
  if (at->phase != TouchPhase::Began || phase == TouchPhase::Ended) at->phase = phase;
}

void Pointers::Look() {
  if (const auto& place = intent.Place()) intent.Look(TargetOf(The<Canvases>().ObjectAt(*place)));
}

bool Pointers::WouldIgnoreTap(Vec2 windowPoint) {
  Look();
  return !intent.IsMeant(windowPoint, TargetOf(The<Canvases>().ObjectAt(windowPoint)));
}

void Pointers::Begin(const InputEvent& input) {
  if (Press* lost = Find(input.pointer)) {  // its release never came, as when the window lost its focus
    // The lost press ends without a click, but its handlers still get the release and the end of a
    // drag.
    lost->clickTarget = nullptr;
    End(input);
  }
  // A pointer turned away here has no Press, so its release reaches nobody.
  if (!held.empty() && !The<Fingers>().multiTouch) return;
  Note(input, TouchPhase::Began);
  Look();  // a tap of this frame may have changed it
  Object* touched = The<Canvases>().ObjectAt(input.point);
  const PointerEvent event = Describe(input, touched);
  Press press;
  press.hit = TargetOf(touched);
  press.isMeant = intent.IsMeant(input.point, press.hit);
  Object* down = press.isMeant ? HandlerOf<IPointerDown>(touched) : nullptr;
  Object* click = press.isMeant ? press.hit.object.Get() : nullptr;
  press.pointer = input.pointer;
  press.event = event;
  press.windowPoint = input.point;
  press.clickTarget = click;
  // If nobody takes the press itself, the object that would be clicked counts as pressed. LetGo
  // compares against it, and the search for the release handler starts there.
  press.down = down ? down : click;
  press.up = HandlerOf<IPointerUp>(press.down.Get());
  // Looked up even when the tap is not meant, so an ignored tap can still become a drag.
  Object* drag = HandlerOf<IDrag>(touched);
  press.drag = drag;
  // Stored before anyone is told, so that handlers can already call HandOverDrag or LetGoOf for
  // this press.
  held.push_back(press);
  if (focus && press.isMeant && (!touched || !touched->IsBelow(*focus))) SetFocus(nullptr);
  presses.Raise(event);
  Tell(down, &IPointerDown::OnPointerDown, event);
  Tell(drag, &IDrag::OnPressForDrag, event);
}

void Pointers::Move(const InputEvent& input) {
  Note(input, TouchPhase::Moved);
  Press* press = Find(input.pointer);
  if (!press) return Hover(input);
  Object* drag = press->drag.Get();
  if (!drag) return;
  PointerEvent event = Describe(input, drag);
  event.pressPoint = press->event.pressPoint;
  if (!press->dragging) {
    // Measured from where the press began, not from the last move, so that slow movement adds up
    // to a drag as well.
    if ((input.point - press->windowPoint).Length() < float(dragThreshold)) return;
    press->dragging = true;
    LetGo(*press, *drag, event);
    Tell(drag, &IDrag::OnBeginDrag, event);
    PassOnDrag(event);
    // The handlers may have changed the list of presses, which would leave the old pointer
    // dangling.
    press = Find(input.pointer);
    if (!press) return;
  }
  // The first drag event covers the whole way since the press: with the threshold at 10, a first
  // move of 12 pixels gives a delta of 12, not 2.
  event.delta = event.point - press->event.point;
  press->event.point = event.point;
  Tell(press->drag.Get(), &IDrag::OnDrag, event);
  PassOnDrag(event);
}

// Pressing one thing and dragging another, as a button in a list, is no click.
void Pointers::LetGo(Press& press, const Object& dragged, const PointerEvent& event) {
  // An object that is both pressed and dragged keeps its press, and gets the release when the
  // finger lifts.
  if (press.down.Get() == &dragged) return;
  press.clickTarget = nullptr;
  // Cleared as it is told, so that End does not send the same release again.
  Tell(std::exchange(press.up, nullptr).Get(), &IPointerUp::OnPointerUp, event);
}

void Pointers::LetGoOf(const Object& screen) {
  for (Press& press : held) {
    if (press.clickTarget && press.clickTarget->IsBelow(screen)) press.clickTarget = nullptr;
  }
}

void Pointers::PassOnDrag(const PointerEvent& event) {
  // Repeats because the handlers told here may hand the drag on once more, and searches anew
  // because they may also change the list.
  while (Press* press = Find(event.pointer)) {
    Object* next = std::exchange(press->nextDrag, nullptr).Get();
    if (!next) return;
    Object* before = std::exchange(press->drag, next).Get();
    LetGo(*press, *next, event);
    Tell(before, &IDrag::OnEndDrag, event);
    Tell(next, &IDrag::OnBeginDrag, event);
  }
}

void Pointers::End(const InputEvent& input) {
  Note(input, TouchPhase::Ended);
  Press* found = Find(input.pointer);
  if (!found) return;
  // Copied and removed before anyone is told, so handlers already find the pointer released and
  // cannot invalidate what is used below.
  const Press press = *found;
  held.erase(held.begin() + (found - held.data()));
  Object* touched = The<Canvases>().ObjectAt(input.point);
  PointerEvent event = Describe(input, touched);
  event.pressPoint = press.event.pressPoint;
  if (!press.dragging) intent.Note(press.windowPoint, press.hit, press.isMeant);
  releases.Raise(event);
  Tell(press.up.Get(), &IPointerUp::OnPointerUp, event);
  // Checked once more, as the release handler just told may have switched the target off.
  if (press.clickTarget && press.clickTarget->IsActive()) {
    Object* click = HandlerOf<IPointerClick>(touched);
    if (click == press.clickTarget.Get()) Tell(click, &IPointerClick::OnPointerClick, event);
  }
  if (press.dragging) Tell(press.drag.Get(), &IDrag::OnEndDrag, event);
}

void Pointers::HandOverDrag(int pointer, IDrag& next) {
  // Only noted here; PassOnDrag makes the change after the event. A handover asked for at the
  // press therefore waits until a drag has begun.
  if (Press* press = Find(pointer)) press->nextDrag = &dynamic_cast<Component&>(next).GetObject();
}

void Pointers::Hover(const InputEvent& input) {
  Object* touched = The<Canvases>().ObjectAt(input.point);
  Object* next = HandlerOf<IPointerHover>(touched);
  // Moving about within the same handler's object tells nobody.
  if (hovered == next) return;
  const PointerEvent event = Describe(input, touched);
  Tell(hovered.Get(), &IPointerHover::OnPointerExit, event);
  hovered = next;
  Tell(next, &IPointerHover::OnPointerEnter, event);
}

void Pointers::Wheel(const InputEvent& input) {
  intent = {};
  Object* touched = The<Canvases>().ObjectAt(input.point);
  Tell(HandlerOf<IScroll>(touched), &IScroll::OnScroll, Describe(input, touched));
}

bool Pointers::WentDown(std::string_view key) const {
  return std::find(keysDown.begin(), keysDown.end(), key) != keysDown.end();
}

void Pointers::TakeKey(std::string_view key) { std::erase(keysDown, key); }

void Pointers::SetFocus(Object* object) {
  // Listeners hear only of real changes, and find the new focus already set.
  if (focus == object) return;
  focus = object;
  focusChanged.Raise(object);
}

}  // namespace engine::ui
