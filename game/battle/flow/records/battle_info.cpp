/*
 * Keeps the account of one battle: where it is fought, which properties are open, how far the
 * waves have come and how it ended. The base class fixes the order of steps, and the classes for
 * the story and for the other battles fill in what is recorded and reported. Each beaten wave is
 * recorded when it falls; the result is set once, and Complete then settles the rewards and hands
 * them to the storyline.
 */
#include "game/battle/flow/records/battle_info.h"

#include "foundation/base/guid.h"
#include "game/api/quest_events.h"
#include "game/battle/flow/records/battle_properties_info.h"
#include "game/meta/hell_mode/hell_mode_state.h"
#include "game/meta/offers/offer_events.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/meta/versus/clans_versus_state.h"

namespace Tovaru::Game {
namespace {

AnalyticsManager::PropertyLevels LevelsOf(const BattleInfo::OpenProperties& properties) {
  AnalyticsManager::PropertyLevels levels;
  for (const auto& [key, property] : properties) levels.emplace_back(key, property->Level());
  return levels;
}

LocationInfo& Existing(const std::shared_ptr<LocationInfo>& location, int32_t index) {
  if (!location) throw std::out_of_range(engine::Format("There is no location {0} to fight at", index));
  return *location;
}

}  // namespace

// lastRecordWave is read through location, as place has been moved from by then. Members are
// initialised in the order they are declared, so location has to be declared before it.
BattleInfo::BattleInfo(StorylineState& storyline, MetaState& meta, std::shared_ptr<LocationInfo> place,
                       BattleType type, int32_t locationIndex)
    : storyline(storyline),
      meta(meta),
      location(std::move(place)),
      type(type),
      guid(GuidUtils::Generate()),
      lastRecordWave(Existing(location, locationIndex).CurrentWave()) {
  progress.currentLocation = locationIndex;
  progress.castleRigId = meta.PlayerState().CastleRigId();
  progress.castleUnitRigId = meta.PlayerState().CastlePeopleRigId();
  OpenProperties open;
  for (const auto& [key, property] : meta.PropertiesInfo()->Properties()) {
    if (meta.PropertiesInfo()->IsOpened(key)) open.emplace_back(key, property);
  }
  CacheOpen(std::move(open));
}

void BattleInfo::InitPropsCache(const BattlePropertiesInfo& properties) {
  CacheOpen({properties.Properties().begin(), properties.Properties().end()});
}

void BattleInfo::CacheOpen(OpenProperties properties) {
  openProperties = std::move(properties);
  progress.openMetaProperties.emplace();
  for (const auto& [key, property] : openProperties) progress.openMetaProperties->push_back(key);
}

bool BattleInfo::IsAtFront() const {
  return Game::IsAtFront(CurrentLocation(), type == BattleType::HardMode
                                                ? storyline.LastPassedHardLocationIndex()
                                                : storyline.LastPassedLocation());
}

const std::vector<WaveData>& BattleInfo::Waves() const { return location->Data().waves; }

void BattleInfo::NextWave() {
  if (!CheckNextWave()) {
    progress.currentWave = 0;
    return;
  }
  ++progress.currentWave;
  currentStep = 0;
  // Asked again after the step, so it tells whether the wave just entered is the last.
  lastWave = !CheckNextWave();
}

// At once, as who closes the game keeps what the wave has paid, and must not earn it again.
void BattleInfo::NoteBeatenWave(int32_t index) {
  CompleteWaveEventModule::OnEvent(index, type);  // first: a quest may take the record as its head start
  // Index 4 makes 5 beaten waves, and max keeps a lower index from taking any back.
  beatenWaves = std::max(beatenWaves, index + 1);
  // Has to come before RecordWaves, as hell mode reads LastPassedWave there.
  Location().SetLastPassedWave(index, false);
  RecordWaves(beatenWaves);
}

void BattleInfo::SetBattleResult(BattleResult value) {
  // The first result stays, whatever is decided later.
  if (HasResult()) return;
  progress.result = value;
  result = value;
}

void BattleInfo::Complete() {
  if (std::exchange(isCompleted, true)) return;
  const bool isWin = progress.result == BattleResult::Win;
  // Comes before the rewards are handed over, since it may add the gold for an ad to them.
  RecordResult(isWin);
  meta.RandomHardUpgradeInfo().OnEndBattle();
  lastWave = false;
  // A hell mode battle that is not won is not marked as a defeat.
  rewardInfo->isDefeat = !isWin && type != BattleType::HellMode;
  storyline.UpdateLastResult(rewardInfo);
}

void BattleInfo::OfferGoldForAd() {
  const double gold = rewardInfo->GetCurrency(CurrencyType::Soft);
  // The amount offered for the ad equals what the rewards hold: 50 earned, 50 offered.
  if (gold > 0) rewardInfo->AddAdsReward(CurrencyType::Soft, gold);
}

// ---- The story ----

StorylineBattleInfo::StorylineBattleInfo(StorylineState& storyline, MetaState& meta, int32_t locationIndex)
    : BattleInfo(storyline, meta, Borrow(storyline.GetLocation(locationIndex)), BattleType::None,
                 locationIndex) {}

void StorylineBattleInfo::RecordWaves(int32_t beaten) {
  // beaten is a count and the event takes an index: 3 beaten waves give 2. The last wave sends no
  // event here; passing the location has its own.
  if (storyline.SetLocationState(CurrentLocation(), beaten) && beaten < Location().CountWaves())
    OfferEvents::RegisterTriggerEvent(WavePassedTriggerEvent(CurrentLocation(), beaten - 1));
}

void StorylineBattleInfo::RecordResult(bool isWin) {
  OfferEvents::RegisterTriggerEvent(BattleStartTriggerEvent());
  storyline.GetLocation(storyline.GetNextLocation())->BattleComplete();
  if (isWin && storyline.SetPassedLocation(CurrentLocation(), false))
    OfferEvents::RegisterTriggerEvent(LocationPassedTriggerEvent(CurrentLocation()));
  // Reads the story after a win has been noted, so a first passed location already counts. The
  // location with index 0 offers no gold.
  if (storyline.LastPassedLocation() >= 0 && CurrentLocation() > 0) OfferGoldForAd();
}

void StorylineBattleInfo::ReportWaveComplete(bool isWin) const {
  The<AnalyticsManager>().ReportStorylineWaveComplete(LevelsOf(OpenMetaPropsCache()), CurrentLocation(),
                                                      CurrentWave(), CurrentStep(), isWin);
}

// ---- All others ----

void CustomBattleInfo::RecordWaves(int32_t beaten) {
  storyline.SetCustomLocationState(Location(), beaten);
  if (Type() != BattleType::HellMode) return;
  auto& hell = The<HellModeState>();
  hell.TryToSetWaveRecord(beaten);
  hell.NotePaidWave(Location().LastPassedWave());
}

void CustomBattleInfo::RecordResult(bool isWin) {
  if (isWin) storyline.SetCustomPassedLocation(Location(), false);
  if (Type() == BattleType::HellMode) OfferGoldForAd();
}

// These count their waves from 1.
void CustomBattleInfo::ReportWaveComplete(bool isWin) const {
  // The reports differ in the method and the id alone, so the method comes in as a member pointer.
  auto report = [&](auto how, int32_t locationId) {
    (The<AnalyticsManager>().*how)(LevelsOf(OpenMetaPropsCache()), locationId, CurrentWave() + 1,
                                   CurrentStep(), isWin);
  };
  switch (Type()) {
    case BattleType::HellMode:
      return report(&AnalyticsManager::ReportHellModeWaveComplete, CurrentLocation());
    case BattleType::HardMode:
      return report(&AnalyticsManager::ReportHardModeWaveComplete, CurrentLocation());
    case BattleType::None:
      return report(&AnalyticsManager::ReportCustomWaveComplete, CurrentLocation());
    case BattleType::ClansVersus:
      // The id reported is the point's own, not the battle's location index. A location of another
      // kind fails the cast and nothing is reported.
      if (const auto* point = dynamic_cast<const VersusPointInfo*>(&Location()))
        report(&AnalyticsManager::ReportClansVersusWaveComplete, point->Id());
  }
}

}  // namespace Tovaru::Game
