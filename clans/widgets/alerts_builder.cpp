/*
 * Builds the yes/no questions about kicking, leaving, withdrawing and destroying, each from a
 * type, a title, a text, the label of its action and two callbacks, and leaves it to Ask to queue
 * them.
 */
#include "clans/widgets/alerts_builder.h"

#include "clans/core/localization_keys.h"
#include "engine/core/format.h"
#include "engine/render/rich_text.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Clans {

using GameCore::Features::Alerts::AlertType;
using GameCore::Features::Alerts::YesNoAlert;

// The name is needed only during the call, as Format copies it into the message. The text is
// localised here, unlike in the other questions, which pass a key, because the name has to be put
// into the translated sentence.
Question AlertsBuilder::CreateKickUserAlert(std::string_view userName, Block<> onAccept, Block<> onCancel) {
  using namespace LocalizationKeys;
  const std::string message =
      engine::Format(GameCore::Localize(AlertKickUserDescription), engine::Literal(userName));
  return std::make_shared<YesNoAlert>(AlertType::Negative, AlertKickUserTitle, message, AlertKickUserAction,
                                      Cancel, std::move(onAccept), std::move(onCancel));
}

Question AlertsBuilder::CreateLeaveClanAlert(Block<> onAccept, Block<> onCancel) {
  using namespace LocalizationKeys;
  return std::make_shared<YesNoAlert>(AlertType::Negative, AlertExitClanTitle, AlertExitClanDescription,
                                      AlertExitClanAction, Cancel, std::move(onAccept), std::move(onCancel));
}

Question AlertsBuilder::CreateWithdrawAlert(Block<> onAccept, Block<> onCancel) {
  return std::make_shared<YesNoAlert>(AlertType::Negative, "CLANS_ALERT_WITHDRAW_T", "CLANS_ALERT_WITHDRAW_D",
                                      "CLANS_ALERT_WITHDRAW_ACT", LocalizationKeys::Cancel,
                                      std::move(onAccept), std::move(onCancel));
}

// The only question here of the type Destructive; kicking, leaving and withdrawing are Negative.
Question AlertsBuilder::CreateDestroyClanAlert(Block<> onAccept, Block<> onCancel) {
  using namespace LocalizationKeys;
  return std::make_shared<YesNoAlert>(AlertType::Destructive, AlertDestroyClanTitle,
                                      AlertDestroyClanDescription, AlertDestroyClanAction, Cancel,
                                      std::move(onAccept), std::move(onCancel));
}

// Creating a question shows nothing yet; it has to be passed on here.
void Ask(Question question) {
  The<GameCore::Features::Alerts::AlertsFeature>().AddAlert(std::move(question));
}

}  // namespace Tovaru::Clans
