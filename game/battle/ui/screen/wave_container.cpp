/*
 * Shows how far the battle has come: a bar for the current wave, a row of markers with rewards,
 * and the wave's health and damage. Init builds the markers and the filters over the world, and
 * OnFixedStep then compares the battle with what was shown last. The bar and the location bonus
 * are refreshed at each step, the markers only when a wave begins or is beaten, and the stats and
 * the sound only for a new wave. Disable drops the filters, which also stops the steps.
 */
#include "game/battle/ui/screen/wave_container.h"

#include "engine/audio/play.h"
#include "engine/scene/templates.h"
#include "foundation/base/amounts.h"
#include "foundation/base/logger.h"
#include "game/api/global_bonuses.h"
#include "game/battle/flow/records/battle_state.h"
#include "game/battle/ui/screen/battle_lookups.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

namespace {

WaveRewardRules RewardRulesOf(const BattleInfo& info, int32_t waveIndex) {
  return {.isFirstPass = info.Location().IsFirstPass(waveIndex),
          .isAtFront = info.IsAtFront(),
          .isKeysStorageFull = The<ShopState>().KeysStorage().IsFull()};
}

}  // namespace

void WaveItem::SwitchState(State state) {
  // Exactly one of the three is on. The link has two colours only, so Current and Next share one.
  currentState->SetActive(state == State::Current);
  nextState->SetActive(state == State::Next);
  completeState->SetActive(state == State::Complete);
  link->SetColor(state == State::Complete ? linkComplete : linkNext);
}

void WaveItem::SetNumber(int32_t number) const {
  for (const auto& text : levelTexts) {
    if (text) text->SetText(engine::ToText(number));
  }
}

void WaveItem::SetReward(WaveRewardKind kind) {
  auto& views = The<BattleRewardViews>();
  // The old view goes back first, or each refresh would leave one more under the same root.
  if (reward) views.Release(*reward);
  reward = views.GetInstance(kind, *rootRewards);
}

void WaveProgressBarContainer::SetWaveType(WaveType type) const {
  // A type without an entry keeps the look of the one before.
  const WaveProgressParam* look = FindBy(waveProgressParams, &WaveProgressParam::type, type);
  if (!look) return;
  fill->SetSprite(look->fill);
  icon->SetSprite(look->icon);
  SetShown(icon, bool(look->icon));
}

void WaveContainer::Init() {
  const BattleInfo& info = Needed(state->Info());
  // The copies are made once and kept, so a later Init only shows or hides them.
  while (std::ssize(markers) < kWaveMarkers)
    markers.emplace_back(&engine::Copy(waveItemTemplate->GetObject(), waveItemRoot.Get()).Get<WaveItem>());
  const size_t shown = std::min(markers.size(), info.Waves().size());
  for (size_t i = 0; i < markers.size(); ++i) {
    SetShown(markers[i], i < shown);
    // With 3 waves and at least as many markers, the first two are linked onwards and the third
    // ends the row.
    markers[i]->SetLinked(i + 1 < shown);
  }
  firstMarker = 1;
  // Together with the -1 below, this makes the first step count as a change, whatever the battle's
  // state.
  shownWave.reset();
  shownBeaten = -1;
  SetWaveType(WaveType::None);
  progressBar->SetProgress(0);

  ShowPropertyIcon(*waveImageDamage, UnitPropertyKeys::damage);
  ShowPropertyIcon(*waveImageHp, UnitPropertyKeys::health);
  cycles.emplace(BattleWorld());
  beaten.emplace(BattleWorld());
  // Fills everything in at once. For a battle without a result this also plays the sound of the
  // wave it starts with.
  OnFixedStep();
}

void WaveContainer::Disable() {
  cycles.reset();
  beaten.reset();
  SetWaveType(WaveType::None);
}

void WaveContainer::SetWaveType(WaveType type) {
  // Returns early when nothing changes, so it can be called at each step.
  if (std::exchange(shownType, type) == type) return;
  progressBar->SetWaveType(type);
  for (const auto& marker : markers) marker->SetWaveType(type);
}

