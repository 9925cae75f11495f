#include "engine/scene/component.h"

#include "engine/core/log.h"
#include "engine/scene/hook.h"
#include "engine/scene/scenes.h"

namespace engine {

void Component::SetEnabled(bool on) {
  enabled = on;
  if (object) UpdateActivity();
}

void Component::Create() {
  if (HasEnded() || std::exchange(created, true)) return;
  RunHook(*this, &Component::OnCreated);
  if (!object->IsActive()) routines.Stop();  // the hook has switched its object off
}

void Component::UpdateActivity() {
  if (HasEnded()) return;  // its last hooks run after the frame
  const bool should = enabled && object->activeInLine && created;
  if (should == active) return;
  active = should;
  if (!active) {
    routines.Stop();
    RunHook(*this, &Component::OnDeactivated);
    return;
  }
  if (!started) The<Scenes>().List(*this);
  RunHook(*this, &Component::OnActivated);
}

void Component::Destroy() {
  if (HasEnded()) return;
  EndReferences();
  routines.Stop();  // or one might wake up once more, among references that have ended
  The<Scenes>().BuryComponent(*this);
}

void Component::StartRoutine(Routine routine) {
  const bool isBeingCreated = !HasEnded() && created && !started && enabled && object->IsActive();
  if (!IsActive() && !isBeingCreated)
    return LogWarning("A routine was started on \"" + object->Path() + "\", which is switched off");
  routines.Start(std::move(routine));
}

}  // namespace engine
