/*
 * Registers the bundle manager and the bundle list under the type names that templates use in
 * their JSON, so this has to run before such a template is instantiated.
 */
#include "framework/ui/bundles/declare.h"

#include "engine/scene/templates.h"
#include "framework/ui/bundles/bundler_manager.h"

namespace Tovaru::GameCore {

void DeclareBundler() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<Bundler::BundlerManager>("BundlerManager");
  engine::The<engine::TypeTable<Bundler::BundleMetaConfiguration>>().Add<Bundler::BundleList>("BundleList");
}

}  // namespace Tovaru::GameCore
