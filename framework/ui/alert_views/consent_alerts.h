#pragma once

namespace Tovaru::GameCore::Features::Alerts {

void DeclareConsentAlerts();  // to the terms, and to spending crystals

}  // namespace Tovaru::GameCore::Features::Alerts
