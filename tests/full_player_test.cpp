/*
 * Gives a late player more money than he needs and lets him buy in each of five ways until that
 * way brings nothing more, then checks that cards, heroes, properties and laboratories have
 * reached their end. Each buying method makes one round over its goods and returns whether it got
 * something, which is what keeps the test's loop going. RichPlayer looks up its managers when it
 * is made, so the game must have started by then.
 */
#include "app/testing/played_game.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/meta/cards/cards_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/slots/slots_state.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"

namespace Tovaru::Game {
namespace {

// One who buys whatever is still sold to him, with the game's own prices. Each way to buy says whether it has
// brought something.
struct RichPlayer {
  // Counts instead of returning at the first success, so one round tries each property and each
  // category.
  bool BuyProperties() {
    int32_t bought = 0;
    for (const auto& [key, property] : castle.State().PropertiesInfo()->Properties()) {
      if (castle.IsAvailableUnitPropertyInCategory(key)) bought += castle.Upgrade(key);
    }
    for (const auto& [key, category] : castle.State().CategoriesInfo().Categories())
      bought += castle.UpgradeCategory(key, false);
    return bought > 0;
  }
  // The check stands before the purchase in the same expression, so a slot that fails it is not
  // bought.
  bool BuySlots() {
    int32_t bought = 0;
    for (int32_t slot = 0; The<SlotsState>().IsSlot(slot); ++slot)
      bought += slots.CheckBuySlot(slot) && slots.BuySlot(slot);
    for (int32_t slot = 0; The<SlotsState>().IsSlot(slot); ++slot)
      bought += slots.CheckUpgradeSlot(slot) && slots.UpgradeSlot(slot);
    return bought > 0;
  }
  // Cards are handed out anew in each round, before the upgrade that needs them.
  bool BuyHeroes() {
    int32_t bought = 0;
    for (const HeroSaveData& hero : heroes.State().HeroesOpen()) {
      heroes.SetCards(hero.keyHero, 1000);
      bought += heroes.UpgradeHero(hero.keyHero);
    }
    return bought > 0;
  }
  // Level-ups do not count as a purchase. They come first, so a card bought in one round is raised
  // in the next, and the last round, which buys nothing, still uses up what is left.
  bool BuyCards() {
    for (CardInfo& card : cards.State().CardsCollection()) {
      if (cards.CheckLevelUp(card)) cards.LevelUpCard(card);
    }
    return cards.BuyRandomCard() || cards.BuySlot();
  }
  // Ends each research by hand a frame after it began, so nobody waits for its time; the steps let
  // the game take in the beginning and the end.
  bool BuyResearches() {
    int32_t bought = 0;
    for (const auto& [lab, entity] : labs.Labs()) {
      if (!labs.BeginResearch(entity)) continue;
      driver.Step();
      EXPECT_TRUE(labs.EndResearch(entity)) << lab->Id();
      driver.Step();
      ++bought;
    }
    return bought > 0;
  }

  engine::Driver& driver;
  MetaUpgradeManager& castle = The<MetaUpgradeManager>();
  SlotManager& slots = The<SlotManager>();
  HeroesManager& heroes = The<HeroesManager>();
  CardsManager& cards = The<CardsManager>();
  LabsUpgradeManager& labs = The<LabsUpgradeManager>();
};

TEST(RichPlayerTest, NothingIsSoldToHimThatHasNoUseAnyMore) {
  app::PlayedGame game({.player = TestPlayer::Late});
  game.WaitForHome();
  The<MetaCurrencyManager>().AddCurrency(CurrencyType::Soft, 1e15);
  The<MetaCurrencyManager>().AddCurrency(CurrencyType::Hard, 1e9);
  The<MetaCurrencyManager>().AddCurrency(CurrencyType::Soft2, 1e9);
  RichPlayer player{*game.driver};
  for (const auto buy : {&RichPlayer::BuyProperties, &RichPlayer::BuySlots, &RichPlayer::BuyHeroes,
                         &RichPlayer::BuyCards, &RichPlayer::BuyResearches}) {
    // A thing that can be sold without end fails here instead of hanging the test.
    int32_t times = 0;
    while ((player.*buy)()) ASSERT_LT(++times, 10'000);
  }
  // Copies left over at the highest level would be cards without a use.
  for (const CardInfo& card : player.cards.State().CardsCollection())
    EXPECT_EQ(std::pair(card.Level(), card.Count()), std::pair(card.MaxLevel(), 0)) << card.Id();
  for (const HeroSaveData& hero : player.heroes.State().HeroesOpen())
    EXPECT_EQ(player.heroes.SetCards(hero.keyHero, 1), 1) << hero.keyHero << " pays gold for it";
  for (const auto& [key, property] : player.castle.State().PropertiesInfo()->Properties())
    EXPECT_TRUE(property->IsMaxLevel()) << key.Text();
  for (const auto& [lab, entity] : player.labs.Labs()) {
    const bool isInventor = lab->Id() == "inventor";  // who has no property left to raise
    EXPECT_EQ(lab->LevelGlobalUpgrade(), isInventor ? -1 : lab->MaxLevelUpgrades()) << lab->Id();
  }
}

}  // namespace
}  // namespace Tovaru::Game
