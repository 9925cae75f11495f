/*
 * Plays an update whose findings are set beforehand; Start just notes that it was asked.
 */
#include "engine/platform/app_updates.h"

namespace engine {

Task<std::string> AppUpdates::Start() {
  started = true;
  return Task<std::string>::Done("");
}

void AppUpdates::FindNext(Found what, bool canBeStarted) {
  next = what;
  canStart = canBeStarted;
}

}  // namespace engine
