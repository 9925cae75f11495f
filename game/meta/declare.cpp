#include "game/meta/declare.h"

#include "game/meta/open_actions/declare.h"
#include "game/meta/skins/declare.h"
#include "game/meta/upgrades/declare.h"
#include "game/meta/view_config/declare.h"

namespace Tovaru::Game {

void DeclareMeta() {
  DeclareUpgrades();
  DeclareOpenActions();
  DeclareSkins();
  DeclareViewConfig();
}

}  // namespace Tovaru::Game
