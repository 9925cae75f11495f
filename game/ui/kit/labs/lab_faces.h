/*
 * Declares what a laboratory's row shows in its two states, as a shared base and two faces.
 * LabFace holds the labels, property icon and background that both have; each face adds its button
 * and timer, and extends UpdateIcons and UpdateView by calling the base first. No face keeps the
 * view model: it comes with each call, so the caller decides when to redraw. NotLearnStateOf
 * reduces the model to one state, which picks the look of the idle face.
 */
#pragma once
#include "engine/ui/slider.h"
#include "game/bonuses/labs/lab_values.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/purchases/upgrade_button.h"

// The two faces of a laboratory's row. They only show what its view model says.
namespace Tovaru::Game {

class LabFace : public engine::Component {
 public:
  // LabItem calls this only when the face or the level changes, so what can change in between
  // belongs in UpdateView.
  virtual void UpdateIcons(const ILabValuesViewModel& lab) const;
  virtual void UpdateView(const ILabValuesViewModel& lab) const;
  // Rows 0, 2 and 4 take evenColor, rows 1 and 3 the other, so the index must be the row's place
  // as shown.
  void UpdateSorting(int32_t index) const { bgImage->SetColor(index % 2 == 0 ? evenColor : notEvenColor); }

  static void Fields(auto& self, auto& field) {
    field("title", self.nameText);
    field("description", self.descriptionText);
    field("currentValue", self.currentValText);
    field("nextValue", self.nextValText);
    field("upgradeSign", self.arrowNext);
    field("property", self.propertyIconItem);
    field("background", self.bgImage);
    field("evenColor", self.evenColor);
    field("notEvenColor", self.notEvenColor);
  }

 private:
  engine::Ref<engine::ui::Label> nameText, descriptionText, currentValText, nextValText;
  engine::Ref<engine::Object> arrowNext;
  engine::Ref<UpgradePropertyIconItem> propertyIconItem;
  engine::Ref<engine::ui::Image> bgImage;
  engine::Color evenColor{1, 1, 1, 1}, notEvenColor{1, 1, 1, 1};
};

enum class NotLearnState : int32_t { Available, NotAvailableByPrice, MaxLevel, MaxLearnSlot };
// A state added to the enum needs an entry here too, or it has no name.
inline engine::NameTable<NotLearnState> EnumNames(NotLearnState) {
  using enum NotLearnState;
  return {{"Available", Available},
          {"NotAvailableByPrice", NotAvailableByPrice},
          {"MaxLevel", MaxLevel},
          {"MaxLearnSlot", MaxLearnSlot}};
}
NotLearnState NotLearnStateOf(const ILabValuesViewModel& lab);

// While no research runs: the price and the time of the next one, or why it cannot begin.
class NotLearnLabItem final : public LabFace {
 public:
  void UpdateIcons(const ILabValuesViewModel& lab) const override;
  void UpdateView(const ILabValuesViewModel& lab) const override;
  UpgradePropertyButton& Button() const { return *button; }

  static void Fields(auto& self, auto& field) {
    // Adds the shared fields; without it the labels, icon and background of the base would stay
    // unbound.
    LabFace::Fields(self, field);
    field("research", self.button);
    field("timerText", self.timerText);
    field("looks", self.looks.states);
  }

 private:
  engine::Ref<UpgradePropertyButton> button;
  engine::Ref<engine::ui::Label> timerText;
  StateObjects<NotLearnState> looks;
};

// While one runs: the time that is left, and the price of ending it now.
class LearnLabItem final : public LabFace {
 public:
  void UpdateIcons(const ILabValuesViewModel& lab) const override;
  void UpdateView(const ILabValuesViewModel& lab) const override;
  UpgradePropertyButton& Button() const { return *button; }

  static void Fields(auto& self, auto& field) {
    LabFace::Fields(self, field);
    field("finish", self.button);
    field("progress", self.progressSlider);
    field("timerText", self.progressTimerText);
  }

 private:
  engine::Ref<UpgradePropertyButton> button;
  engine::Ref<engine::ui::Slider> progressSlider;
  engine::Ref<engine::ui::Label> progressTimerText;
};

}  // namespace Tovaru::Game
