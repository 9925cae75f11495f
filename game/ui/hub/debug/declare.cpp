#include "game/ui/hub/debug/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/hub/debug/battle_debug.h"
#include "game/ui/hub/debug/debug_screen.h"
#include "game/ui/hub/debug/report_panels.h"
#include "game/ui/hub/debug/state_panels.h"

namespace Tovaru::Game {

void DeclareDebugScreens() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<DebugHubCanvas>("DebugHubCanvas");
  types.Add<DebugCanvas>("DebugCanvas");
  types.Add<DebugCurrencyItem>("DebugCurrencyItem");
  types.Add<DebugHeroBox>("DebugHeroBox");
  types.Add<DebugAllyBox>("DebugAllyBox");
  types.Add<DebugCastleBox>("DebugCastleBox");
  types.Add<DebugLocationContainer>("DebugLocationContainer");
  types.Add<DebugUpgradesContainer>("DebugUpgradesContainer");
  types.Add<DebugChestsContainer>("DebugChestsContainer");
  types.Add<DebugHeroesContainer>("DebugHeroesContainer");
  types.Add<DebugTemporaryHeroContainer>("DebugTemporaryHeroContainer");
  types.Add<DebugSkinsContainer>("DebugSkinsContainer");
  types.Add<DebugKeysStorage>("DebugKeysStorage");
  types.Add<DebugBattleSpeedContainer>("DebugBattleSpeedContainer");
  types.Add<DebugFreeUpgradeLabContainer>("DebugFreeUpgradeLabContainer");
  types.Add<DebugPlayerStatusController>("DebugPlayerStatusController");
  types.Add<DebugBattlePassController>("DebugBattlePassController");
  types.Add<DebugQuests>("DebugQuests");
  types.Add<DebugAppPlatformToken>("DebugAppPlatformToken");
  types.Add<DebugPELXContainer>("DebugPELXContainer");
  types.Add<DebugIconSelectContainer>("DebugIconSelectContainer");
  types.Add<DebugHardToSoftController>("DebugHardToSoftController");
  types.Add<DebugHellModeContainer>("DebugHellModeContainer");
  types.Add<DebugSplitTestingContainer>("DebugSplitTestingContainer");
  types.Add<DebugExperimentController>("DebugExperimentController");
}

}  // namespace Tovaru::Game
