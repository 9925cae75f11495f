/*
 * Registers the profile pages with the core screens and enters the features and component types
 * behind them in the shared catalogues. The pages are created later, by callbacks that inject the
 * player core into each new view. If there is no screens system, nothing is connected.
 */
#include "framework/backend/profile_ui/player_screens.h"

#include "engine/scene/templates.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/backend/profile_ui/player_edit_fragment.h"
#include "framework/backend/profile_ui/player_info_fragment.h"
#include "framework/backend/profile_ui/register_panel.h"
#include "framework/backend/referrals/referrals_feature.h"
#include "framework/core/feature_storage.h"
#include "framework/ui/panels/core_screens.h"

namespace Tovaru::GameServer {

using namespace GameCore::Features::Screens;

void ConnectPlayerScreens(PlayerCore& core, const PlayerScreensConfiguration& templates) {
  ICoreScreensSystem* screens = CoreScreens();
  if (!screens) return;
  // Neither page has anything to show before the game has connected.
  const auto isConnected = [&core](const auto&) { return core.Game() != nullptr; };
  // The templates are copied, because the callback may run after this function has returned. The
  // core is held by reference and has to outlive every use of these callbacks.
  const auto addFragments = [&core, templates, isConnected](FragmentCatalogue& catalogue) {
    // The same view is entered twice: here for a request that names a player, below for the plain
    // page kind, which takes the id of the local player.
    catalogue.Add<PlayerInfoFragment, ShowServerPlayer>(
        templates.playerInfo,
        [&core](auto& view, auto& system, auto& request) { view.Inject(core, system, request.playerId); },
        isConnected);
    // Game() is dereferenced in this callback, which relies on isConnected having been asked
    // first.
    catalogue.Add<PlayerInfoFragment>(
        PlayerFragmentKind::Player, templates.playerInfo,
        [&core](auto& view, auto& system, auto&) { view.Inject(core, system, core.Game()->PlayerId()); },
        isConnected);
    catalogue.Add<PlayerEditFragment>(
        PlayerFragmentKind::PlayerEdit, templates.playerEdit,
        [&core](auto& view, auto&, auto&) { view.Inject(core); }, isConnected);
  };
  // Registration is passed as a question and not as a value, so the answer is the one that holds
  // when it is asked.
  screens->ConnectPlayers({[&core] { return core.Registered(); }, templates.registerPanel, addFragments});
}

void DeclarePlayers() {
  using Kind = GameCore::FeatureDependencyType;
  auto& features = engine::The<GameCore::FeatureCatalogue>();
  features.Add<GameServerFeature, GameServerFeatureConfig>(Kind::GameServer);
  features.Add<Referrals::ReferralsFeature, Referrals::ReferralsFeatureConfig>(Kind::Referrals);
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<PredefinedIconView>("PredefinedIconView");
  types.Add<SubmitControl>("SubmitControl");
  types.Add<PlayerRegisterPanel>("PlayerRegisterPanel");
  types.Add<ProfileFacts>("ProfileFacts");
  types.Add<PlayerInfoFragment>("PlayerInfoFragment");
  types.Add<PlayerEditFragment>("PlayerEditFragment");
  types.Add<ProfileCompleteEditSubmitControl>("ProfileCompleteEditSubmitControl");
}

}  // namespace Tovaru::GameServer
