#include "engine/scene/component.h"

#include "engine/core/log.h"
#include "engine/scene/hook.h"
#include "engine/scene/scenes.h"

namespace engine {

void Component::SetEnabled(bool on) {
  enabled = on;
  if (object) UpdateActivity();
}

void Component::UpdateActivity() {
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
  The<Scenes>().BuryComponent(*this);
}

void Component::StartRoutine(Routine routine) {
  if (!active) return LogWarning("A routine was started on \"" + object->Path() + "\", which is switched off");
  routines.Start(std::move(routine));
}

}  // namespace engine
