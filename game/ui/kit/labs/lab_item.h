#pragma once
#include "game/ui/kit/labs/lab_faces.h"

namespace Tovaru::Game {

// One laboratory in the list. It turns to the right face in every frame, and redraws it 30 times a second at
// most.
class LabItem final : public engine::Component {
 public:
  void Init(std::shared_ptr<const ILabValuesViewModel> values, Entity lab);  // also for another laboratory
  void Dispose();
  void MainUpdate(bool force = false);
  void UpdateSorting(int32_t index) const;

  const ILabValuesViewModel& Model() const { return *model; }
  Entity Lab() const { return entity; }
  bool IsLearnState() const { return face == learnLabItem.Get(); }
  UIButton* ResearchButton() const;  // none while a research runs

  static void Fields(auto& self, auto& field) {
    field("idle", self.notLearnLabItem);
    field("running", self.learnLabItem);
  }

 private:
  engine::Ref<NotLearnLabItem> notLearnLabItem;
  engine::Ref<LearnLabItem> learnLabItem;

  std::shared_ptr<const ILabValuesViewModel> model;
  Entity entity;
  const LabFace* face = nullptr;  // the one that is shown
  std::optional<int32_t> level;   // as it is shown
  float untilRedraw = 0;
  engine::Bag disp;
};

}  // namespace Tovaru::Game
