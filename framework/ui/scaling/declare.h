#pragma once

namespace Tovaru::GameCore {

void DeclareScaling();

}  // namespace Tovaru::GameCore
