/*
 * Declares the meta interface in one call: each feature contributes through a declare function of
 * its own, as DeclareDrops does by adding a feature to the catalogue and its components to the
 * type registry, while the track list goes straight into that registry.
 */
#include "framework/meta_ui/declare.h"

#include "framework/meta/offers/offers_feature.h"
#include "framework/meta/roulette/roulette_feature.h"
#include "framework/meta_ui/daily_login/declare.h"
#include "framework/meta_ui/debug/debug_mode_feature.h"
#include "framework/meta_ui/drops/drop_system.h"
#include "framework/meta_ui/events/events_screen.h"
#include "framework/meta_ui/games/games_feature.h"
#include "framework/meta_ui/lucky_wheel/lucky_wheel.h"
#include "framework/meta_ui/passes/declare.h"
#include "framework/meta_ui/quests/quests_screen.h"
#include "framework/meta_ui/rewards/reward_controllers.h"
#include "framework/meta_ui/tracks/track_list.h"
#include "framework/meta_ui/updates/app_update_feature.h"

namespace Tovaru::GameCore {

void DeclareMetaUi() {
  Features::DebugMode::DeclareDebugMode();
  Features::Drops::DeclareDrops();
  // Only a component type is added under this name; no entry in the feature catalogue goes with it
  // here.
  engine::The<engine::ComponentTypes>().Add<Features::Tracks::TrackList>("TrackList");
  Features::Events::DeclareEvents();
  Features::TQGames::DeclareGames();
  Features::BattlePass::DeclareBattlePass();
  Features::DailyLogin::DeclareDailyLogin();
  Features::Quests::DeclareQuests();
  Features::Offers::DeclareOffers();
  Features::Roulette::DeclareRoulette();
  Features::LuckyWheel::DeclareLuckyWheel();
  Features::Rewards::DeclareRewards();
  Features::AppUpdate::DeclareAppUpdate();
}

}  // namespace Tovaru::GameCore
