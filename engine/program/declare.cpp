/*
 * Runs the declaring functions of the engine's areas one after another, from bundles and templates
 * to sounds and UI components, so that one call covers them.
 */
#include "engine/program/declare.h"

#include "engine/audio/clip.h"
#include "engine/camera/camera.h"
#include "engine/data/bundles.h"
#include "engine/render/effect.h"
#include "engine/render/world.h"
#include "engine/skeletal/skeleton_file.h"
#include "engine/ui/declare.h"

namespace engine {

void DeclareEngine() {
  DeclareBundles();
  DeclareTemplates();
  skeletal::DeclareSkeletons();
  DeclareEffects();
  DeclareWorldComponents();
  DeclareCameras();
  audio::DeclareSounds();
  ui::DeclareUiComponents();
}

}  // namespace engine
