#pragma once

namespace Tovaru::GameCore {

void DeclareSave();

}  // namespace Tovaru::GameCore
