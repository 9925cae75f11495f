#include "game/ui/hub/debug/debug_panel.h"

#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/basics/ui_button.h"

namespace Tovaru::Game {

void DebugPanel::Init() {
  disp.Clear();
  ShowResult({});
  Bind();
}

void DebugPanel::OnTap(std::string_view buttonName, Block<> action) {
  for (UIButton* button : GetObject().AllBelow<UIButton>(true)) {
    if (button->GetObject().Name() != buttonName) continue;
    disp += button->OnClick().Subscribe(std::move(action));
    return;
  }
  throw std::runtime_error(engine::Format("{0} lacks the button {1}", GetObject().Path(), buttonName));
}

void DebugPanel::ShowResult(std::string text) const {
  SetShown(result, !text.empty());
  result->SetText(std::move(text));
}

}  // namespace Tovaru::Game
