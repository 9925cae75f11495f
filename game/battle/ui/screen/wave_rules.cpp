/*
 * Answers what the wave panel should show, from configs and plain values alone, with no state kept
 * between calls. For the reward mark, MarkOfWave gathers candidates through AddThoseWorthAMark,
 * which translates currencies with WaveKindOf, and then picks one. The order of gathering matters,
 * because the first candidate wins when no chest or pack outranks it.
 */
#include "game/battle/ui/screen/wave_rules.h"

namespace Tovaru::Game {

namespace {
// A currency without a mark of its own gives None, which the caller takes as a sign to skip the
// reward.
WaveRewardKind WaveKindOf(CurrencyType currency) {
  switch (currency) {
    case CurrencyType::Hard:
      return WaveRewardKind::CurrencyHard;
    case CurrencyType::Soft2:
      return WaveRewardKind::CurrencySoft2;
    case CurrencyType::Keys:
      return WaveRewardKind::CurrencyKeys;
    case CurrencyType::VersusStars:
      return WaveRewardKind::CurrencyStars;
    default:
      return WaveRewardKind::None;
  }
}

// The type is kept beside the kind because packs are counted by type: crystals and keys differ in
// kind, yet both are RewardType::Currency.
struct WorthAMark {
  RewardType type;
  WaveRewardKind kind;
};

void AddThoseWorthAMark(const std::vector<RewardPtr>& rewards, WaveRewardRules rules,
                        std::vector<WorthAMark>& marks) {
  constexpr double kLeast = 0.01;
  // The exchange below clears this flag, so a call passes over at most one Keys reward.
  bool hidesKeys = rules.isKeysStorageFull || !rules.isAtFront;
  for (const RewardPtr& reward : rewards) {
    if (const auto* money = dynamic_cast<const CurrencyReward*>(reward.get())) {
      const WaveRewardKind kind = WaveKindOf(money->currency);
      if (money->amount <= kLeast || kind == WaveRewardKind::None) continue;  // every wave brings gold
      if (money->currency == CurrencyType::Keys && std::exchange(hidesKeys, false)) continue;
      marks.push_back({RewardType::Currency, kind});
    } else if (const auto* gold = dynamic_cast<const SoftCurrencyReward*>(reward.get())) {
      if (gold->amount > kLeast) marks.push_back({RewardType::SoftCurrency, WaveRewardKind::CurrencySoft});
    } else if (dynamic_cast<const ChestReward*>(reward.get())) {
      marks.push_back({RewardType::Chest, WaveRewardKind::Chest});
    }
  }
  // Points get a pass of their own so that they stand behind the other marks of the same list and
  // win only if nothing else is there.
  for (const RewardPtr& reward : rewards) {
    const auto* points = dynamic_cast<const BattlePassExperienceReward*>(reward.get());
    if (points && points->amount > 0 && rules.isAtFront)
      marks.push_back({points->Type(), WaveRewardKind::BattlePassExp});
  }
}

}  // namespace

// The index counts from 0 and markers from 1, so index 6 is still marker 7, the last of the first
// page. At index 7 the next page would begin at 8, but with 10 waves it is pulled back to 4, to
// keep all seven markers in use. One call turns one page at most, and none turns back.
int32_t FirstWaveMarker(int32_t first, int32_t waveIndex, int32_t waveCount) {
  const int32_t last = first + kWaveMarkers - 1;
  if (waveIndex < last) return first;
  return std::min(last + 1, waveCount - kWaveMarkers + 1);
}

float WaveProgress(const WaveData& wave, int32_t step, float left) {
  float total = 0, done = 0;
  for (int32_t i = 0; i < std::ssize(wave.steps); ++i) {
    const float duration = wave.steps[size_t(i)].duration;
    total += duration;
    // Earlier steps count in full, the running one by the part already spent, and later ones only
    // towards the total.
    if (i <= step) done += i < step ? duration : duration * (1 - left);
  }
  // A wave without steps, or with steps of no length, gives 0 instead of a division by zero.
  return total > 0 ? done / total : 0;
}

// An entry for bosses with a count of 0 does not make it a boss wave.
bool HasBoss(const WaveData& wave) {
  return std::ranges::any_of(wave.steps, [](const StepData& step) {
    const UnitsCount* bosses = FindBy(step.units, &UnitsCount::type, ClassType::Boss);
    return bosses && bosses->count > 0;
  });
}

WaveRewardKind MarkOfWave(const WaveData& wave, WaveRewardRules rules) {
  std::vector<WorthAMark> marks;
  // These go in first, so on a first pass their leading mark comes ahead of those from the regular
  // rewards.
  if (rules.isFirstPass) AddThoseWorthAMark(wave.saveRewards, rules, marks);
  AddThoseWorthAMark(wave.rewards, rules, marks);
  if (marks.empty()) return WaveRewardKind::None;
  if (std::ranges::count(marks, RewardType::Chest, &WorthAMark::type) > 0) return WaveRewardKind::Chest;
  // Two rewards of the same currency make a pack too. Soft currency given as a SoftCurrencyReward
  // has another type and does not count towards it.
  if (std::ranges::count(marks, RewardType::Currency, &WorthAMark::type) > 1)
    return WaveRewardKind::CurrencyPack;
  return marks.front().kind;
}

}  // namespace Tovaru::Game
