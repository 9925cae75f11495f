#pragma once

namespace Tovaru::GameCore {

void DeclareTime();

}  // namespace Tovaru::GameCore
