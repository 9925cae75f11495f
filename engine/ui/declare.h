#pragma once

namespace engine::ui {

// Makes all components of the interface known to templates. Called once when the program starts.
void DeclareUiComponents();

}  // namespace engine::ui
