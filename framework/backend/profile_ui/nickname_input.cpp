#include "framework/backend/profile_ui/nickname_input.h"

#include "engine/core/format.h"
#include "engine/core/text.h"
#include "framework/backend/game_server/player_profile.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::GameServer {

engine::Subscription LimitToNickname(engine::ui::InputField& input, GameCore::ErrorInputView& error) {
  using namespace PlayerValidationHelper;
  input.SetLimit(NicknameMaxLength);
  return input.OnChanged().Subscribe([&error](const std::string& text) {
    const auto length = int32_t(engine::Utf16Length(text));
    error.SetErrorMessage(engine::Format("{0}/{1}", length, NicknameMaxLength));
    error.SetError(NicknameMaxLength - length <= NicknameMaxLengthAlert);
  });
}

bool CheckNickname(const engine::ui::InputField& input, GameCore::ErrorInputView& error) {
  const std::string key = PlayerValidationHelper::GetPlayerNameValidationError(input.Text());
  if (!key.empty()) error.SetErrorMessage(GameCore::Localize(key));
  error.SetError(!key.empty());
  return key.empty();
}

}  // namespace Tovaru::GameServer
