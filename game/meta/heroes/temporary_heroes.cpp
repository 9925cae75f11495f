/*
 * Lends heroes for a time, extends a running loan when the same hero is granted again, and turns
 * time that cannot be used into gold. AddHero makes the loans, the tick handler ends those that
 * are over, and EndLoan ends one early and pays for the rest. They share the saved map of current
 * loans, while the HeroesManager holds the open hero himself, so both have to change together.
 * Init must run before loans can end by themselves, as it subscribes to the ticks.
 */
#include "game/meta/heroes/temporary_heroes.h"

#include "foundation/base/logger.h"
#include "framework/time/time_module.h"
#include "game/api/battle.h"
#include "game/api/time_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/slots/slot_manager.h"

namespace Tovaru::Game {

void HeroRewardsTemporaryInfo::Init() {
  Verify();
  ticks = time->OnTick().Subscribe([this](float) { OnTick(); });
}

double HeroRewardsTemporaryInfo::AddHero(const TemporaryHeroReward& reward) {
  const std::string& key = reward.heroKey;
  if (!config.GetHero(key) || reward.time <= 0) {
    DebugUtils::Warning("HeroRewardsTemporaryInfo",
                        engine::Format("The hero '{0}' cannot be lent for {1} seconds", key, reward.time));
    return 0;
  }
  Remember(key);
  const Loan fresh{The<Chronometer::TimeModule>().TotalTime() + reward.time,
                   {std::make_shared<TemporaryHeroReward>(reward)}};
  // A running loan has to be looked for first: a lent hero is open too, so the next branch would
  // pay gold instead of extending his loan.
  if (ContainsCurrent(key)) {
    Loan& loan = current->at(key);
    // An extension counts from the old end and not from now: a loan that ends at 1000 and gets 600
    // seconds more ends at 1600.
    loan.endTime = loan.rewards.empty() ? fresh.endTime : loan.endTime + reward.time;
    loan.rewards.push_back(fresh.rewards.front());
  } else if (heroes->CheckOpenHero(key) || !IsTemporaryType(key)) {
    return PayOut(fresh);
  } else {
    current->emplace(key, fresh);
  }
  heroes->OpenHero(key, reward.level);
  added.Raise(key);
  return 0;
}

void HeroRewardsTemporaryInfo::RemoveHero(const std::string& key, bool isRemoveHeroState) {
  current->erase(key);
  if (!isRemoveHeroState) return;
  heroes->RemoveHero(key);
  slots->RemoveHeroFromSlots(key);
}

int64_t HeroRewardsTemporaryInfo::GetEndTime(const std::string& key) const {
  return ContainsCurrent(key) ? current->at(key).endTime : -1;
}

std::vector<std::string> HeroRewardsTemporaryInfo::GetExcludeHeroForChestFilter() const {
  std::vector<std::string> keys;
  for (const HeroData& hero : config.heroes) {
    // Lent heroes are left out here because the second loop adds them all, whatever their type.
    if (hero.isTemporaryHero && !ContainsCurrent(hero.key) && !heroes->CheckOpenHero(hero.key))
      keys.push_back(hero.key);
  }
  for (const auto& [key, loan] : *current) keys.push_back(key);
  return keys;
}

// The configuration may have changed since the hero was lent.
void HeroRewardsTemporaryInfo::Verify() {
  for (const HeroData& hero : config.heroes) {
    if (heroes->CheckOpenHero(hero.key)) Remember(hero.key);
  }
  // The loop runs over a copy since RemoveHero erases from the map. A hero with cards counts as
  // owned, so he loses only the loan and stays open.
  for (const auto& [key, loan] : std::map(*current)) {
    const bool isOwned = heroes->State().GetCountCardHero(key) > 0;
    if (!IsTemporaryType(key)) PayOut(loan);
    if (isOwned || !IsTemporaryType(key)) RemoveHero(key, !isOwned);
  }
}

void HeroRewardsTemporaryInfo::EndLoan(const std::string& key) {
  if (!ContainsCurrent(key)) return;
  // The loan is copied because PayOut needs it after the entry has been erased.
  const Loan loan = current->at(key);
  current->erase(key);
  heroes->RemoveHero(key);  // his slot waits for him
  ended.Raise(PayOut(loan));
}

// Who is in a battle stays until its end.
void HeroRewardsTemporaryInfo::OnTick() {
  if (current->empty() || (battles && battles->IsBattle())) return;
  const int64_t now = The<Chronometer::TimeModule>().TotalTime();
  // The keys are gathered first, as erasing inside the loop would invalidate its iterator. End
  // times do not move during a battle, so a loan that ran out in one ends at the first tick after
  // it.
  std::vector<std::string> over;
  for (const auto& [key, loan] : *current) {
    if (loan.endTime <= now) over.push_back(key);
  }
  for (const std::string& key : over) RemoveHero(key, true);
}

// The highest rate and the highest kind among the rewards apply to all the time that is left;
// rates are not added up. With rates of 0.5 and 0.2 and 600 seconds left, the value is 300. A loan
// that is already over gives 0 and takes no reward.
double HeroRewardsTemporaryInfo::PayOut(const Loan& loan) {
  float rate = 0;
  TypeOfCrystalsCoefficient kind{};
  for (const RewardPtr& each : loan.rewards) {
    const auto* reward = dynamic_cast<const TemporaryHeroReward*>(each.get());
    if (!reward) continue;
    rate = std::max(rate, reward->timeToHardCoefficient);
    kind = std::max(kind, reward->hardCoefficient);
  }
  const float crystals = rate * (float(loan.endTime - The<Chronometer::TimeModule>().TotalTime()));
  if (crystals <= 0) return 0;
  return std::get<SoftCurrencyTakeResult>(rewards->TakeReward(SoftCurrencyReward(crystals, kind))).amount;
}

void HeroRewardsTemporaryInfo::Remember(const std::string& key) {
  if (std::find(history->begin(), history->end(), key) == history->end()) history->push_back(key);
}

bool HeroRewardsTemporaryInfo::IsTemporaryType(const std::string& key) const {
  const HeroData* hero = config.GetHero(key);
  return hero && hero->isTemporaryHero;
}

}  // namespace Tovaru::Game
