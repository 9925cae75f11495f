/*
 * Decides whether a battle or a hub location may begin, describes its record and hands the work to
 * the stage. The record is passed as a function, which the stage calls once the old field is
 * cleared, and again on a retry. The phase in BattleState is the shared truth: the stage sets most
 * of its changes, and the questions asked here, such as IsBattle or IsFieldFree, are answered from
 * it. Pause, alerts and the chosen speed meet in ApplySpeed, which sets the one time scale.
 * Changes of the army lead to a delayed renewal of the hub location.
 */
#include "game/battle/flow/lifecycle/battle_manager.h"

#include "engine/core/wait.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/tqgc.h"
#include "game/battle/flow/locations/hell_mode_location_generator.h"
#include "game/battle/flow/rewards/battle_payout.h"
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
  // Without a view id of its own the wish needs a location, which is read here unchecked.
  return locationViewId.empty() ? location->Data().viewId : locationViewId;
}

BattleManager::BattleManager(IBattleStage& stage, BattleState& state, StorylineState& storyline,
                             MetaState& meta, TimeManager& time)
    : stage(stage),
      state(state),
      storyline(storyline),
      meta(meta),
      time(time),
      wallet(The<HubConfig>().currencies),
      upgrades(wallet, state),
      multiplier(wallet, state, *this) {
  bag += time.OnTick().Subscribe([this](float) { HoldBehindAlert(); });
  if (The<BattleRewardConfig>().useSpeedX2Timer)
    bag += time.OnTick().Subscribe([this](float) { SpendDoubleSpeed(); });
  // The bag is the last member and so the first to be destroyed: offers and subscriptions end
  // while the wallet, the upgrades and the multiplier still exist.
  bag += DI::Offer<BattleCurrencyManager>(&wallet);
  bag += DI::Offer<BattleUpgradeManager>(&upgrades);
  bag += DI::Offer<CurrencyMultiplyManager>(&multiplier);
  bag += DI::Offer<BattleManager>(this);
  bag += DI::Offer<IBattleFlow>(this);
  bag += DI::Offer<IBattleManager>(this);
  bag += state.Phase().Subscribe([this](FieldPhase phase) { OnPhase(phase); });
  if (const auto* army = FindThe<SlotManager>())
    bag += army->OnUpdateSlot().Subscribe([this](int32_t) { OnArmyChanged(); });
  if (const auto* heroes = FindThe<HeroesManager>()) {
    bag += heroes->OnUpdateHero().Subscribe([this, heroes](const std::string& hero) {
      // A hero who is not selected does not stand in the hub, so his changes need no renewal.
      if (heroes->HeroIsSelect(hero)) OnArmyChanged();
    });
  }
  DebugUtils::Log("BattleManager", "Initialized");
}

BattleManager::~BattleManager() = default;

// ---- Battles ----

bool BattleManager::IsBattle() const { return Is(FieldPhase::Starting) || Is(FieldPhase::Battle); }

// Tells whether the start was accepted, not whether the battle is ready. Callers raise their event
// on true, which can be long before the field is set up.
bool BattleManager::Start(BattleType kind, IBattleStage::MakeRecord create) {
  if (IsStarting()) return false;
  // Set before the stage is called, which reads it to tell custom battles from those of the story.
  type = kind;
  auto createAll = [this, create = std::move(create)] {
    std::string viewId = create();
    // Needs the record that `create` has just made, so the two cannot change places.
    wallet.Init(state.Info()->CurrenciesInfo());
    multiplier.SetCurrency(CurrencyType::Hard, 0);  // so that every battle's record lists it
    return viewId;
  };
  stage.StartBattle(std::move(createAll)).Forget();
  return true;
}

void BattleManager::StartBattle(int32_t locationIndex) {
  const auto create = [this, locationIndex] {
    CreateStorylineBattle(locationIndex);
    return state.Info()->Location().Data().viewId;
  };
  if (Start(BattleType::None, create)) started.Raise(locationIndex);
}

void BattleManager::StartCustomBattle(CustomBattleData data) {
  // Copied out because `data` is moved into the function below, and both are needed again for the
  // event.
  const int32_t locationIndex = data.locationIndex;
  const BattleType kind = data.type;
  auto create = [this, data = std::move(data)] {
    slots->ResetBattleUpgrade();
    // Not a demo, so the castle looks in `data` are left aside.
    CreateCustomBattle(data, false);
    return data.ViewId();
  };
  if (Start(kind, std::move(create))) startedCustom.Raise(kind, locationIndex);
}

