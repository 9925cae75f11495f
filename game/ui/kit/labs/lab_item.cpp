/*
 * Drives one laboratory's row: Init binds it to a view model and an entity, MainUpdate picks the
 * face and redraws it, and Dispose cuts these ties so that the row can be used again. MainUpdate
 * reads the model unchecked, so Init must come first.
 */
#include "game/ui/kit/labs/lab_item.h"

#include "engine/audio/play.h"
#include "engine/core/clock.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/ui/kit/purchases/buying.h"

namespace Tovaru::Game {

void LabItem::Init(std::shared_ptr<const ILabValuesViewModel> values, Entity lab) {
  // Ends the clicks of the former laboratory, or one click would act on both.
  Dispose();
  model = std::move(values);
  entity = lab;
  auto& labs = The<LabsUpgradeManager>();
  disp += notLearnLabItem->Button().OnClick().Subscribe([&labs, lab] {
    if (lab.Has<Components::LabPay>())
      BuyOrOffer(labs.CheckResearch(lab), "research", [&] { labs.BeginResearch(lab); });
  });
  disp += learnLabItem->Button().OnClick().Subscribe(
      [&labs, lab] { BuyOrOffer(labs.CheckAcceleration(lab), "", [&] { labs.EndResearch(lab); }); });
  MainUpdate(true);
}

void LabItem::Dispose() {
  disp.Clear();
  model.reset();
  entity = {};
  // With no face the next MainUpdate counts as a turn, and no level-up sound plays for a newly
  // bound laboratory.
  face = nullptr;
}

void LabItem::MainUpdate(bool force) {
  constexpr float kRedrawSeconds = 1.0f / 30;
  const bool isLearning = model->IsLearn() && !model->IsMaxLevel();
  const LabFace* wanted = isLearning ? static_cast<LabFace*>(learnLabItem.Get()) : notLearnLabItem.Get();
  // Has to come before the exchange, which overwrites the face shown so far.
  if (face == learnLabItem.Get() && !isLearning) engine::audio::PlaySound("level_up");
  const bool hasTurned = std::exchange(face, wanted) != wanted;
  const std::optional<int32_t> reached = model->CurrentLevel();
  if (std::exchange(level, reached) != reached || hasTurned) {
    SetShown(learnLabItem, isLearning);
    SetShown(notLearnLabItem, !isLearning);
    face->UpdateIcons(*model);  // the next level may be paid with another currency
    force = true;
  }
  untilRedraw -= engine::The<engine::Clock>().UnscaledDelta();
  const bool isDue = untilRedraw < 0;
  // At 20 ms a frame the 33 ms run out on the second frame, so every second one redraws.
  if (isDue) untilRedraw = kRedrawSeconds;
  if (isDue || force) face->UpdateView(*model);
}

void LabItem::UpdateSorting(int32_t index) const {
  // Both faces get the colour, so it still fits after a turn.
  notLearnLabItem->UpdateSorting(index);
  learnLabItem->UpdateSorting(index);
}

UIButton* LabItem::ResearchButton() const {
  return IsLearnState() ? nullptr
                        : notLearnLabItem->Button().GetTriggerTarget(TutorialTriggerKey::UpgradeLabItem);
}

}  // namespace Tovaru::Game
