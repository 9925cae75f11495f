/*
 * Turns a fixed list of places into the groups of systems that one tick runs. Modules fill places
 * by name through the system table, which rejects unknown names and places already taken. The
 * constructor then walks the schedule, adds what was declared to its group and initialises the
 * root with the world. Declarations have to come before that: later ones reach the table but not
 * the groups. Named groups can be switched on and off, unnamed ones run in every tick.
 */
#include "game/battle/ecs/game_systems.h"

#include "foundation/base/di.h"

namespace Tovaru::Game::Systems {

namespace {

// The schedule and the switches below share these constants, because a group is found by its name
// alone.
constexpr const char* kPreBattle = "pre_battle_systems";
constexpr const char* kBattle = "battle_systems";
constexpr const char* kPreBattleView = "pre_battle_view_systems";
constexpr const char* kLateBattle = "late_battle_systems";
constexpr const char* kFinishBattle = "finishBattleSystemsName";

struct Group {
  const char* name;  // for those that are switched on and off
  std::vector<const char*> places;
};

// What one tick runs, in this order. A place may also be that of a component, which then ends there.
// clang-format off
const std::vector<Group>& Schedule() {
  // The order of groups, and of places within a group, is the running order. Moving an entry
  // changes which systems see a component before it ends, since places that end components stand
  // in the same list.
  static const std::vector<Group> schedule{
    {"", {  // global bonuses
      "GBonusCancelSystem", "BonusTriggerSystem", "AdsTriggerSystem", "GBonusActivationSystem",
      "GBonusConditionsOfActionSystem", "GBonusActivateSystem", "GBonusExecutionSystem", "GBonusEventSystem",
      "BonusUpdateCanvasSystem", "GBonusCancelActivationSystem"}},
    {"", {  // laboratories
      "MainLabConditionsOpenSystem", "LabCancelSystem", "LabConditionsOpenSystem", "LabConditionsLevelSystem",
      "LabTriggerSystem", "LabActivateSystem", "LabsExecutionSystem", "LabEventSystem", "LabLearnLimitSystem",
      "LabUpdateCanvasSystem"}},
    {"", {"TimerSystem", "OfflineSystem"}},
    {kPreBattle, {
      "PrepareBattleSystem", "SpawnPlayerUnitsWaveSystem", "SpawnEnemyUnitsFlowSystem", "SpawnEnemyUnitsHubSystem",
      "UnitSpawnSystem", "HeroSpawnSystem"}},
    {kBattle, {
      "UpdateSkinCollectionSystem",
      "UpgradeEffectSystem", "PlayerUnitsUpgradeSystem", "EnemyWavePropertySystem", "UnitsUpgradeSystem",
      // Who lost all health in the last frame dies now, before anybody acts.
      "ReceivedDeathBlowTag", "HealthCheckSystem",
      "ActivateSkillsSystem", "CancelExecutingSkillSystem",
      "FindTargetSystem",
      "SpawnEffectSystem", "MoveSystem", "MoveToTargetSkillSystem", "UnitMoveSystem",
      "ProjectileCircleMoveSystem", "ProjectileMoveSystem",
      "ExecutingSkillSystem",
      "CreateReboundBeamSystem", "PushEffectSystem", "EffectsSystem",
      // What the actions want to do to somebody's health is changed step by step, then done, then told.
      "PowerModificatorSystem", "CriticalChanceSystem", "ArmorSystem", "ReturnDamageSystem",
      "DeathTargetsByInvoker", "HealthChangeInvoker",
      "VampirismSystem", "LifetimeSystem", "ChangeHealthSystem",
      "HealthChangeForwardingSystem", "DeathByInvokerForwardingSystem",
      "EffectsWithConditionSystem",
      "FindTargetPermanentSystem",
      "SummonSystem",
      "ActivationTriggersSystem",
      "ProjectileReboundSystem",
      "TapRewardSystem", "BattleRewardSystem", "WaveRewardSystem",
      "LuckPropertySystem",
      "BattleTimerSystem"}},
    {kPreBattleView, {
      "CreateUnitViewSystem", "CreateProjectileViewSystem", "FxLifecycleSystem", "FXWithConditionSystem",
      "InjectGroupAnimationSystem", "CreateUIClickSystem"}},
    {"", {  // views
      "PathfinderSystem", "HitImpactSystem",
      "FSMHoldSystem", "FSMReturnSystem", "FSMAutoNextSystem", "FSMSwitchSystem", "FSMResetSystem",
      "FSMProcessingSystem", "FSMProcessingEventSystem", "IdleStateSystem", "RunStateSystem", "AttackStateSystem",
      "DeathStateSystem", "AnimationCancelSkillSystem", "AnimationEventSystem", "UpdateUIClickSystem"}},
    {kLateBattle, {"DestroyConditionSystem", "SfxSystem", "CheckDeadSystem"}},
    {kFinishBattle, {"CheckCompleteBattleSystem", "CheckCompleteWaveSystem"}},
    {"", {  // views of what goes
      "DestroyUnitViewSystem", "DestroyProjectileViewSystem", "FXWithConditionDestroySystem", "FxSimpleDestroySystem"}},
    {"", {"RelatedEntitiesSystem", "DestroyAuraEffectSystem", "DestroyUIClickSystem", "DestroySystem"}},
    {"", {  // what lives for one frame
      "ResetTriggersTag", "SelectedTargets", "HealthChanged", "CreateChangeHealth", "ChangeHealthDebug",
      "ProjectileSpawnPosition", "CreateSfx", "SkipConditionsTag", "AnimationEvent",
      "AdsEventSuccessOneFrameTag", "ReleaseViewTag", "UpgradeCategoryEffect", "SetColorTag", "UpdateCustomSkin"}},
  };
  return schedule;
}
// clang-format on

}  // namespace

void SystemTable::Declare(std::string name, Fill fill) {
  // Compares the text of the names, whole and with case, so a misspelt name finds no group and
  // throws at the declaration instead of leaving a system that silently never runs.
  auto has = [&](const Group& group) {
    return std::find(group.places.begin(), group.places.end(), name) != group.places.end();
  };
  if (std::none_of(Schedule().begin(), Schedule().end(), has))
    throw std::logic_error("The schedule has no place for " + name);
  // A place takes one filler. When it is taken, emplace leaves the first one in force, and the
  // name is still intact for the message because it was passed as a copy.
  if (!places.emplace(name, fill).second) throw std::logic_error("Two systems want the place of " + name);
}

// Gives the unfilled places in schedule order. Empty ones are no error: the constructor just
// passes over them.
std::vector<std::string> SystemTable::EmptyPlaces() const {
  std::vector<std::string> empty;
  for (const Group& group : Schedule()) {
    for (const char* place : group.places) {
      if (!places.contains(place)) empty.emplace_back(place);
    }
  }
  return empty;
}

GameSystems::GameSystems() {
  // Offered before the systems are added and initialised. The subscription is the last member, so
  // it is destroyed first, while the world and the root still exist.
  offered = DI::Offer<IGameController>(this);
  const auto& places = The<SystemTable>().places;
  for (const Group& group : Schedule()) {
    // A group is made even when none of its places is filled, so that switching it by name works
    // whatever the modules declared.
    SystemGroup& made = root.AddGroup(group.name);
    for (const char* place : group.places) {
      if (auto at = places.find(std::string_view(place)); at != places.end()) at->second(made);
    }
  }
  root.Init(world);
  // The groups have to exist by now, since they are switched by name. The two pre-battle groups
  // are left as they are and run from the first tick.
  SetBattleSystemsState(false);
  SetBattleFinishState(false);
}

// Spawning and the creation of views go on and off together.
void GameSystems::SetPreBattleSystemsState(bool isOn) {
  root.SetActive(kPreBattle, isOn);
  root.SetActive(kPreBattleView, isOn);
}

// The late group goes with the main one, but the checks for a finished battle have their own
// switch, so a battle can run without being won or lost.
void GameSystems::SetBattleSystemsState(bool isOn) {
  root.SetActive(kBattle, isOn);
  root.SetActive(kLateBattle, isOn);
}

void GameSystems::SetSystemState(std::string_view name, bool isOn) {
  // Several groups share the empty name, so it could not pick out one of them.
  if (name.empty()) throw std::invalid_argument("Groups without a name always run");
  root.SetActive(name, isOn);
}

void GameSystems::SetBattleFinishState(bool isOn) { root.SetActive(kFinishBattle, isOn); }

}  // namespace Tovaru::Game::Systems
