/*
 * Joins the rules of the battle pass to its screens and alerts. A subclass of the feature hands
 * the rules a function that queues the purchase alert, and adds the pass screen to the catalogue
 * once a game is connected. DeclareBattlePass registers that subclass in place of the plain
 * feature, then the components and alert views that the screen and the alerts are made of.
 */
#include "framework/meta_ui/passes/declare.h"

#include "framework/meta/passes/battle_pass_feature.h"
#include "framework/meta_ui/passes/pass_alerts.h"
#include "framework/meta_ui/passes/pass_fragment.h"
#include "framework/ui/panels/screens_feature.h"

namespace Tovaru::GameCore::Features::BattlePass {

namespace {

// The rules know no screens; this is where they get them.
class BattlePassFeatureWithScreens final : public BattlePassFeature {
 public:
  explicit BattlePassFeatureWithScreens(BattlePassFeatureConfig config)
      : BattlePassFeature(std::move(config)) {
    // The alert type is fixed here by the template argument, so the rules can call the function
    // without knowing that type.
    services.celebratePurchase = QueueAlert<BattlePassPurchasedAlert>;
  }

 private:
  void OnGameConnected(Adapters::IGameAdapter* game) override {
    using namespace Screens;
    BattlePassFeature::OnGameConnected(game);
    // With no core screens there is no catalogue to add to; the base has already handled the
    // connection, so the rules go on without a screen.
    if (!CoreScreens()) return;
    const auto inject = [](BattlePassFragment& view, FragmentsSystem&, const FragmentOptions& options) {
      // The result of the cast is used without a test, so the options must be of the battle pass
      // kind. The predicate below tests that same cast.
      view.Inject(*options.As<BattlePassFragmentOptions>());
    };
    const auto namesPass = [](const FragmentOptions& options) {
      const auto* own = options.As<BattlePassFragmentOptions>();
      // Options of another kind and options without a pass both give false, so only a request that
      // names an actual pass is accepted.
      return own && own->Instance;
    };
    const std::string& address = The<ScreensFeature>().Configuration().coreFragments.battlePass;
    CoreScreens()->Catalogue().Add<BattlePassFragment>(CoreFragmentKind::BattlePass, address, inject,
                                                       namesPass);
  }
};

}  // namespace

void DeclareBattlePass() {
  The<FeatureCatalogue>().Add<BattlePassFeatureWithScreens, BattlePassFeatureConfig>(
      FeatureDependencyType::BattlePass);

  auto& types = The<engine::ComponentTypes>();
  // The strings are separate from the class names, and several differ: StagesSpawnController goes
  // by "PassStagesSpawnController". Renaming a class leaves its string as it is, while changing a
  // string changes the name that the type is known by.
  types.Add<BattlePassFragment>("BattlePassFragment");
  types.Add<StagesSpawnController>("PassStagesSpawnController");
  types.Add<StageItemController>("PassStageItemController");
  types.Add<StageElementController>("PassStageElementController");
  types.Add<StageLevelController>("PassStageLevelController");
  types.Add<ProgressPointsController>("PassProgressPointsController");
  types.Add<ProgressStageController>("PassProgressStageController");
  types.Add<ProgressLineController>("PassProgressLineController");
  types.Add<InfoBlockController>("PassInfoBlockController");
  types.Add<SeasonInfoBlockController>("SeasonInfoBlockController");
  types.Add<PassButtons>("PassButtons");

  using Alerts::DeclareAlertView;
  // Each call ties an alert type to the controller that shows it, which is why alerts with the
  // same contents are still separate types.
  DeclareAlertView<BattlePassInfoAlert, BattlePassInfoAlertController>("BattlePassInfoAlertController",
                                                                       "battlePassInfoAlert");
  DeclareAlertView<BattlePassSeasonInfoAlert, BattlePassSeasonInfoAlertController>(
      "BattlePassSeasonInfoAlertController", "battlePassSeasonInfoAlert");
  DeclareAlertView<BattlePassPurchasedAlert, BattlePassPurchasedAlertController>(
      "BattlePassPurchasedAlertController", "battlePassPurchasedAlert");
  DeclareAlertView<StageSkipAlert, StageSkipAlertController>("StageSkipAlertController", "stageSkipAlert");
}

}  // namespace Tovaru::GameCore::Features::BattlePass
