#pragma once

namespace Tovaru::GameCore {

void DeclareBundler();

}  // namespace Tovaru::GameCore
