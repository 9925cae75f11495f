/*
 * Answers a tap on something locked with a warning toast in the player's language.
 */
#include "game/ui/kit/basics/locks.h"

#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::Game {

void TellWhatOpens(std::string_view key,
                   GameCore::Features::Localization::LocalizationFeature::Values values) {
  GameCore::ShowToast(GameCore::NotificationType::Warning, GameCore::Localize(key, values));
}

// Callers pass the index as it is: 4 reaches the text as 5.
void TellLocationThatOpens(std::string_view key, int32_t index) {
  TellWhatOpens(key, {index + 1});  // players count from 1
}

}  // namespace Tovaru::Game
