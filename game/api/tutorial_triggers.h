/*
 * Numbers the events that a tutorial step may wait for and declares the table of their names, so
 * that code can use the enum and text can use the names.
 */
#pragma once
#include "engine/data/fields.h"

namespace Tovaru::Game {

// What happens in the game that a step of the tutorial may wait for.
enum class TutorialTriggerKey : int32_t {
  // The numbers are written out, so a trigger put between two others does not shift those after
  // it.
  None = 0,
  Timer = 1,
  OpenRout = 2,
  EnableInterface = 3,
  DisableInterface = 4,
  BattleUpgradeDamage = 5,
  DropTapCurrency = 6,
  HideBackButton = 7,
  ShowBackButton = 8,
  EndBattle = 9,
  TabBarHubCastle = 10,
  TabBarHubMain = 11,
  HubMining = 12,
  Reward = 13,
  Close = 14,
  LocationOpen = 15,
  OpenLab = 16,
  UpgradeLabItem = 17,
  WinBattle = 18,
  LoseBattle = 19,
  BattleX2 = 20,
  MakeFreeBuy = 21,
  CheckOpenHeroes = 22,
  TabBarHubShop = 23,
  OpenChest = 24,
  TabBarHubHeroes = 25,
  SkipOpenRout = 26,
  SelectHero = 27,
  ChooseHero = 28,
  OpenDefends = 29,
  HubUpgradeHealth = 30,
  HubUpgradeDamage = 31,
  BattleButton = 32,
  DogMopsSummon = 33,
  TapDogMops = 34,
  WaitCloseCurrentCanvas = 35,
  Block = 36,
  Reset = 37
};
// It has to stay in the enum's namespace for argument-dependent lookup to find it.
engine::NameTable<TutorialTriggerKey> EnumNames(TutorialTriggerKey);

}  // namespace Tovaru::Game
