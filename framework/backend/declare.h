#pragma once

namespace Tovaru::GameCore {

void DeclareBackend();

}  // namespace Tovaru::GameCore
