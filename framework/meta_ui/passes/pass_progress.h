#pragma once
#include "framework/meta_ui/passes/pass_texts.h"
#include "framework/meta_ui/tracks/track_list.h"

namespace Tovaru::GameCore::Features::BattlePass {

// The points of the level that is being earned.
class ProgressPointsController final : public engine::Component {
 public:
  void Inject(const IBattlePassInstance& shown);
  void UpdateViews();

  static void Fields(auto& self, auto& field) {
    field("smallProgressSlider", self.smallProgressSlider);
    field("pointsIcon", self.pointsIcon);
    field("currentLevelText", self.currentLevelText);
    field("pointsText", self.pointsText);
    field("animationTime", self.animationTime, {.min = 0});
  }

 private:
  engine::Ref<engine::ui::Slider> smallProgressSlider;
  engine::Ref<AddressableSpriteView> pointsIcon;
  engine::Ref<engine::ui::Label> currentLevelText, pointsText;
  float animationTime = 1;
  const IBattlePassInstance* pass = nullptr;
  Tracks::FillingBar bar;
};

// Where the stages stand along a line.
struct StageSpacing {
  float sizeOffset = 18, elementSize = 72, elementsSpacingSize = 18;

  // The line reaches the middle of a stage when that is complete, and its end with the last one.
  float FillOf(const IBattlePassInstance& pass, float lineLength) const;
};

// The line along the stages, on the object of its slider.
class ProgressStageController : public engine::Component {
 public:
  virtual void Inject(const IBattlePassInstance& shown, const Tracks::TrackList& stages);
  virtual void UpdateViews();

  static void Fields(auto& self, auto& field) {
    field("sizeOffset", self.spacing.sizeOffset);
    field("elementSize", self.spacing.elementSize);
    field("elementsSpacingSize", self.spacing.elementsSpacingSize);
    field("animationTime", self.animationTime, {.min = 0});
  }

 private:
  engine::Routine FillAfterLayout();

  StageSpacing spacing;
  float animationTime = 1;
  const IBattlePassInstance* pass = nullptr;
  engine::Ref<const Tracks::TrackList> list;
  Tracks::FillingBar line;
};

// The same with the points, for a screen whose info block has none.
class ProgressLineController final : public ProgressStageController {
 public:
  void Inject(const IBattlePassInstance& shown, const Tracks::TrackList& stages) override;
  void UpdateViews() override;

  static void Fields(auto& self, auto& field) {
    ProgressStageController::Fields(self, field);
    field("points", self.points);
  }

 private:
  engine::Ref<ProgressPointsController> points;
};

}  // namespace Tovaru::GameCore::Features::BattlePass