void BattleManager::StartHellModeBattle() {
  const HellModeLocationGenerator generator(The<HellModeConfig>());
  auto location =
      std::make_shared<LocationInfo>(std::make_shared<const LocationData>(generator.GenerateLocation()));
  // Hides the member of the same name: from here on `state` is the progress in hell mode, not the
  // battle's.
  const auto& state = The<HellModeState>();
  location->SetLastPassedWave(state.LastPaidWave(), true);  // also -1, for none
  location->SetCurrentWave(state.WaveRecord());
  StartWithOwnArmy(std::move(location), BattleType::HellMode, 0);
}

void BattleManager::StartHardModeBattle(int32_t locationIndex) {
  StartWithOwnArmy(Borrow(storyline.GetHardLocation(locationIndex)), BattleType::HardMode, locationIndex);
}

void BattleManager::StartWithOwnArmy(std::shared_ptr<LocationInfo> location, BattleType kind,
                                     int32_t locationIndex) {
  // The army and the upgrades are taken now, and a retry uses the same ones. The view id stays
  // empty, so the location's own is shown.
  StartCustomBattle({.location = std::move(location),
                     .type = kind,
                     .heroesId = slots->GetSelectHeroesId(),
                     .upgrades = meta.GetStorylineProperties(),
                     .locationIndex = locationIndex});
}

void BattleManager::EndBattle(const BattleInfo& info) {
  // Lets each battle end once: after the first call the phase is no longer Battle.
  if (!Is(FieldPhase::Battle)) return;
  // Raised before the phase changes, so listeners still find IsBattle true. One of them may close
  // the battle, and the second check keeps Ended from overwriting Closing.
  ended.Raise(info.Progress());
  if (Is(FieldPhase::Battle)) state.SetPhase(FieldPhase::Ended);  // nobody has closed it meanwhile
}

void BattleManager::TakeDoubledReward() {
  if (state.Info()) PayDoubledReward(state.Info()->RewardInfo());
}

void BattleManager::CloseBattle() {
  if (IsClosing()) return;
  // Listeners are told before the stage begins to clear, while the record can still be read.
  // Without a record they get location 0.
  closed.Raise(CurrentLocation());
  stage.CloseBattle().Forget();
}

void BattleManager::OnPhase(FieldPhase phase) {
  // Drops a renewal that is still waiting, which would otherwise replace the location now being
  // set up.
  if (!IsLocationOpen()) armyChange.Kill();  // what comes next shows the latest
  auto* alerts = FindThe<AlertsFeature>();
  const bool holdsBadgesBack = alerts && (IsBattle() || phase == FieldPhase::Ended);
  // The new blocker is added before the assignment lets go of the old one, so badges do not slip
  // through between two phases of a battle.
  badgeBlocker = holdsBadgesBack ? alerts->AddBlocker(AlertKinds::Badge) : engine::Subscription();
}

// ---- Speed ----

void BattleManager::SetPauseState(bool isPaused) {
  // Refuses just the pausing. Ending a pause has to work after the result too, as the controller
  // does it then.
  if (isPaused && state.Info() && state.Info()->HasResult()) return;
  isPausing = isPaused;
  // The index is not touched by a pause, so the speed from before it returns.
  SetBattleSpeed(speedIndex);
}

// Alerts come by themselves, and nobody could defend the castle behind them.
void BattleManager::HoldBehindAlert() {
  // Asked on each tick, but the speed is applied just when the answer changes. It is kept apart
  // from `isPausing`, so an alert that closes does not end the player's own pause. The ticks have
  // to go on at time scale 0, or the time would never run again.
  const auto* alerts = FindThe<AlertsFeature>();
  const bool isHidden = IsFought() && alerts && alerts->IsAnyAlertSeen();
  if (std::exchange(isBehindAlert, isHidden) != isHidden) ApplySpeed();
}

void BattleManager::SetBattleSpeed(int32_t index) {
  speedIndex = index;
  // The state turns the index into the speed that ApplySpeed reads, so it has to be told first.
  state.SetBattleSpeed(index);
  ApplySpeed();
}

void BattleManager::ApplySpeed() { time.SetTimeScale(IsPausing() ? 0 : state.BattleSpeed().Get()); }

void BattleManager::InitBattleSpeed() {
  // Clears the player's pause but not the one behind an alert, which lasts as long as the alert is
  // seen.
  isPausing = false;
  SetBattleSpeed(AssetConfig<BattleConfig>().defaultBattleSpeedIndex);
}

bool BattleManager::IsFought() const {
  // The phase stays Battle between the result and the end screen, so the result has to be checked
  // as well.
  return Is(FieldPhase::Battle) && state.Info() && !state.Info()->HasResult();
}

