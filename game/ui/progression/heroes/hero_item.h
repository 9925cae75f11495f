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
  bool IsSelected() const { return lastSibIndex.has_value(); }
  const engine::Event<>& OnTap() const { return btnSelect->OnClick(); }
  void Select();
  void UnSelectHero();

  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("frame", self.frame, {.required = true});
    field("open", self.openHeroContainer, {.required = true});
    field("closed", self.closeHeroContainer, {.required = true});
    field("level", self.level, {.required = true});
    field("name", self.nameText, {.required = true});
    field("cards", self.countCardSlider, {.required = true});
    field("cardsText", self.countSliderText, {.required = true});
    field("looks", self.looks.states);
    field("inSlot", self.inSlotMark);
    field("timer", self.timerHeroItem, {.required = true});
    field("panel", self.selectItem, {.required = true});
    field("placeholder", self.fakePanel, {.required = true});
    field("select", self.btnSelect, {.required = true});
    field("choose", self.btnChoose, {.required = true});
    field("remove", self.btnRemove, {.required = true});
    field("info", self.btnInfo, {.required = true});
    field("infoText", self.upgradeOrInfoText, {.required = true});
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

inline engine::NameTable<HeroItem::Cards> EnumNames(HeroItem::Cards) {
  using enum HeroItem::Cards;
  return {{"Short", Short}, {"Enough", Enough}, {"AtMaximum", AtMaximum}};
}

}  // namespace Tovaru::Game
