#include "framework/app/root_scene.h"

#include "engine/scene/templates.h"

namespace Tovaru::GameCore {

void GCBehaviour::OnCreated() {
  GetObject().KeepAcrossScenes();
  TQGC::InternalInit(GCConfig::FromContent());
  TQGC::SetQuitScene(quitScene);
}

}  // namespace Tovaru::GameCore
