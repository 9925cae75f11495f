/*
 * Puts checks, payment and notices around HeroesState, which holds the levels and cards. An
 * upgrade is checked, paid, written to the state and only then reported. Cards and gifts first end
 * a loan of the same hero, so that they act on what the player owns. Loans come in through
 * OpenHero and leave through RemoveHero. SetCards hands surplus cards back to its caller, while
 * PostInit pays for those already in the save.
 */
#include "game/meta/heroes/heroes_manager.h"

#include "foundation/base/logger.h"
#include "game/api/quest_events.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/new_board_manager.h"
#include "game/meta/heroes/temporary_heroes.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/slots/slots_state.h"

namespace Tovaru::Game {

namespace {

// The value with which a unit's entry would start that stat, if it is one for that stat.
template <class TStat>
std::optional<float> StartValue(const Blueprints::EcsComponent* entry) {
  const auto* typed = dynamic_cast<const Blueprints::TypedEcsComponent<TStat>*>(entry);
  return typed ? std::optional(typed->GetComponent({}, {}).originValue) : std::nullopt;
}

}  // namespace

HeroesManager::HeroesManager(HeroesState& state, const SlotsState& slots, NewBoardManager& newBoard,
                             AnalyticsManager& analytics, const MainConfig& config,
                             const Blueprints::BlueprintsConfig* units)
    : state(state), slots(slots), newBoard(newBoard), analytics(analytics), config(config), units(units) {}

void HeroesManager::PostInit(bool areTablesCurrent) {
  if (!areTablesCurrent) return;
  // HeroesOpen returns copies, so taking cards from the state does not disturb the loop.
  for (const HeroSaveData& hero : state.HeroesOpen()) {
    const double gold = CalculateCardsToGold(hero.keyHero, state.GetSurplusCards(hero.keyHero));
    // A hero who is unavailable, or whose rarity has no worth, keeps his surplus until it can be
    // paid.
    if (gold <= 0) continue;
    state.CalculateNotAccquiredCards(hero.keyHero);
    money->AddCurrency(CurrencyType::Soft, gold);
  }
}

const engine::Event<const std::string&>& HeroesManager::OnAddedTemporaryHero() const {
  return state.TemporaryInfo().OnAddedHero();
}

bool HeroesManager::HeroIsSelect(const std::string& key) const {
  return slots.GetSlotIndexByIdHero(key) >= 0;
}

bool HeroesManager::IsTemporaryHero(const std::string& key) const {
  return state.TemporaryInfo().ContainsCurrent(key);
}

int64_t HeroesManager::GetEndTimeTemporaryHero(const std::string& key) const {
  return state.TemporaryInfo().GetEndTime(key);
}

HeroStats HeroesManager::GetHeroState(const std::string& key) const {
  const UpgradeHeroData* table = state.GetUpgradeData(key);
  const HeroStats* stats = table ? table->GetStats(state.GetLvlHero(key)) : nullptr;
  return stats ? *stats : GetUnitStats(key);
}

HeroStats HeroesManager::GetUnitStats(const std::string& key) const {
  HeroStats stats{.health = 0.1f, .power = 0};  // alive, at least
  const auto* unit = units ? units->GetUnitBlueprintDataById(key) : nullptr;
  if (!unit) return stats;
  // An entry for another stat gives nothing, and the value so far stays.
  for (const auto& entry : unit->components) {
    stats.health = StartValue<Components::Health>(entry.get()).value_or(stats.health);
    stats.power = StartValue<Components::Power>(entry.get()).value_or(stats.power);
  }
  return stats;
}

bool HeroesManager::ExpectKnown(const std::string& key) const {
  if (!state.IsKnown(key)) DebugUtils::Warning("HeroesManager", "There is no hero '" + key + "'");
  return state.IsKnown(key);
}

PurchaseCheck HeroesManager::CheckUpgradeHero(const std::string& key) const {
  if (!state.IsKnown(key)) return PurchaseCheck::Refused(Refusal::Unknown);
  if (!state.IsOpen(key)) return PurchaseCheck::Refused(Refusal::Closed);
  const LevelUpgradeData* next = state.GetNextLvlUpgrade(key);
  if (!next) return PurchaseCheck::Refused(Refusal::AtMaximum);
  const Price price{CurrencyType::Soft, next->price};
  // The price goes along with this refusal, so a hero with 9 of 10 cards can still be shown what
  // the level costs.
  if (state.GetCountCardHero(key) < next->countCardUpgrade) return {Refusal::NotEnoughCards, price};
  return PurchaseCheck::Of(price, *money);
}

bool HeroesManager::UpgradeHero(const std::string& key) {
  const PurchaseCheck check = CheckUpgradeHero(key);
  // The money comes last, so that no earlier refusal can cost anything. The check has already
  // covered all that the state asks of an upgrade, which is why the result of the call below is
  // not looked at.
  if (!ExpectKnown(key) || !check || !money->Buy(check.price)) return false;
  state.UpgradeHero(key);
  const int32_t level = state.GetLvlHero(key);
  analytics.ReportUpgradeHero(key, level);
  updated.Raise(key);
  UpgradeHeroEventModule::OnEvent(level);
  return true;
}

int32_t HeroesManager::SetCards(const std::string& key, int32_t count) {
  if (!ExpectKnown(key)) return 0;
  // This has to come before the cards are counted. A hero lent at level 3 would seem to need fewer
  // cards than he does at his own level 1, and the rest would be paid away.
  if (count > 0) state.TemporaryInfo().EndLoan(key);
  const bool wasOpen = state.IsOpen(key);
  const int32_t surplus = state.SetCards(key, count);
  if (!wasOpen && state.IsOpen(key)) newBoard.Add(RewardType::Hero, key);
  opened.Raise();
  return surplus;
}

void HeroesManager::RaiseToLevel(const std::string& key, int32_t level) {
  if (!ExpectKnown(key)) return;
  state.TemporaryInfo().EndLoan(key);
  // A gift never lowers a level. A closed hero reads as -1, so even a gift of level 0 opens him.
  if (state.GetLvlHero(key) >= level) return;
  const bool wasOpen = state.IsOpen(key);
  state.SetHeroLevel(key, level);
  if (wasOpen) return updated.Raise(key);
  newBoard.Add(RewardType::Hero, key);
  opened.Raise();
}

// With value 2, coefficient 2.5 and a rate of 100, 50 cards make 100 crystals and so 25,000 gold.
// The result is 0 without cards, for an unavailable hero and for a rarity that is not in the
// table.
double HeroesManager::CalculateCardsToGold(const std::string& key, int32_t cards) const {
  const HeroData* hero = cards > 0 ? state.GetAvailable(key) : nullptr;
  const auto* worth =
      hero ? FindBy(config.heroOverCardsCoeffs, &HeroOverCardsCoeff::rarity, hero->rarity) : nullptr;
  return worth ? money->GetSoftValueByHard(worth->coefficient, double(cards) * worth->value) : 0;
}

void HeroesManager::OpenHero(const std::string& key, int32_t level) {
  if (!ExpectKnown(key)) return;
  // Asked before the state opens him, so a loan that is merely extended does not mark him as new
  // again.
  if (!CheckOpenHero(key)) newBoard.Add(RewardType::TemporaryHero, key);
  state.OpenHero(key, level);
}

void HeroesManager::RemoveHero(const std::string& key) {
  // He leaves the state before the event is raised, so listeners already find him closed.
  state.RemoveHero(key);
  removed.Raise(key);
  newBoard.Delete(RewardType::TemporaryHero, key);
}

}  // namespace Tovaru::Game
