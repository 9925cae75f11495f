#pragma once
#include "framework/meta_ui/passes/pass_info_blocks.h"
#include "framework/meta_ui/passes/pass_stages.h"
#include "framework/ui/panels/battle_pass_options.h"
#include "framework/ui/panels/fragment.h"

namespace Tovaru::GameCore::Features::BattlePass {

// The screen of one pass. It keeps no state of its own: all that it shows, it reads from the pass.
class BattlePassFragment final : public Screens::CoreFragment<Screens::CoreFragmentKind::BattlePass> {
 public:
  void Inject(const Screens::BattlePassFragmentOptions& options);
  // Of a pass that is over, the rewards that are left are collected. One that was not bought waits for them.
  void Hide(Block<> onHide) override;
  void OnLateFrame() override;

  static void Fields(auto& self, auto& field) {
    Fragment::Fields(self, field);
    field("bgView", self.bgView);
    field("infoBlockPlace", self.infoBlockPlace);
    field("infoBlockTemplate", self.infoBlockTemplate, {.required = true});
    field("seasonInfoBlockTemplate", self.seasonInfoBlockTemplate, {.required = true});
    field("stages", self.stages);
    field("line", self.line, {.optional = true});
    field("bottomButtonPlace", self.bottomButtonPlace);
  }

 private:
  void MakeInfoBlock();
  void UpdateViews();
  void TakeAllReward();
  engine::Routine ScrollToStage(int32_t index);
  static engine::Task<> Collect(IBattlePassInstance* pass, engine::Ref<BattlePassFragment> screen);

  engine::Ref<AddressableSpriteView> bgView;
  engine::Ref<engine::Object> infoBlockPlace, bottomButtonPlace;
  std::string infoBlockTemplate, seasonInfoBlockTemplate;
  engine::Ref<StagesSpawnController> stages;
  engine::Ref<ProgressStageController> line;

  IBattlePassInstance* pass = nullptr;
  engine::Ref<InfoBlock> infoBlock;
  bool isStale = false, isCollecting = false;
  bool wasStarted = false;  // when it was last shown: no event tells that the time is up
};

}  // namespace Tovaru::GameCore::Features::BattlePass
