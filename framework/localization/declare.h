#pragma once

namespace Tovaru::GameCore {

void DeclareLocalization();

}  // namespace Tovaru::GameCore
