#pragma once
#include "framework/ui/widgets/state_widgets.h"

namespace Tovaru::GameServer {

// Limits a field to what a nickname may have, and counts the letters below it when few are left. What is
// typed counts at once: `check` is called at each change, and when the field has been left. Enter presses the
// button.
void FollowNickname(engine::Bag& bag, engine::ui::InputField& input, GameCore::ErrorInputView& error,
                    const Block<>& check, engine::ui::Button& confirm);

// Whether it can be taken as it stands. Once it has been left, the field says below what is wrong with it.
bool CheckNickname(const engine::ui::InputField& input, GameCore::ErrorInputView& error);

}  // namespace Tovaru::GameServer
