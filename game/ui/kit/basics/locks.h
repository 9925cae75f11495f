#pragma once
#include "framework/localization/localization_feature.h"

namespace Tovaru::Game {

// What a tap on anything that is locked answers. Its values come from the rule that locks it.
void TellWhatOpens(std::string_view key,
                   GameCore::Features::Localization::LocalizationFeature::Values values = {});
void TellLocationThatOpens(std::string_view key, int32_t index);  // once the player has passed it

}  // namespace Tovaru::Game
