/*
 * Declares the card that stands for one hero in the list. HeroesContainer copies it from a
 * template, calls Init and then SetNewHeroData once on each copy, and from then on redraws it with
 * UpdateView and moves the selection with Select and UnSelectHero. The card keeps only the hero's
 * key and asks HeroesManager about him, so IsOpen can change between two calls without the card
 * being told.
 */
#pragma once
#include "engine/ui/layout.h"
#include "engine/ui/slider.h"
#include "game/meta/slots/slot_manager.h"
#include "game/ui/kit/basics/tutorial_target.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/progression/heroes/hero_frame.h"
#include "game/ui/progression/heroes/hero_timer.h"

namespace Tovaru::Game {

// The card of one hero. Selected, it lies above the others and unfolds its buttons.
class HeroItem final : public engine::Component, public ITutorialTarget {
 public:
  void Init();  // once
  void SetNewHeroData(std::string key);
  void UpdateView();
  void Disable();  // until the next UpdateView

  const std::string& IdHero() const { return idHero; }
  bool IsOpen() const { return heroes->CheckOpenHero(idHero); }
  // Selection has no flag of its own: the mere presence of an index means selected, so a card
  // lifted from place 0 counts as well.
  bool IsSelected() const { return lastSibIndex.has_value(); }
  // The list listens here rather than the card, because selecting one card first unselects the
  // others.
  const engine::Event<>& OnTap() const { return btnSelect->OnClick(); }
  void Select();
  void UnSelectHero();

  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

  static void Fields(auto& self, auto& field) {
    field("frame", self.frame);
    field("open", self.openHeroContainer);
    field("closed", self.closeHeroContainer);
    field("level", self.level);
    field("name", self.nameText);
    field("cards", self.countCardSlider);
    field("cardsText", self.countSliderText);
    field("looks", self.looks.states);
    // A layout may leave this one out, so inSlotMark can be empty.
    field("inSlot", self.inSlotMark, {.optional = true});
    field("timer", self.timerHeroItem);
    field("panel", self.selectItem);
    field("placeholder", self.fakePanel);
    field("select", self.btnSelect);
    field("choose", self.btnChoose);
    field("remove", self.btnRemove);
    field("info", self.btnInfo);
    field("infoText", self.upgradeOrInfoText);
  }

  enum class Cards : int32_t { Short, Enough, AtMaximum };

 private:
  Cards UpdateProgress();
  void ChooseHeroInSlot();
  void OpenHeroStat() const;

  engine::Ref<HeroFrame> frame;
  engine::Ref<engine::Object> openHeroContainer, closeHeroContainer, inSlotMark, selectItem;
  engine::Ref<engine::Object> fakePanel;  // keeps its place in the grid while it is lifted out
  engine::Ref<LevelContainer> level;
  engine::Ref<engine::ui::Slider> countCardSlider;
  engine::Ref<engine::ui::Label> nameText, countSliderText, upgradeOrInfoText;
  StateObjects<Cards> looks;
  engine::Ref<TimerHeroItem> timerHeroItem;
  engine::Ref<UIButton> btnSelect, btnChoose, btnRemove, btnInfo;

  LazyInject<HeroesManager> heroes;
  LazyInject<SlotManager> slots;
  std::string idHero;
  std::optional<size_t> lastSibIndex;  // while it is selected
  engine::Bag disp;
};

// Pairs each state with its text; a new member of Cards needs its entry here too.
inline engine::NameTable<HeroItem::Cards> EnumNames(HeroItem::Cards) {
  using enum HeroItem::Cards;
  return {{"Short", Short}, {"Enough", Enough}, {"AtMaximum", AtMaximum}};
}

}  // namespace Tovaru::Game
