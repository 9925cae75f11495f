#include "game/meta/view_config/declare.h"

#include "game/meta/view_config/ui_config.h"

namespace Tovaru::Game {

void DeclareViewConfig() {
  The<engine::TypeTable<Providers::Configs::BaseConfig>>().Add<UiConfig>("UiConfig");
}

}  // namespace Tovaru::Game
