#pragma once

namespace Tovaru::GameCore {

void DeclareMetaUi();

}  // namespace Tovaru::GameCore
