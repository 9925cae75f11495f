#pragma once
#include "game/api/keys.h"
#include "game/api/names.h"
#include "game/meta/currencies/currency_manager.h"

namespace Tovaru::Game::Blueprints {
class PurchaseLabConditionTask;
class TimerLabConditionTask;
}  // namespace Tovaru::Game::Blueprints

// The state of a laboratory is what its entity carries.
namespace Tovaru::Game::Components {

struct MainLabOpenTag {};  // on the main laboratory, and on all that belong to it
struct LabOpenTag {};
struct LabLevelMaxTag {};
struct LabCreateTriggersTag {};      // the triggers of its level exist
struct LabUpgradeEventTag {};        // it grants something new, which waits to be announced
struct LabUpdateEventTag {};         // the same for what screens show of it
struct LabTimerProgressTag {};       // a research runs
struct LabProgressLearnLimitTag {};  // and counts against the limit
struct LabLockedLearnTag {};         // too many others run for it to start one

struct IdMainLab {
  int32_t id = -1;
};
struct LabLevel {
  int32_t currentLevel = -2;  // -1: it was checked, and has reached none
};
struct LabNextLevel {
  int32_t nextLevel = -1;
};

struct LabUpgradeValues {
  std::map<UnitPropertyKey, float> unitPropertyValues;  // in per cent
};

// What the manager sells there now. Conditions last as long as the laboratory.
struct LabPay {  // the next research
  Blueprints::PurchaseLabConditionTask* condition = nullptr;
};
struct LabPayAcceleration {  // the end of the running one
  Blueprints::TimerLabConditionTask* research = nullptr;
};

}  // namespace Tovaru::Game::Components
