/*
 * Plays the game in place of a person, mainly by calling the game's managers directly. Outside
 * battles it goes to the home page, collects what is due and spends each currency; in battle it
 * steps the program frame by frame and, unless told otherwise, shops and taps once a second.
 * Purchases for gold and those in battle share one scheme: the candidates are offered to a Choice,
 * which keeps the best bargain, and a new Choice is made after each purchase. Nothing is
 * remembered here between calls. The state lives in the managers reached through The, so apart
 * from GameFor a game must be running.
 */
#include "tests/campaign/simple_player.h"

#include "engine/core/format.h"
#include "engine/core/random.h"
#include "engine/render/window.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/battle_passes.h"
#include "framework/core/tqgc.h"
#include "framework/meta/daily_login/daily_login_feature.h"
#include "framework/meta/roulette/roulette_feature.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/battle/ui/field/tap_rewards.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/core/configs/hard_mode_config.h"
#include "game/core/configs/heroes_config.h"
#include "game/meta/cards/cards_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/hell_mode/hell_mode_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/mine/mine_manager.h"
#include "game/meta/rewards/daily_rewards.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/roulette/roulette_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/speed/battle_speed_info.h"
#include "game/meta/status/status_manager.h"
#include "game/meta/story/common_condition_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/quests/model/quest.h"
#include "game/quests/quests_manager.h"
#include "game/quests/quests_state.h"

namespace Tovaru::Game::SimplePlayer {

namespace {

using GameCore::TQGC;

// What a level is worth to him, against one of damage. Whatever is not listed is worth half of that.
double WorthOf(const UnitPropertyKey& key) {
  // Keep the values between 0 and 1: RaiseProperties uses 1 minus the worth as a factor of a
  // chance.
  static const std::map<std::string, double, std::less<>> kWorth{
      {"damage", 1},         {"attackSpeed", 0.7},   {"health", 0.6},         {"range", 0.3},
      {"regeneration", 0.3}, {"armorAbsolute", 0.2}, {"damageReturn", 0.2},   {"archerHealth", 0.15},
      {"reboundCount", 1},   {"fireballsCount", 1},  {"fireballsSpeed", 0.2}, {"towerArcherRange", 0.2},
      {"luckChance", 0.1},   {"luckCooldown", 0.1}};
  const auto known = kWorth.find(key.Text());
  return known == kWorth.end() ? 0.5 : known->second;
}
// On the same scale as WorthOf: a group for 500 is as good a bargain as a level of damage for 100.
constexpr double kWorthOfGroup = 5, kWorthOfResearch = 1.5, kWorthOfHeroLevel = 1.5, kWorthOfSlotLevel = 0.3;

// Of all that he considers he wants the best bargain, and saves up when that is too dear.
class Choice {
 public:
  // The bargain is worth divided by price: damage (1) for 100 gives 0.01, health (0.6) for 50
  // gives 0.012 and wins. If health is the better one but cannot be paid yet, damage is not bought
  // either.
  void Consider(const PurchaseCheck& check, double worth, std::function<void()> purchase) {
    // Saving up makes sense just for these two currencies. An offer in another one that he cannot
    // pay, or one refused for another reason, is ignored and does not block the rest.
    const bool canBeEarned =
        check.price.currency == CurrencyType::Soft || check.price.currency == CurrencyType::Battle;
    hasChoice |= bool(check);
    if (!check && !(canBeEarned && check.refusal == Refusal::NotEnoughMoney)) return;
    // Prices below 1 count as 1, so a free offer does not divide by zero.
    const double bargain = worth / std::max(check.price.value, 1.0);
    // Of equal bargains the one considered first stays.
    if (bargain <= best) return;
    best = bargain;
    // Clearing the earlier purchase is what makes him save: Buy then does nothing, although
    // something cheaper could be paid.
    buy = check ? std::move(purchase) : nullptr;
  }
  bool HasChoice() const { return hasChoice; }  // of what he can pay, though he may save up
  // Says whether a purchase was run, not whether the game accepted it. The loops that repeat until
  // this is false therefore need each purchase to change what the next check finds.
  bool Buy() const {
    if (buy) buy();
    return bool(buy);
  }

