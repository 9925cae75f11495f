#pragma once
#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "engine/scene/routine.h"

namespace engine {

class Object;

// What changed about a rectangle: its own size; its children, their order and switches; a child's size.
enum class Reshape : int32_t { Size, Children, ChildSize };

// What gives an object its behaviour. Override the hooks you need; never call the base version of OnFrame,
// OnFixedStep, OnLateFrame or OnReshaped (that is how the engine learns that you have none).
//
// - creation: in the call that adds it or copies a template; on an inactive object at its first activation
// - activation: each time the component comes into effect
// - deactivation: each time it stops being in effect
// - start: once, before its first frame, when everything made along with it exists
// - reshaping: inside the call that changes a rectangle: take a note there and do the work later
// - removal: after the frame in which it was destroyed; all references to it read as none by then
class Component : public Referable {
 public:
  using IsOffered = void;
  Component() = default;
  Component(const Component&) = delete;
  ~Component() override = default;

  Object& GetObject() const { return *object; }
  bool IsEnabled() const { return enabled; }  // its own switch
  void SetEnabled(bool on);
  // In effect: enabled, on an object that is active in its whole line.
  bool IsActive() const { return active && !HasEnded(); }
  void Destroy();  // removes the component after the frame; absent from now on

  // The first step runs inside the call, then one a frame. Routines end with the component's deactivation or
  // removal. A creation hook may start them too.
  void StartRoutine(Routine routine);
  void StopRoutines() { routines.Stop(); }

  virtual void OnCreated() {}
  virtual void OnActivated() {}
  virtual void OnStarted() {}
  virtual void OnFixedStep() { wantsFixedStep = false; }
  virtual void OnFrame() { wantsFrame = false; }
  virtual void OnLateFrame() { wantsLateFrame = false; }
  virtual void OnReshaped(Reshape) { wantsReshape = false; }
  virtual void OnDeactivated() {}
  virtual void OnDestroyed() {}

  // Components that only hold data for others need no field list.
  static void Fields(auto&, auto&) {}

 protected:
  Bag bag;  // ended when the component is destroyed

 private:
  friend class Object;
  friend class Scenes;
  void Create();
  void UpdateActivity();

  Object* object = nullptr;
  RoutineSet routines;
  bool enabled = true;
  bool created = false;
  bool active = false;
  bool started = false;
  bool listed = false;  // among those that get frame hooks
  bool wantsFixedStep = true;
  bool wantsFrame = true;
  bool wantsLateFrame = true;
  bool wantsReshape = true;
};

}  // namespace engine
