#pragma once

namespace Tovaru::GameCore {

// Makes the components and features of this folder known. Called once when the program starts.
void DeclareCoreUi();

}  // namespace Tovaru::GameCore
