/*
 * Runs a demonstration battle behind an offer and puts the hub back afterwards. SetViewRewards
 * hides the home page and starts SetUp, which runs Play: it spawns the location, lets the derived
 * class fill a DemoSet, opens the battle, starts the enemies, replays the upgrade effects and
 * calls Finish. OnHide cancels that work and hands its task to Restore, which waits for it to end
 * before it brings the hub back. The optional setUp marks whether there is something to restore.
 */
#include "game/ui/shop/offers/demo_backgrounds.h"

#include "engine/core/wait.h"
#include "game/api/routes.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/locations/locations_controller.h"
#include "game/battle/view/effects/fx_containers.h"
#include "game/battle/view/projectiles/projectile_view.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/meta/upgrades/upgrade_keys.h"
#include "game/ui/shop/offers/demo_set.h"

namespace Tovaru::Game {

using engine::CancelToken;

namespace {

constexpr const char* kGothicCastleLook = "castle_gothic";
constexpr const char* kLightArchersLook = "defenders_light";
constexpr float kDemoHeroPower = 0.7f;
constexpr float kDemoFireballScale = 6;

World& DemoWorld() { return The<Systems::IGameController>().GetWorld(); }

// One a frame, so that each effect is seen.
engine::Task<> ReplayUpgrades(DemoSet set, CancelToken stop) {
  // Categories go first, then properties: 2 categories and 5 properties take 7 frames. A cancelled
  // wait throws and ends the replay at once.
  auto& upgrades = The<MetaUpgradeManager>();
  for (const auto& [key, level] : set.categories) {
    co_await engine::NextFrame(stop);
    upgrades.SetUpgradeCategoryEffect(key, level);
  }
  for (const auto& [key, property] : set.battle.upgrades) {
    co_await engine::NextFrame(stop);
    upgrades.SendUpgradeEvent(key, *property);
  }
}

}  // namespace

void DemoBattleBackgroundController::SetViewRewards(std::span<const RewardPtr> rewards) {
  HideHomePage();
  // The rewards are copied, because the task goes on after this call returns and the caller's span
  // may be gone by then.
  setUp = SetUp({rewards.begin(), rewards.end()}, hidden.Token());
}

void DemoBattleBackgroundController::HideHomePage() {
  for (const Managers::Router::RoutRef& screen : The<Managers::Router::IRouter>().CurrentRouts().Items()) {
    if (!screen || RoutKey(screen->Data()->identifier) != Managers::Router::RoutKeys::Hub::hubBattlePage)
      continue;
    // Kept for Restore. If no such page is among the current routes, nothing is hidden here.
    hubRout = screen;
    return hubRout->GetObject().SetActive(false);
  }
}

engine::Task<> DemoBattleBackgroundController::SetUp(std::vector<RewardPtr> rewards, CancelToken stop) {
  try {
    co_await Play(std::move(rewards), stop);
  } catch (const engine::Cancelled&) {
    // The screen has hidden.
  } catch (...) {
    engine::LogCaught("An offer cannot be demonstrated");
    // A failure while the screen is still open restores the hub right away. After a cancel, OnHide
    // has already seen to that.
    if (!stop.IsCancelled()) OnHide();
  }
}

// Only a wait that is not called off comes back here, so this background is still there after each.
engine::Task<> DemoBattleBackgroundController::Play(std::vector<RewardPtr> rewards, CancelToken stop) {
  auto& battles = The<BattleManager>();
  auto& locations = The<LocationsController>();
  // Once this wait is over, SetViewRewards has stored the task in setUp, which OnHide needs if a
  // later step fails.
  co_await engine::NextFrame(stop);
  co_await engine::OrCancelled(locations.SpawnLocation(viewId), stop);
  locations.ShowLocation(viewId);
  cameraPositionContainer->Init();

  DemoSet set;
  Fill(set, rewards);
  // Comes after Fill, since it lowers or removes properties that Fill may have added or raised.
  set.KeepCloseToCastle();
  set.battle.locationViewId = viewId;
  battles.SetDemoState(true);
  co_await engine::OrCancelled(battles.OpenCustomLocation(set.battle), stop);
  co_await engine::NextFrame(stop);

  for (int32_t count = 0; count < spawns; ++count) battles.StartSpawnHubEnemy();
  co_await ReplayUpgrades(set, stop);
  co_await Finish(stop);
}

void DemoBattleBackgroundController::OnHide() {
  // Empty before the first SetViewRewards and after the restore has begun, so a repeated OnHide
  // does nothing.
  if (!setUp) return;
  // Cancelled before Restore waits on the task; otherwise the hub would come back only after the
  // whole demonstration had been set up.
  hidden.Cancel();
  Restore(*std::exchange(setUp, {}), hubRout).Forget();
}

// It outlives the background.
engine::Task<> DemoBattleBackgroundController::Restore(engine::Task<> setUp,
                                                       Managers::Router::RoutRef homePage) {
  // SetUp catches what Play throws, so a failed demonstration does not stop the restore. Waiting
  // here keeps the respawn below from running alongside a battle that is still being opened.
  co_await setUp;
  // Not when the router has hidden it meanwhile, for another page.
  if (homePage && homePage->CanvasGroup().Alpha() > 0) homePage->GetObject().SetActive(true);
  auto* battles = FindThe<BattleManager>();
  if (!battles) co_return;
  battles->SetDemoState(false);
  co_await battles->RespawnEnemyHubStoryLocation();
}

// ---- The four ----

void BoomCrossbowBackgroundController::Fill(DemoSet& set, std::span<const RewardPtr> rewards) const {
  set.AddOfferedGroups(rewards);
  set.AddOfferedHeroes(rewards);
  set.AddStartingGroups();
  // MakeCertain passes over a property that the set lacks, so the groups must be added first.
  set.MakeCertain(UnitPropertyKeys::boomDeadBodyChance);
}

engine::Task<> BoomCrossbowBackgroundController::Finish(CancelToken stop) const {
  using namespace Components;
  // The filter below runs once, so a hero without its RenderedTag after these frames keeps its
  // power.
  co_await engine::Frames(3, stop);
  Filter<HeroTag, RenderedTag, Power> heroes(DemoWorld(), Exclude<Components::Destroy>());
  for (auto hero : heroes) hero.Get<Power>().ApplyEffect(ExactData(kDemoHeroPower));
}

void FireMageBackgroundController::Fill(DemoSet& set, std::span<const RewardPtr> rewards) const {
  // Has to be the first step, because it assigns the whole upgrade list and would discard earlier
  // changes.
  set.AddStorylineSet(rewards);
  set.RaiseToTop(UnitPropertyKeys::fireballsSpeed);
}

engine::Task<> FireMageBackgroundController::Finish(CancelToken) const {
  using namespace Components;
  // Scales just the fireballs that are circling at this moment; it does not watch for later ones.
  Filter<CircleMoveComponent, ProjectileController> circling(DemoWorld());
  for (auto fireball : circling) {
    const auto* view =
        dynamic_cast<ProjectileViewController*>(fireball.Get<ProjectileController>().view.Get());
    auto* effect = view && view->Look() ? view->Look()->Find<VfxViewContainer>() : nullptr;
    if (effect) effect->SetScale(kDemoFireballScale);
  }
  return engine::Task<>::Done();
}

void GothicBackgroundController::Fill(DemoSet& set, std::span<const RewardPtr>) const {
  set.AddStartingGroups();
  // Overrides the player's castle look, which the DemoSet constructor filled in.
  set.battle.castleRigId = kGothicCastleLook;
}

void LightArcherBackgroundController::Fill(DemoSet& set, std::span<const RewardPtr> rewards) const {
  set.AddOfferedGroups(rewards);
  set.AddStartingGroups();
  set.MakeCertain(UnitPropertyKeys::reboundChance);
  set.battle.castleUnitRigId = kLightArchersLook;
}

}  // namespace Tovaru::Game
