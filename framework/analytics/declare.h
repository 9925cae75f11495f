#pragma once

namespace Tovaru::GameCore {

void DeclareAnalytics();

}  // namespace Tovaru::GameCore
