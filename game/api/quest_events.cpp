/*
 * Packs what happens in the game into a key and typed arguments and passes them to the quests. The
 * modules keep no state and deliver through OnEventTrigger, which calls ExecuteQuests directly, so
 * an OnEvent returns only after that call has. Nothing is queued here: an event raised before
 * there is a core root is not delivered later.
 */
#include "game/api/quest_events.h"

#include "foundation/base/di.h"

namespace Tovaru::Game {

void BaseEventsModule::OnEventTrigger(const EventKey& key, const EventArgs& args, bool isActiveQuest) {
  // First the root, then the quests: either may be absent, and in both cases the event ends here.
  if (!The<DInjector>().HasRootWithTag(DITag::core)) return;
  if (auto* quests = FindThe<IQuestEvents>()) quests->ExecuteQuests(isActiveQuest, key, args);
}

void CompleteWaveEventModule::OnEvent(int32_t waveIndex, BattleType type) {
  using namespace EventArgsKeys::CompleteWave;
  OnEventTrigger(EventKeys::completeWave, {{battleMode, type}, {waveNumber, waveIndex}});
}

void EndBattleEventModule::OnEvent(bool isWon, BattleType type, int32_t locationIndex) {
  namespace Keys = EventArgsKeys::EndBattle;
  // The keys need their Keys prefix, because the parameters isWon and locationIndex would hide
  // keys of the same names, and a bool would stand where the key belongs.
  OnEventTrigger(EventKeys::endBattle,
                 {{Keys::isWon, isWon}, {Keys::battleMode, type}, {Keys::locationIndex, locationIndex}});
}

void GetRewardQuestEventModule::OnEvent() { OnEventTrigger(EventKeys::getRewardForQuest); }

// The empty braces fill the place of the arguments, so that false can reach the third parameter.
void StartAppEventModule::OnEvent() { OnEventTrigger(EventKeys::startApp, {}, false); }

void TakeBattleAdsCurrencyEventModule::OnEvent(CurrencyType currency, double amount) {
  OnEventTrigger(EventKeys::takeBattleCurrency,
                 {{EventArgsKeys::TakeBattleCurrency::currencyValue, CurrencyTaken{currency, amount}}});
}

void TakeCurrencyMineEventModule::OnEvent(CurrencyType currency, double amount) {
  OnEventTrigger(EventKeys::takeCurrencyMine,
                 {{EventArgsKeys::TakeCurrencyMine::currencyValue, CurrencyTaken{currency, amount}}});
}

void UpgradeHeroEventModule::OnEvent(int32_t newLevel) {
  OnEventTrigger(EventKeys::upgradeHero, {{EventArgsKeys::UpgradeHero::level, newLevel}});
}

void UpgradeLabPropertyEventModule::OnEvent() { OnEventTrigger(EventKeys::labUpgradeProperty); }

void UpgradeMetaCategoryEventModule::OnEvent(std::string groupId, std::vector<UnitPropertyKey> properties,
                                             int32_t newLevel, UnitPropertyCategoryKey category) {
  // The by-value parameters are moved from here, so they must not be read below this line. The
  // struct is then copied into the arguments, which live until OnEventTrigger returns.
  const GroupOpened opened{std::move(groupId), std::move(properties), newLevel, std::move(category)};
  OnEventTrigger(EventKeys::upgradeMetaCategory,
                 {{EventArgsKeys::UpgradeMetaCategory::unitPropertyArray, opened}});
}

void UpgradeMetaPropertyEventModule::OnEvent(UnitPropertyKey property, int32_t newLevel,
                                             UnitPropertyCategoryKey category) {
  const PropertyUpgraded upgraded{std::move(property), newLevel, std::move(category)};
  OnEventTrigger(EventKeys::upgradeMetaProperty, {{EventArgsKeys::UpgradeMetaProperty::data, upgraded}});
}

void ViewAdsEventModule::OnEvent() { OnEventTrigger(EventKeys::viewAds); }

}  // namespace Tovaru::Game