void BattleManager::SpendDoubleSpeed() {
  BattleSpeedInfo& boost = state.SpeedInfo();
  if (IsPausing() || !IsFought() || !boost.IsActive()) return;
  boost.TickTimer(time.DeltaTime());  // the time in the background costs nothing
  // When the timer has run out, the boost is refilled and switched off before the default speed
  // returns. Otherwise the next tick would count it down again.
  if (boost.Timer() > 0) return;
  boost.ResetTimer();
  boost.SetSpeedState(false);
  InitBattleSpeed();
}

// ---- The location behind the hub ----

bool BattleManager::IsFieldFree() const {
  // Ended counts as free: behind the end screen a location may already be asked for. A refusal is
  // logged, so this is meant for requests and not for mere questions.
  const bool isFree = !IsBattle() && !IsClosing();
  if (!isFree) DebugUtils::Warning("BattleManager", "A location is asked for in the middle of a battle");
  return isFree;
}

void BattleManager::CreateStorylineBattle(int32_t locationIndex) {
  slots->ResetBattleUpgrade();
  state.CreateStorylineBattle(locationIndex, slots->GetSelectHeroesId());
}

void BattleManager::CreateCustomBattle(const CustomBattleData& data, bool isDemo) {
  // Makes the record first, since the setters of the castle's looks do nothing without one.
  state.CreateCustomBattle(data.location, data.type, data.locationIndex);
  if (isDemo) {
    SetCastleRigId(data.castleRigId);
    SetCastleUnitRigId(data.castleUnitRigId);
  }
  state.CreateBattleProperties(data.upgrades);
  state.CreateBattleArmy(data.heroesId);
}

engine::Task<> BattleManager::OpenCustomLocation(CustomBattleData data) {
  if (!IsFieldFree()) return {};
  // The function keeps `data` whole and just reads it, because the stage may call it again after a
  // failure.
  return stage.ShowLocation([this, data = std::move(data)] {
    CreateCustomBattle(data, true);
    return data.ViewId();
  });
}

engine::Task<> BattleManager::CloseLocation() {
  return IsFieldFree() ? stage.CloseLocation() : engine::Task<>();
}

// Its enemies are those of the next battle, also while it stands at a place where a chest waits.
engine::Task<> BattleManager::RespawnEnemyHubStoryLocation() {
  if (!IsFieldFree()) co_return;
  co_await stage.ShowLocation([this] {
    CreateStorylineBattle(storyline.GetNextLocation());
    // Done here because this way does not pass through Start, which does it for battles.
    wallet.Init(state.Info()->CurrenciesInfo());
    return storyline.ChosenLocations()[size_t(storyline.HubLocation())].Data().viewId;
  });
  // Asks once more whether the field is free, as the set-up took time.
  StartSpawnHubEnemy();
}

engine::Task<> BattleManager::BringHub() {
  // A location without enemies, such as a demo, is replaced as well. One that is already coming is
  // just waited for.
  if (!IsHubSpawn() && !IsHubChanging() && !IsBattle()) RespawnEnemyHubStoryLocation().Forget();
  // Holds a weak reference, so the wait also ends when the manager is gone.
  const auto isThere = [self = engine::Ref<BattleManager>(this)] {
    return !self || self->IsLocationOpen() || self->IsBattle();
  };
  if (!isThere()) co_await engine::Until(isThere);
}

// A burst of changes is one. Under a demo the army is not seen, and the way back from there sets all up anew.
void BattleManager::OnArmyChanged() {
  constexpr float kQuietSeconds = 0.4f;
  if (isDemo || !(IsHubSpawn() || IsHubChanging())) return;
  // Each change starts the wait anew: with changes at 0, 0.3 and 0.5 seconds, the location is
  // renewed once, at 0.9.
  armyChange.Kill();
  armyChange = engine::Tween::After(kQuietSeconds, [this] { RespawnEnemyHubStoryLocation().Forget(); });
  // Counted in real time, so that neither a pause nor the battle's speed alters the wait.
  armyChange.SetRealTime().SetTarget(*this);
}

void BattleManager::StartSpawnHubEnemy() {
  if (IsFieldFree()) stage.LetHubEnemiesCome(true);
}

void BattleManager::EndSpawnHubEnemy() {
  // Without this check the stage would set the phase to Location in the middle of whatever else is
  // going on, such as a battle's start.
  if (IsHubSpawn()) stage.LetHubEnemiesCome(false);
}

void BattleManager::SetCastleRigId(std::string id) {
  // Without a record the look is dropped, not kept for the next one.
  if (state.Info()) state.Info()->SetCastleRigId(std::move(id));
}

void BattleManager::SetCastleUnitRigId(std::string id) {
  if (state.Info()) state.Info()->SetCastleUnitRigId(std::move(id));
}

}  // namespace Tovaru::Game
