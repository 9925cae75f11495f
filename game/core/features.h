#pragma once
#include "framework/core/tqgc.h"

namespace Tovaru::Game {

// For features that the rules can do without: none, and no warning, also where no framework runs.
template <class T>
T* FindFeature() {
  return GameCore::TQGC::IsInternalInitiated() ? GameCore::TQGC::GetFeature<T>() : nullptr;
}

}  // namespace Tovaru::Game
