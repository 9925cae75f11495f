#pragma once

namespace Tovaru::GameCore {

// Makes the framework known to content: features, components, records. Called once when the program starts.
void DeclareFramework();

}  // namespace Tovaru::GameCore