void WaveContainer::OnFixedStep() {
  // The filters exist only between Init and Disable, so their absence means that there is nothing
  // to follow.
  const BattleInfo* info = cycles ? state->Info() : nullptr;
  if (!info || info->Waves().empty() || info->HasResult()) return;
  ShowProgress(*info);
  const auto* counter = beaten->First().TryGet<Components::CurrentInCompleteWave>();
  // Without a counter, no wave has been beaten yet.
  const int32_t beatenWaves = counter ? counter->lastWave : 0;
  // Both exchanges stand before the condition. Written inside it, the second would be skipped
  // whenever the first was true.
  const bool hasBeaten = std::exchange(shownBeaten, beatenWaves) != beatenWaves;
  const bool isNewWave = std::exchange(shownWave, info->CurrentWave()) != info->CurrentWave();
  if (hasBeaten || isNewWave) ShowMarkers(*info);
  const auto* bonuses = FindThe<IGBonusUpgradeManager>();  // some of them end while he fights
  const float bonus = bonuses ? bonuses->GetCurrencyUpgradePercent(CurrencyType::Soft) : 0;
  locationBonus->SetText(engine::ToText(bonus + info->Location().RewardFactor()));
  if (!isNewWave) return;
  engine::audio::PlaySound(HasBoss(info->CurrentWaveData()) ? "battle/boss" : "battle/horn");
  ShowStat(*waveStateHp, info->CurrentWaveData(), UnitPropertyKeys::health);
  ShowStat(*waveStateDamage, info->CurrentWaveData(), UnitPropertyKeys::damage);
}

void WaveContainer::ShowProgress(const BattleInfo& info) {
  const Entity cycle = cycles->First();
  const bool hasBegun = info.CurrentWave() > 0 || info.CurrentStep() > 0;
  // With no spawn cycle the bar is empty before the battle's first step and full after it.
  if (!cycle.IsAlive()) return progressBar->SetProgress(hasBegun ? 1 : 0);
  const auto& flow = cycle.Get<Components::FlowSpawnCycle>();
  // The bar follows the wave of the cycle itself. at throws if that index lies outside the list.
  const WaveData& wave = info.Waves().at(size_t(flow.wave));
  SetWaveType(HasBoss(wave) ? WaveType::Boss : WaveType::None);
  progressBar->SetProgress(WaveProgress(wave, flow.step, cycle.Get<Components::CooldownTrigger>().Percent()));
}

void WaveContainer::ShowStat(engine::ui::Label& label, const WaveData& wave,
                             const UnitPropertyKey& key) const {
  const WaveProperty* stat = FindBy(wave.properties, &WaveProperty::key, key);
  label.SetText(stat ? Utils::AmountUtils::ToPrettyString(stat->value) : "");
  // A missing value leaves the label blank. shownWave has been set by the time this runs, and 1 is
  // added because waves are counted from 0.
  if (!stat)
    DebugUtils::Error("WaveContainer", engine::Format("Wave {0} has no {1}", *shownWave + 1, key.Text()));
}

// The tick is the receipt: the next waves come by the clock, but only who beats a wave is paid.
void WaveContainer::ShowMarkers(const BattleInfo& info) {
  using enum WaveItem::State;
  const int32_t current = info.CurrentWave(), count = int32_t(info.Waves().size());
  // Starts from the previous first marker, so that must be kept between calls.
  firstMarker = FirstWaveMarker(firstMarker, current, count);
  // firstMarker counts from 1 and index from 0: a first marker of 5 gives index 4, which is shown
  // as 5.
  int32_t index = firstMarker - 1;
  for (const auto& marker : markers) {
    marker->SetNumber(index + 1);
    // With 2 waves beaten and index 3 current, indices 0 and 1 are complete, 2 and 3 current and 4
    // next. A wave that still stands stays current after the next one has come.
    marker->SwitchState(index < shownBeaten ? Complete : index <= current ? Current : Next);
    // The upper limit keeps markers beyond the last wave from reading past the list. Beaten waves
    // show no reward any more.
    const bool isToCome = index >= shownBeaten && index < count;
    marker->SetReward(isToCome ? MarkOfWave(info.Waves()[size_t(index)], RewardRulesOf(info, index))
                               : WaveRewardKind::None);
    ++index;
  }
}

}  // namespace Tovaru::Game
