#pragma once

namespace engine {

// Makes everything of the engine known to content: templates, components, skeletons, sounds. Called once at
// start.
void DeclareEngine();

}  // namespace engine
