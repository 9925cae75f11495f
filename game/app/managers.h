#pragma once
#include "foundation/callbacks.h"
#include "framework/router/router.h"
#include "game/api/battle.h"
#include "game/api/upgrades.h"

// Managers that have their turn in the start, and little or nothing to do yet. The module that brings the
// work of one takes its class over.
namespace Tovaru::Game {

struct OffersManager {
  void PostInit() {}
};
struct HeroesManager {
  void PostInit() {}
};
struct NewBoardManager {};
struct BonusManager {};
struct AnalyticsManager {};
struct SlotManager {};
struct ClansVersusManager final : IClansVersusManager {
  bool StartBattle() const override { return false; }  // no clan has a war yet
};
struct MetaUpgradeManager final : IMetaUpgradeManager {
  bool IsAvailableUnitPropertyInCategory(const UnitPropertyKey&) const override {
    return false;
  }  // none open
};
struct LabsUpgradeManager final : ILabsUpgradeManager {
  float GetUnitPropertyUpgradePercent(const UnitPropertyKey&) const override { return 0; }  // nothing learnt
};
struct GBonusUpgradeManager {};
struct GoldBonusManager {};
struct HellModeManager {};
struct ChestsManager {};
struct StatusManager {};
struct MineManager {};
struct RewardsManager {};
struct CardsManager {};
struct CodesManager {};
struct TutorialManager {};
struct QuestsManager {};
struct UnitSkinManager {};

// Leads new players through the game. There is nothing to teach yet, so everybody has finished.
struct TutorialController {
  void Init(Managers::Router::IRouter& router, const Block<>& onComplete) {
    router.SetTutorialBackPressState(true);
    DelegateUtils::SafeInvoke(onComplete);
  }
};

}  // namespace Tovaru::Game
