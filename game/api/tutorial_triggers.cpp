/*
 * Pairs the tutorial's triggers with their names in text. It is one table, built anew on each call
 * and holding no state, and it covers every enumerator of TutorialTriggerKey from None to Reset.
 */
#include "game/api/tutorial_triggers.h"

namespace Tovaru::Game {

// Only the type of the unnamed parameter matters, as it picks this overload among the EnumNames
// functions of other enums.
engine::NameTable<TutorialTriggerKey> EnumNames(TutorialTriggerKey) {
  using enum TutorialTriggerKey;
  // Each text repeats its enumerator's spelling, and using enum allows the bare names beside it.
  // The compiler does not notice a missing pair, so a new trigger has to be added here by hand.
  // Renaming a text changes what name lookups match, even though the number stays the same.
  return {{"None", None},
          {"Timer", Timer},
          {"OpenRout", OpenRout},
          {"EnableInterface", EnableInterface},
          {"DisableInterface", DisableInterface},
          {"BattleUpgradeDamage", BattleUpgradeDamage},
          {"DropTapCurrency", DropTapCurrency},
          {"HideBackButton", HideBackButton},
          {"ShowBackButton", ShowBackButton},
          {"EndBattle", EndBattle},
          {"TabBarHubCastle", TabBarHubCastle},
          {"TabBarHubMain", TabBarHubMain},
          {"HubMining", HubMining},
          {"Reward", Reward},
          {"Close", Close},
          {"LocationOpen", LocationOpen},
          {"OpenLab", OpenLab},
          {"UpgradeLabItem", UpgradeLabItem},
          {"WinBattle", WinBattle},
          {"LoseBattle", LoseBattle},
          {"BattleX2", BattleX2},
          {"MakeFreeBuy", MakeFreeBuy},
          {"CheckOpenHeroes", CheckOpenHeroes},
          {"TabBarHubShop", TabBarHubShop},
          {"OpenChest", OpenChest},
          {"TabBarHubHeroes", TabBarHubHeroes},
          {"SkipOpenRout", SkipOpenRout},
          {"SelectHero", SelectHero},
          {"ChooseHero", ChooseHero},
          {"OpenDefends", OpenDefends},
          {"HubUpgradeHealth", HubUpgradeHealth},
          {"HubUpgradeDamage", HubUpgradeDamage},
          {"BattleButton", BattleButton},
          {"DogMopsSummon", DogMopsSummon},
          {"TapDogMops", TapDogMops},
          {"WaitCloseCurrentCanvas", WaitCloseCurrentCanvas},
          {"Block", Block},
          {"Reset", Reset}};
}

}  // namespace Tovaru::Game
