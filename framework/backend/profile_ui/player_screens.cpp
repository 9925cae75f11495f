#include "framework/backend/profile_ui/player_screens.h"

#include "engine/scene/templates.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"
#include "framework/backend/profile_ui/submit_control.h"
#include "framework/backend/referrals/referrals_feature.h"
#include "framework/core/feature_storage.h"
#include "framework/ui/panels/core_screens.h"

namespace Tovaru::GameServer {

using namespace GameCore::Features::Screens;

void ConnectPlayerScreens(PlayerCore& core, const PlayerScreensConfiguration& templates) {
  ICoreScreensSystem* screens = CoreScreens();
  if (!screens) return;
  screens->ConnectPlayers(
      {.isRegistered = [&core] { return core.Registered(); }, .registerPanel = templates.registerPanel});
}

void DeclarePlayers() {
  using Kind = GameCore::FeatureDependencyType;
  auto& features = engine::The<GameCore::FeatureCatalogue>();
  features.Add<GameServerFeature, GameServerFeatureConfig>(Kind::GameServer);
  features.Add<Referrals::ReferralsFeature, Referrals::ReferralsFeatureConfig>(Kind::Referrals);
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<PredefinedIconView>("PredefinedIconView");
  types.Add<SubmitControl>("SubmitControl");
}

}  // namespace Tovaru::GameServer