 private:
  double best = 0;
  bool hasChoice = false;
  std::function<void()> buy;
};

StorylineState& Story() { return The<ActivitiesState>().Storyline(); }
// Counts empty and closed slots too, so whoever loops over them has to check each one.
int32_t Slots() { return int32_t(The<SlotManager>().GetSelectHeroesId().size()); }

// Does nothing for a chest already received, so all passed locations can be gone through at every
// visit.
void TakeChestOf(LocationInfo& location) {
  if (!location.Data().chestReward || location.RewardReceived()) return;
  location.SetRewardState(true);
  The<RewardsManager>().TakeReward(ChestReward(location.Data().chestReward->chestTier));
}

void TakeQuestRewards() {
  using enum QuestPeriodType;
  The<Quests::QuestsManager>().ExecuteAllQuests();
  for (const QuestPeriodType period : {Daily, Weekly, Monthly, OneTime}) {
    for (Quests::Quest* quest : The<Quests::QuestsState>().QuestsByPeriod(period)) {
      if (quest->IsAvailableTakeRewards()) quest->TryTakeRewards();
    }
  }
}

void TakeDailyLogin() {
  auto& daily = The<GameCore::Features::DailyLogin::DailyLoginFeature>();
  StartDailyRewards();
  if (daily.CheckCanTakeReward(daily.CurrentDay())) daily.TakeReward(daily.CurrentDay(), false);
}

// Levels of a pass count from 1, and the last one is included.
void TakePassRewards() {
  for (IBattlePassInstance* pass : The<IBattlePasses>().Instances()) {
    if (!pass->IsBattlePassStarted()) continue;
    for (int32_t level = 1; level <= pass->StageCount(); ++level) {
      if (pass->CheckCanTakeReward({.Level = level})) pass->TakeReward({.Level = level});
    }
  }
}

void TakeShopGift() {
  FreeInfo& gifts = The<ShopState>().Free();
  gifts.Execute();
  for (const auto& [type, gift] : gifts.ActiveRewards()) {
    if (type == FreeRewardType::Free && gift) gift->TryTakeReward();
  }
}

// All others cost crystals or an ad.
void TakeFirstSpin() {
  auto& spins = The<RouletteManager>();
  if (spins.SpinCounter() > 0) return;
  auto& wheel = The<GameCore::Features::Roulette::RouletteFeature>();
  // The wheel is filled before the spin, as the prize is afterwards looked up among its items, at
  // the index it reports. That index is used untested, so the spin must have succeeded.
  wheel.Initialize(spins);
  spins.ClickSpin(false, true);
  spins.TakeReward(*wheel.Items()[*wheel.GetSlotIndex(0)].MainReward);
}

// It stays on in the next battles, until its time is used up.
void SwitchToDoubleSpeed() {
  auto& speed = The<BattleSpeedInfo>();
  if (speed.Timer() <= 0 || speed.IsActive() || !The<ICommonConditionManager>().IsVisibleSpeedButton())
    return;
  speed.SetSpeedState(true);
  The<BattleManager>().SetBattleSpeed(1);
}

// Keys are good for nothing else. He waits until they buy the better chest.
bool BuyChest() {
  const ShopItem* best = nullptr;
  for (const ShopItem& item : The<ShopState>().ShopItems()) {
    if (item.Data().currencyType != CurrencyType::Keys) continue;
    if (!best || item.Data().price > best->Data().price) best = &item;
  }
  // An empty result means that nothing was bought and ends the loop in Shop. A cheaper chest is
  // not tried instead.
  return best && !The<ShoppingManager>().BuyItem(*best).empty();
}

// The rarest of his heroes go into the slots.
void LineUpHeroes() {
  auto& slots = The<SlotManager>();
  const HeroesState& heroes = The<HeroesManager>().State();
  // A copy, so that sorting leaves the game's own list in its order.
  std::vector<HeroSaveData> open = heroes.HeroesOpen();
  // The level counts as much as the rarity: level 3 with rarity 1 makes 4 and goes before level 1
  // with rarity 2, which makes 3.
  auto rank = [&](const HeroSaveData& hero) {
    return hero.level + int32_t(heroes.GetAvailable(hero.keyHero)->rarity);
  };
  std::stable_sort(open.begin(), open.end(), [&](const auto& a, const auto& b) { return rank(a) > rank(b); });
  // All slots are emptied before any is filled, so a hero can move to another slot without
  // standing in two.
  for (int32_t slot = 0; slot < Slots(); ++slot) {
    if (slots.GetSelectHeroByIndex(slot)) slots.RemoveHeroFromSlot(slot);
  }
  // Ends at the first closed slot, even if heroes are left over.
  for (int32_t slot = 0; slot < std::ssize(open) && slots.CheckIsOpenSlot(slot); ++slot)
    slots.SelectHero(open[size_t(slot)].keyHero);
}

void EquipCards() {
  auto& cards = The<CardsManager>();
  int32_t slot = 0;
  for (CardInfo& card : cards.State().CardsCollection()) {
    // The level comes before the test below, so a card that rises from 0 here can be equipped in
    // the same pass.
    if (cards.CheckLevelUp(card)) cards.LevelUpCard(card);
    while (cards.State().GetEquippedCard(slot)) ++slot;
    if (card.Level() > 0 && slot < cards.State().EquippedCount()) cards.EquipCard(card, slot);
  }
}

// Crystals go into room for a waiting hero first, and else into cards.
bool SpendCrystals() {
  auto& slots = The<SlotManager>();
  // Bounded by the number of open heroes: with two of them only slots 0 and 1 are considered, and
  // no room is bought that would stay empty.
  for (int32_t slot = 0; slot < The<HeroesManager>().CountOpenHero(); ++slot) {
    // Returns even when the slot is too dear. Going on to the cards would spend the crystals he is
    // saving for it.
    if (slots.CheckIsNextBuySlot(slot)) return slots.CheckBuySlot(slot) && slots.BuySlot(slot);
  }
  auto& cards = The<CardsManager>();
  if (cards.CheckBuySlot()) return cards.BuySlot();
  return cards.CheckBuyRandomCard() && cards.BuyRandomCard();
}

void ConsiderCastle(Choice& choice) {
  auto& castle = The<MetaUpgradeManager>();
  for (const auto& property : castle.State().PropertiesInfo()->Properties()) {
    // Has to stay a reference: the purchase captures it and runs after this function has returned,
    // when a local copy would be gone.
    const UnitPropertyKey& key = property.first;
    if (!castle.IsAvailableUnitPropertyInCategory(key)) continue;
    choice.Consider(castle.CheckUpgrade(key), WorthOf(key), [&] { castle.Upgrade(key); });
  }
  for (const auto& category : castle.State().CategoriesInfo().Categories()) {
    const UnitPropertyCategoryKey& key = category.first;
    choice.Consider(castle.CheckUpgradeCategory(key, false), kWorthOfGroup,
                    [&] { castle.UpgradeCategory(key, false); });
  }
}

void ConsiderArmy(Choice& choice) {
  auto& slots = The<SlotManager>();
  auto& heroes = The<HeroesManager>();
  for (int32_t slot = 0; slot < Slots(); ++slot) {
    const HeroData* hero = slots.GetSelectHeroByIndex(slot);
    if (!hero) continue;
    // The slot is captured by value, because the loop's counter has changed or is gone by the time
    // of the purchase.
    choice.Consider(slots.CheckUpgradeSlot(slot), kWorthOfSlotLevel,
                    [&slots, slot] { slots.UpgradeSlot(slot); });
    choice.Consider(heroes.CheckUpgradeHero(hero->key), kWorthOfHeroLevel,
                    [&heroes, hero] { heroes.UpgradeHero(hero->key); });
  }
}

void ConsiderResearch(Choice& choice) {
  auto& labs = The<LabsUpgradeManager>();
  for (const auto& lab : labs.Labs()) {
    choice.Consider(labs.CheckResearch(lab.entity), kWorthOfResearch,
                    [&labs, &lab] { labs.BeginResearch(lab.entity); });
  }
}

// Only asks and buys nothing, so CanBuySomething can use it as well. It is built anew for each
// purchase, since the last one may have changed prices and money.
Choice ChoiceForGold() {
  Choice choice;
  ConsiderCastle(choice);
  ConsiderArmy(choice);
  ConsiderResearch(choice);
  return choice;
}

}  // namespace

app::PlayedGame::Options GameFor(const std::string& content, uint64_t seed) {
  return {.content = content, .width = 180, .height = 320, .seed = seed, .beforeStart = [] {
            The<engine::Window>().SetDrawing(false);
          }};
}

void GoHome(app::PlayedGame& game) {
  auto& router = The<Managers::Router::IRouter>();
  auto isAtRest = [&] { return !router.IsOrderLoading() && !router.IsLoadingActive(); };
  The<GameCore::Features::Alerts::AlertsFeature>().CloseAllAlerts();
  // A change of screen may still be under way. It is left to finish before the router gets the
  // next order.
  game.driver->WaitUntil(isAtRest, "the screen");
  router.GoTo(Managers::Router::RoutKeys::Hub::hubBattlePage, {}, true);
  game.driver->WaitUntil(isAtRest, "the home page");
}

void TakeFreeLevels() {
  MetaState& castle = The<MetaUpgradeManager>().State();
  for (const auto& [key, property] : castle.PropertiesInfo()->Properties()) {
    if (castle.FreeUpgradesInfo().Contains(key)) castle.FreeUpgradesInfo().ApplyRewards(key);
  }
}

void TakeWhatIsOffered() {
  The<IMineManager>().TakeReward(false);
  for (int32_t i = 0; i <= Story().LastPassedLocation(); ++i) TakeChestOf(*Story().GetLocation(i));
  for (int32_t i = 0; i <= Story().LastPassedHardLocationIndex(); ++i)
    TakeChestOf(*Story().GetHardLocation(i));
  TakeQuestRewards();
  TakeDailyLogin();
  TakePassRewards();
  TakeShopGift();
  TakeFirstSpin();
  if (The<StatusManager>().CanTakeReward()) The<StatusManager>().TakeReward();
  TakeFreeLevels();
}

// The order matters: slots are bought before the heroes line up, and they line up before gold is
// spent, since ConsiderArmy looks only at heroes in slots. The result counts purchases; levels of
// cards are not among them.
int32_t Shop() {
  int32_t bought = 0;
  while (BuyChest()) ++bought;
  while (SpendCrystals()) ++bought;
  LineUpHeroes();
  EquipCards();
  while (ChoiceForGold().Buy()) ++bought;
  return bought;
}

bool CanBuySomething() { return ChoiceForGold().HasChoice(); }

// Goes by the price of the next level and not by the money he has. With neglected at 0.5, health
// (0.6) is skipped with a chance of 0.5 * 0.4 = 0.2, and damage (1) with a chance of 0.
void RaiseProperties(double dearest, double neglected) {
  for (const auto& [key, property] : The<MetaUpgradeManager>().State().PropertiesInfo()->Properties()) {
    if (The<engine::Random>().Chance(neglected * (1 - WorthOf(key)))) continue;
    while (!property->IsMaxLevel() && property->GetPrice().value <= dearest) property->Upgrade(1);
  }
}

void RaiseHeroes(int32_t count, int32_t level) {
  std::vector<HeroData> heroes = The<HeroesConfig>().heroes;
  The<engine::Random>().Shuffle(heroes);
  // The smallest of the three numbers decides: 5 asked for, 3 slots and 10 heroes in the config
  // give 3. The count must not be negative, as the cast would make it huge.
  heroes.resize(std::min(size_t(std::min(count, Slots())), heroes.size()));
  for (const HeroData& hero : heroes) The<HeroesManager>().OpenHero(hero.key, level);
  // Must pay for all slots below: that loop ends for a slot only once it is bought. What is left
  // over stays with the player.
  The<MetaCurrencyManager>().AddCurrency(CurrencyType::Hard, 1e6);
  for (int32_t slot = 0; slot < std::ssize(heroes); ++slot) {
    while (The<SlotManager>().CheckIsNextBuySlot(slot)) The<SlotManager>().BuySlot(slot);
  }
  LineUpHeroes();
}

void TapLoot() {
  // The cast gives null both when there is no container and when it is of another kind, and either
  // way there is nothing to tap.
  const auto* drops = dynamic_cast<TapRewardContainer*>(FindThe<ITapRewardContainer>());
  if (!drops) return;
  for (TapRewardItem* item : drops->GetObject().AllBelow<TapRewardItem>())
    item->GetTriggerTarget(TutorialTriggerKey::DropTapCurrency)->Click();
}

void ShopInBattle() {
  auto& upgrades = The<BattleUpgradeManager>();
  const BattleState& battle = The<BattleState>();
  // Early means the first third of the waves: of 10, wave 3 is early (9 < 10) and wave 4 is not
  // (12).
  const bool isEarly = battle.Info()->CurrentWave() * 3 < std::ssize(battle.Info()->Waves());
  for (bool hasBought = true; hasBought;) {
    Choice choice;
    for (const auto& property : battle.PropertiesInfo()->Properties()) {
      const UnitPropertyKey& key = property.first;
      if (!isEarly && key.Text().starts_with("reward")) continue;  // it would not pay back any more
      choice.Consider(upgrades.CheckUpgrade(key), WorthOf(key), [&] { upgrades.Upgrade(key); });
    }
    hasBought = choice.Buy();
  }
}

// Returns the time that was stepped through. It ends with the battle's result or when patience
// runs out, so the caller has to ask the battle which it was. framesASecond must be above zero.
double PlayBattle(app::PlayedGame& game, const Pace& pace) {
  const BattleInfo& battle = *The<BattleState>().Info();
  double seconds = 0;
  if (pace.hurries) SwitchToDoubleSpeed();
  for (int32_t frame = 0; !battle.HasResult() && seconds < pace.patience;) {
    // Holds for frame 0 too, so he shops before the first step. At 30 frames a second the next
    // times are frames 30 and 60.
    if (frame % pace.framesASecond == 0) {
      The<GameCore::Features::Alerts::AlertsFeature>().CloseAllAlerts();  // the battle waits behind them
      // Takes the place of shopping and tapping; it is not called in addition to them.
      if (pace.eachSecond) {
        pace.eachSecond();
      } else {
        ShopInBattle();
        TapLoot();
      }
    }
    game.program->Step(1.0f / float(pace.framesASecond));
    // Worked out from the frame number instead of adding up steps, so rounding errors do not pile
    // up: frame 90 at 30 a second is exactly 3.
    seconds = double(++frame) / pace.framesASecond;
    if (pace.eachFrame) pace.eachFrame(seconds);
  }
  return seconds;
}

// Gives each open thing a name of its own, so that two results can be compared. Levels get one
// name each: a group that rises from 2 to 3 adds a single name and keeps the old ones.
std::set<std::string> WhatIsOpen() {
  std::set<std::string> open;
  auto addUpTo = [&](const std::string& what, int32_t last) {
    for (int32_t i = 1; i <= last; ++i) open.insert(engine::Format("{0} {1}", what, i));
  };
  // The index counts from 0 and the names from 1: if location 2 is next, "location 1" to "location
  // 3" are open, including the one still to be won.
  addUpTo("location", Story().GetNextLocation() + 1);
  if (Story().GetNextLocation() >= The<HardModeConfig>().openLocation)
    addUpTo("hard location", Story().GetNextHardLocation() + 1);
  if (Story().GetNextLocation() >= The<HellModeConfig>().openLocation) open.insert("hell");
  for (const HeroSaveData& hero : The<HeroesManager>().State().HeroesOpen()) open.insert(hero.keyHero);
  for (const CardInfo& card : The<CardsManager>().State().CardsCollection()) {
    if (card.Level() > 0) open.insert(card.Id());
  }
  for (const auto& [key, category] : The<MetaUpgradeManager>().State().CategoriesInfo().Categories())
    addUpTo(key.Text(), category->Level());
  for (int32_t slot = 0; slot < Slots(); ++slot) {
    if (The<SlotManager>().CheckIsOpenSlot(slot)) open.insert(engine::Format("slot {0}", slot + 1));
  }
  for (const auto& lab : The<LabsUpgradeManager>().Labs()) {
    if (lab.entity.Has<Components::LabOpenTag>()) open.insert(lab.info->Id());
  }
  return open;
}

}  // namespace Tovaru::Game::SimplePlayer
