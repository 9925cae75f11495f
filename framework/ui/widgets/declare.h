#pragma once

namespace Tovaru::GameCore {

void DeclareWidgets();

}  // namespace Tovaru::GameCore
