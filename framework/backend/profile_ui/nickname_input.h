#pragma once
#include "framework/ui/widgets/state_widgets.h"

namespace Tovaru::GameServer {

// Limits a field to what a nickname may have, and counts the letters below it when few are left.
[[nodiscard]] engine::Subscription LimitToNickname(engine::ui::InputField& input,
                                                   GameCore::ErrorInputView& error);

// Says below the field what is wrong with it, if anything is.
bool CheckNickname(const engine::ui::InputField& input, GameCore::ErrorInputView& error);

}  // namespace Tovaru::GameServer
