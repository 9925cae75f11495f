#pragma once
#include "game/api/keys.h"
#include "game/api/names.h"
#include "game/meta/currencies/currency_manager.h"

namespace Tovaru::Game::Blueprints {
class PurchaseBonusConditionTask;
}

// The state of a bonus is what its entity carries.
namespace Tovaru::Game::Components {

struct GBonusPrepareConditionTag {};  // still closed, but shown as upcoming
struct GBonusOpenTag {};              // its activation conditions have passed
struct GBonusRewardApplyTag {};       // the conditions of its level hold
struct GBonusRewardNotApplyTag {};    // they don't, and its rewards were taken back
struct GBonusLevelMaxTag {};
struct GBonusCreateTriggersTag {};  // the triggers of its level exist
struct GBonusUpgradeEventTag {};    // a new level waits to be announced
struct GBonusAllCancelTag {};       // it closes at the start of the next frame
struct BonusProcessTag {};          // its timer runs

struct GBonusLevel {
  int32_t currentLevel = -2;
};
struct GBonusNextLevel {
  int32_t nextLevel = -1;
};

// What it grants now, in per cent.
struct GBonusUpgradeValues {
  using ByCurrency = std::map<CurrencyType, int32_t>;
  ByCurrency currency;      // on what the player earns
  ByCurrency shopCurrency;  // on what he buys
  std::map<UnitPropertyKey, float> unitPropertyValues;
};

// It waits to be paid, through the manager.
struct BonusPay {
  Blueprints::PurchaseBonusConditionTask* condition = nullptr;  // which lasts as long as the bonus
};

// A screen tells of a watched ad by a constant entity of its own with the first of these.
struct AdsEventSuccessTag {};
struct AdsEventSuccessOneFrameTag {};  // on every bonus that hears of it

}  // namespace Tovaru::Game::Components
