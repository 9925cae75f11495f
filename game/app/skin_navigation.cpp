/*
 * Opens the battle pass, the events and the daily login panel through the core screens. Services
 * are looked up anew in each call, and where one is absent the step that needs it is left out.
 */
#include "game/app/skin_navigation.h"

#include "framework/core/tqgc.h"
#include "framework/ui/panels/battle_pass_options.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/home_features.h"
#include "game/ui/kit/drops/flying_icons.h"

namespace Tovaru::Game {

namespace Screens = GameCore::Features::Screens;

void SkinNavigation::OpenBattlePass(int32_t id, int32_t scrollToStage) {
  // Comes before the lookup, so it happens even when no pass has this id and no fragment opens.
  CompleteFlyingIcons();
  const auto* passes = FindThe<GameCore::Features::BattlePass::IBattlePasses>();
  auto* pass = passes ? passes->GetBattlePassInstance(id) : nullptr;
  if (auto* screens = pass ? Screens::CoreScreens() : nullptr)
    screens->OpenFragment(Screens::CoreFragmentKind::BattlePass,
                          Screens::BattlePassFragmentOptions(pass, scrollToStage));
}

void SkinNavigation::OpenEvents() {
  CompleteFlyingIcons();
  if (auto* war = FindThe<IHomeVersus>()) war->ReloadVersus();  // only a map that is known can be entered
  if (auto* screens = Screens::CoreScreens()) screens->OpenFragment(Screens::CoreFragmentKind::Events);
}

void SkinNavigation::OpenDailyLoginPanel() {
  if (auto* screens = Screens::CoreScreens()) screens->OpenDailyLoginPanel();
}

}  // namespace Tovaru::Game
