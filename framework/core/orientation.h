#pragma once
#include "foundation/base/native_utils.h"
#include "framework/core/tqgc.h"

namespace Tovaru::GameCore {

// As the game is configured, whatever shape the window has just now. Without the framework it is upright.
inline bool InLandscapeOrientation() {
  return TQGC::IsInternalInitiated() && IsLandscape(TQGC::AppSettings()->Screen.TargetOrientation);
}

}  // namespace Tovaru::GameCore
