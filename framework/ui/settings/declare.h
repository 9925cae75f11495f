#pragma once

namespace Tovaru::GameCore::Features::Settings {

void DeclareSettings();

}  // namespace Tovaru::GameCore::Features::Settings
