#pragma once
#include "framework/alerts/alerts.h"

// The questions that several screens ask, in the same words:
//
//   Ask(AlertsBuilder::CreateLeaveClanAlert([self] { ... }));

namespace Tovaru::Clans {

using Question = std::shared_ptr<GameCore::Features::Alerts::YesNoAlert>;

namespace AlertsBuilder {
Question CreateKickUserAlert(std::string_view userName, Block<> onAccept, Block<> onCancel = {});
Question CreateLeaveClanAlert(Block<> onAccept, Block<> onCancel = {});
Question CreateWithdrawAlert(Block<> onAccept, Block<> onCancel = {});  // for one who has only applied
Question CreateDestroyClanAlert(Block<> onAccept, Block<> onCancel = {});
}  // namespace AlertsBuilder

void Ask(Question question);  // after the alerts that wait already

}  // namespace Tovaru::Clans
