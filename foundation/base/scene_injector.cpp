/*
 * Keeps the subscription to new roots and every token from AddTo in one bag, so they share a
 * lifetime.
 */
#include "foundation/base/scene_injector.h"

#include "engine/scene/templates.h"

namespace Tovaru {

void SceneInjector::OnCreated() {
  bag += engine::The<DInjector>().OnRootCreated().Subscribe([this](CompositionRoot& root) {
    if (root.Tag() != injectTag) return;
    for (auto& each : behaviours) {
      if (each) bag += each->AddTo(root);
    }
    for (auto& each : scriptables) {
      if (each) bag += each->AddTo(root);
    }
  });
}

void SceneTag::OnCreated() {
  // An injector already on the object is kept, with its lists.
  GetObject().GetOrAdd<SceneInjector>();
  Destroy();
}

}  // namespace Tovaru
