/*
 * Ties a nickname field to its error line and to the button that confirms it. Each edit first
 * writes the letter count and then runs the caller's check, which comes back to CheckNickname for
 * the verdict.
 */
#include "framework/backend/profile_ui/nickname_input.h"

#include "engine/core/format.h"
#include "engine/core/text.h"
#include "framework/backend/game_server/player_profile.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::GameServer {

void FollowNickname(engine::Bag& bag, engine::ui::InputField& input, GameCore::ErrorInputView& error,
                    const Block<>& check, engine::ui::Button& confirm) {
  using namespace PlayerValidationHelper;
  input.SetLimit(NicknameMaxLength);
  bag += input.OnSubmitted().Subscribe([&confirm](const std::string&) { confirm.Click(); });
  bag += input.OnLeft().Subscribe([check](const std::string&) { check(); });
  bag += input.OnChanged().Subscribe([&error, check](const std::string& text) {
    const auto length = int32_t(engine::Utf16Length(text));
    error.SetErrorMessage(engine::Format("{0}/{1}", length, NicknameMaxLength));
    // With a limit of 20 and an alert of 5, say, the count would show from 15 letters on.
    error.SetError(NicknameMaxLength - length <= NicknameMaxLengthAlert);
    check();
  });
}

bool CheckNickname(const engine::ui::InputField& input, GameCore::ErrorInputView& error) {
  const std::string key = PlayerValidationHelper::GetPlayerNameValidationError(input.Text());
  // During typing only the verdict is returned, so that the count written by the change handler is
  // not overwritten by a message.
  if (input.IsFocused()) return key.empty();
  if (!key.empty()) error.SetErrorMessage(GameCore::Localize(key));
  error.SetError(!key.empty());
  return key.empty();
}

}  // namespace Tovaru::GameServer
