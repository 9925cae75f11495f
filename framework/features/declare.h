#pragma once

namespace Tovaru::GameCore {

// Makes the features of this folder known. Called once when the program starts.
void DeclareCoreFeatures();

}  // namespace Tovaru::GameCore
