#pragma once

namespace Tovaru::GameCore {

void DeclareLists();

}  // namespace Tovaru::GameCore
