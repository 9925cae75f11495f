/*
 * Keeps the root object across scenes, then starts TQGC with the content's config once the
 * registered changes have edited it.
 */
#include "framework/app/root_scene.h"

#include "engine/scene/templates.h"

namespace Tovaru::GameCore {

void GCBehaviour::OnCreated() {
  GetObject().KeepAcrossScenes();
  GCConfig config = GCConfig::FromContent();
  for (const auto& change : engine::The<GCConfigChanges>().all) change(config);
  TQGC::InternalInit(config);
  TQGC::SetQuitScene(quitScene);
}

}  // namespace Tovaru::GameCore
