#pragma once

namespace Tovaru::GameCore {

void DeclareDevice();

}  // namespace Tovaru::GameCore
