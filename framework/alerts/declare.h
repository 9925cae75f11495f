#pragma once

namespace Tovaru::GameCore {

void DeclareAlerts();

}  // namespace Tovaru::GameCore
