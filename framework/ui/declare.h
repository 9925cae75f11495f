#pragma once

namespace Tovaru::GameCore {

void DeclareCoreUi();

}  // namespace Tovaru::GameCore
