#include "game/battle/flow/lifecycle/battle_manager.h"

#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/tqgc.h"
#include "game/battle/flow/locations/hell_mode_location_generator.h"
#include "game/core/asset_config.h"
#include "game/core/configs/battle_config.h"
#include "game/core/configs/hub_config.h"
#include "game/core/time_manager.h"
#include "game/meta/hell_mode/hell_mode_state.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_state.h"

namespace Tovaru::Game {

using GameCore::Features::Alerts::AlertKinds;
using GameCore::Features::Alerts::AlertsFeature;

const std::string& CustomBattleData::ViewId() const {
  return locationViewId.empty() ? location->Data().viewId : locationViewId;
}

BattleManager::BattleManager(BattleState& state, StorylineState& storyline, MetaState& meta,
                             TimeManager& time)
    : state(state),
      storyline(storyline),
      meta(meta),
      time(time),
      wallet(The<HubConfig>().currencies),
      upgrades(wallet, state),
      multiplier(wallet, state, *this) {
  if (The<BattleRewardConfig>().useSpeedX2Timer)
    bag += time.OnTick().Subscribe([this](float) { SpendDoubleSpeed(); });
  bag += DI::Offer<BattleCurrencyManager>(&wallet);
  bag += DI::Offer<BattleUpgradeManager>(&upgrades);
  bag += DI::Offer<CurrencyMultiplyManager>(&multiplier);
  bag += DI::Offer<BattleManager>(this);
  bag += DI::Offer<IBattleFlow>(this);
  bag += DI::Offer<IBattleManager>(this);
  if (const auto* army = FindThe<SlotManager>())
    bag += army->OnUpdateSlot().Subscribe([this](int32_t) { OnArmyChanged(); });
  if (const auto* heroes = FindThe<HeroesManager>()) {
    bag += heroes->OnUpdateHero().Subscribe([this, heroes](const std::string& hero) {
      if (heroes->HeroIsSelect(hero)) OnArmyChanged();
    });
  }
  DebugUtils::Log("BattleManager", "Initialized");
}

BattleManager::~BattleManager() = default;

// ---- Battles ----

bool BattleManager::BeginStart(BattleType kind) {
  if (isStarting) return false;
  ForgetHub();
  isClosing = false;
  isBattle = isStarting = true;
  type = kind;
  BlockBadgesShow(true);
  return true;
}

void BattleManager::StartBattle(int32_t locationIndex) {
  if (!BeginStart(BattleType::None)) return;
  wanted = locationIndex;
  started.Raise(locationIndex);
}

void BattleManager::StartCustomBattle(CustomBattleData data) {
  if (!BeginStart(data.type)) return;
  const int32_t locationIndex = data.locationIndex;
  wanted = std::move(data);
  startedCustom.Raise(type, locationIndex);
}

void BattleManager::StartAgain() {
  if (const auto* custom = std::get_if<CustomBattleData>(&wanted)) return StartCustomBattle(*custom);
  StartBattle(std::get<int32_t>(wanted));
}

std::string BattleManager::CreateBattle() {
  const auto* custom = std::get_if<CustomBattleData>(&wanted);
  if (custom) {
    slots->ResetBattleUpgrade();
    state.CreateCustomBattle(custom->location, custom->type, custom->locationIndex);
    state.CreateBattleProperties(custom->upgrades);
    state.CreateBattleArmy(custom->heroesId);
  } else {
    CreateStorylineBattle(std::get<int32_t>(wanted));
  }
  wallet.Init(state.Info()->CurrenciesInfo());
  multiplier.SetCurrency(CurrencyType::Hard, 0);  // so that every battle's record lists it
  return custom ? custom->ViewId() : state.Info()->Location().Data().viewId;
}

void BattleManager::StartHellModeBattle() {
  const HellModeLocationGenerator generator(The<HellModeConfig>());
  auto location =
      std::make_shared<LocationInfo>(std::make_shared<const LocationData>(generator.GenerateLocation()));
  const auto& state = The<HellModeState>();
  location->SetLastPassedWave(state.LastPaidWave(), false);
  location->SetCurrentWave(state.WaveRecord());
  StartWithOwnArmy(std::move(location), BattleType::HellMode, 0);
}

void BattleManager::StartHardModeBattle(int32_t locationIndex) {
  StartWithOwnArmy(Borrow(storyline.GetHardLocation(locationIndex)), BattleType::HardMode, locationIndex);
}

void BattleManager::StartWithOwnArmy(std::shared_ptr<LocationInfo> location, BattleType kind,
                                     int32_t locationIndex) {
  StartCustomBattle({.location = std::move(location),
                     .type = kind,
                     .heroesId = slots->GetSelectHeroesId(),
                     .upgrades = meta.GetStorylineProperties(),
                     .locationIndex = locationIndex});
}

void BattleManager::EndBattle(const BattleInfo& info) {
  ended.Raise(info.Progress());
  isBattle = false;
}

void BattleManager::CloseBattle() {
  if (std::exchange(isClosing, true)) return;
  BlockBadgesShow(false);
  closed.Raise(CurrentLocation());
  LeaveBattle();
}

void BattleManager::LeaveBattle() {
  BlockBadgesShow(false);
  isBattle = isStarting = isPausing = false;
}

void BattleManager::BlockBadgesShow(bool isBlocked) {
  badgeBlocker.End();
  engine::Ref<AlertsFeature> alerts = FindThe<AlertsFeature>();
  if (!isBlocked || !alerts) return;
  alerts->AddBlocker(this, AlertKinds::Badge);
  badgeBlocker = engine::Subscription::Do([alerts, this] {
    if (alerts) alerts->RemoveBlocker(this);
  });
}

// ---- Speed ----

void BattleManager::SetPauseState(bool isPaused) {
  if (isPaused && state.Info() && state.Info()->HasResult()) return;
  isPaused ? time.SetTimeScale(0) : SetBattleSpeed(speedIndex);
  isPausing = isPaused;
}

void BattleManager::SetBattleSpeed(int32_t index) {
  speedIndex = index;
  state.SetBattleSpeed(index);
  time.SetTimeScale(state.BattleSpeed().Get());
}

void BattleManager::InitBattleSpeed() { SetBattleSpeed(AssetConfig<BattleConfig>().defaultBattleSpeedIndex); }

void BattleManager::SpendDoubleSpeed() {
  BattleSpeedInfo& boost = state.SpeedInfo();
  if (isPausing || !isBattle || !boost.IsActive()) return;
  boost.TickTimer(time.DeltaTime());  // the time in the background costs nothing
  if (boost.Timer() > 0) return;
  boost.ResetTimer();
  boost.SetSpeedState(false);
  InitBattleSpeed();
}

// ---- The location behind the hub ----

bool BattleManager::RefusesLocation() const {
  const bool isBusy = isBattle || isClosing;
  if (isBusy) DebugUtils::Warning("BattleManager", "A location is asked for in the middle of a battle");
  return isBusy;
}

void BattleManager::CreateStorylineBattle(int32_t locationIndex) {
  slots->ResetBattleUpgrade();
  state.CreateStorylineBattle(locationIndex, slots->GetSelectHeroesId());
}

// Its enemies are those of the next battle, also while it stands at a place where a chest waits.
void BattleManager::OpenStorylineLocation() {
  CreateStorylineBattle(storyline.GetNextLocation());
  wallet.Init(state.Info()->CurrenciesInfo());
  locationShown.Raise(storyline.ChosenLocations()[size_t(storyline.HubLocation())].Data().viewId);
}

void BattleManager::ForgetHub() {
  respawn.Cancel();
  armyChange.Kill();
  isHubSpawn = isHubComing = false;
}

void BattleManager::OpenCustomLocation(const CustomBattleData& data) {
  if (RefusesLocation()) return;
  ForgetHub();
  state.CreateCustomBattle(data.location, data.type, data.locationIndex);
  SetCastleRigId(data.castleRigId);
  SetCastleUnitRigId(data.castleUnitRigId);
  state.CreateBattleProperties(data.upgrades);
  state.CreateBattleArmy(data.heroesId);
  locationShown.Raise(data.ViewId());
}

void BattleManager::CloseLocation() {
  if (RefusesLocation()) return;
  ForgetHub();
  locationClosed.Raise(CurrentLocation());
}

engine::Task<> BattleManager::RespawnEnemyHubStoryLocation() {
  if (RefusesLocation()) co_return;
  CloseLocation();
  isHubComing = true;
  const engine::CancelToken token = respawn.Token();
  co_await engine::Until([this] { return !IsLocationOpen(); }, token);
  OpenStorylineLocation();
  co_await engine::Until([this] { return IsLocationOpen(); }, token);
  StartSpawnHubEnemy();
}

// A burst of changes is one. Under a demo the army is not seen, and the way back from there sets all up anew.
void BattleManager::OnArmyChanged() {
  constexpr float kQuietSeconds = 0.4f;
  if (isDemo || !(isHubSpawn || isHubComing)) return;
  armyChange.Kill();
  armyChange = engine::Tween::After(kQuietSeconds, [this] { RespawnEnemyHubStoryLocation().Forget(); });
  armyChange.SetRealTime().SetTarget(*this);
}

void BattleManager::StartSpawnHubEnemy() {
  if (RefusesLocation()) return;
  isHubSpawn = true;
  isHubComing = false;
  hubSpawnStarted.Raise();
}

void BattleManager::EndSpawnHubEnemy() {
  isHubSpawn = false;
  hubSpawnEnded.Raise();
}

void BattleManager::SetCastleRigId(std::string id) {
  if (state.Info()) state.Info()->SetCastleRigId(std::move(id));
}

void BattleManager::SetCastleUnitRigId(std::string id) {
  if (state.Info()) state.Info()->SetCastleUnitRigId(std::move(id));
}

}  // namespace Tovaru::Game
