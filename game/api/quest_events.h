#pragma once
#include "game/api/keys.h"

// How the game tells the quests what the player does. One line at the source is enough:
//
//   UpgradeHeroEventModule::OnEvent(hero.level);
//
// Without quests the event is dropped.
namespace Tovaru::Game {

enum class BattleType : int32_t;
enum class CurrencyType : int32_t;

namespace EventKeys {
inline const EventKey startBattle = "startBattle", killEnemy = "killEnemy",
                      getRewardForQuest = "getRewardForQuest", updateTotalTime = "updateTotalTime",
                      endBattle = "endBattle", takeBattleCurrency = "takeBattleCurrency",
                      takeCurrencyMine = "takeCurrencyMine", viewAds = "viewAds",
                      upgradeMetaProperty = "upgradeMetaProperty", startApp = "startApp",
                      upgradeMetaCategory = "upgradeMetaCategory", labUpgradeProperty = "labUpgradeProperty",
                      upgradeHero = "upgradeHero", completeWave = "completeWave";
inline const EventKey nullKey = "nullKey";  // nothing in particular: every quest listens to it
}  // namespace EventKeys

struct CurrencyTaken {
  CurrencyType currency{};
  double amount = 0;
};

struct PropertyUpgraded {
  UnitPropertyKey property;
  int32_t level = 0;  // the new one
  UnitPropertyCategoryKey category;
};

struct GroupOpened {
  std::string groupId;
  std::vector<UnitPropertyKey> properties;
  int32_t level = 0;  // the category's new one
  UnitPropertyCategoryKey category;
};

// The names of the arguments, and beside each the type of its value.
namespace EventArgsKeys {
namespace KillEnemy {
inline const EventArgsKey isBoss = "isBoss",  // bool
    count = "count",                          // int32_t
    battleMode = "battleMode";                // BattleType
}
namespace UpdateTotalTime {
inline const EventArgsKey value = "value";  // int64_t: seconds to skip
}
namespace EndBattle {
inline const EventArgsKey isWon = "isWon",  // bool
    battleMode = "battleMode",              // BattleType
    locationIndex = "locationIndex";        // int32_t
}
namespace TakeBattleCurrency {
inline const EventArgsKey currencyValue = "currencyValue";  // CurrencyTaken
}
namespace TakeCurrencyMine {
inline const EventArgsKey currencyValue = "currencyValue";  // CurrencyTaken
}
namespace UpgradeMetaProperty {
inline const EventArgsKey data = "data";  // PropertyUpgraded
}
namespace UpgradeMetaCategory {
inline const EventArgsKey unitPropertyArray = "unitPropertyArray";  // GroupOpened
}
namespace UpgradeHero {
inline const EventArgsKey level = "level";  // int32_t
}
namespace CompleteWave {
inline const EventArgsKey battleMode = "battleMode",  // BattleType
    waveNumber = "waveNumber";                        // int32_t, from 0
}
}  // namespace EventArgsKeys

// Whoever reads arguments skips those with another name or type than it expects.
struct EventArg {
  EventArgsKey key;
  std::variant<bool, int32_t, int64_t, BattleType, CurrencyTaken, PropertyUpgraded, GroupOpened> value;
};
using EventArgs = std::vector<EventArg>;

// The quests, as the sources of events see them. Found in "core".
class IQuestEvents {
 public:
  virtual ~IQuestEvents() = default;
  // To those that listen to the key: the active ones, or all. An empty key is nullKey.
  virtual void ExecuteQuests(bool isActiveQuest, const EventKey& key, const EventArgs& args) = 0;
};

// Gains come many times a second, so they are added up first, as kills are by IKillEnemyEvents. Found in
// "core".
class ITakeBattleCurrencyEvents {
 public:
  virtual ~ITakeBattleCurrencyEvents() = default;
  virtual void OnEvent(CurrencyType currency, double amount) = 0;
};

class BaseEventsModule {
 protected:
  static void OnEventTrigger(const EventKey& key, const EventArgs& args = {}, bool isActiveQuest = true);
};

struct CompleteWaveEventModule : BaseEventsModule {
  static void OnEvent(int32_t waveIndex, BattleType type);  // it has been beaten
};

struct EndBattleEventModule : BaseEventsModule {
  static void OnEvent(bool isWon, BattleType type, int32_t locationIndex);  // before the battle is cleared
};

struct GetRewardQuestEventModule : BaseEventsModule {
  static void OnEvent();
};

struct StartAppEventModule : BaseEventsModule {
  static void OnEvent();  // to all quests, as none is active yet
};

struct TakeBattleAdsCurrencyEventModule : BaseEventsModule {
  static void OnEvent(CurrencyType currency, double amount);  // what an ad has added after a battle
};

struct TakeCurrencyMineEventModule : BaseEventsModule {
  static void OnEvent(CurrencyType currency, double amount);  // before it is rounded
};

struct UpgradeHeroEventModule : BaseEventsModule {
  static void OnEvent(int32_t newLevel);
};

struct UpgradeLabPropertyEventModule : BaseEventsModule {
  static void OnEvent();
};

struct UpgradeMetaCategoryEventModule : BaseEventsModule {
  static void OnEvent(std::string groupId, std::vector<UnitPropertyKey> properties, int32_t newLevel,
                      UnitPropertyCategoryKey category);
};

struct UpgradeMetaPropertyEventModule : BaseEventsModule {
  static void OnEvent(UnitPropertyKey property, int32_t newLevel, UnitPropertyCategoryKey category);
};

struct ViewAdsEventModule : BaseEventsModule {
  static void OnEvent();
};

}  // namespace Tovaru::Game
