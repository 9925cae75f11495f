#pragma once
#include "foundation/callbacks.h"
#include "framework/router/router.h"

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
struct ClansVersusManager {};
struct MetaUpgradeManager {};
struct LabsUpgradeManager {};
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
