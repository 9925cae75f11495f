#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/progression/basics/copies.h"
#include "game/ui/progression/hero_alert/hero_view_model.h"

namespace Tovaru::Game {

// A hero's name, level, rarity and story.
class HeroTitleContainer final : public engine::Component {
 public:
  void InjectActivation(const HeroesAlertViewModel& hero);

  static void Fields(auto& self, auto& field) {
    field("nameText", self.nameText);
    field("levelText", self.levelText);
    field("rarityText", self.rarityText);
    field("about", self.aboutText);
  }

 private:
  engine::Ref<engine::ui::Label> nameText, levelText, rarityText, aboutText;
};

// A stat with its value, or a skill with what it does.
class HeroFactItem final : public engine::Component {
 public:
  void InjectActivation(const IViewStat& stat);
  void InjectActivation(const HeroSkillEntry& skill);

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon);
    field("title", self.title);
    field("value", self.value);
  }

 private:
  void Show(const std::string& picture, const std::string& titleKey, std::string text);

  engine::Ref<engine::ui::Image> icon;
  engine::Ref<engine::ui::Label> title, value;
};

// The stats or the skills of a hero. Rows that are left over wait for the next one.
class HeroFactsContainer final : public engine::Component {
 public:
  template <class Fact>
  void InjectActivation(const std::vector<Fact>& facts) {
    while (rows.size() < facts.size()) rows.emplace_back(&ShownCopy(*itemTemplate, GetObject()));
    for (size_t i = 0; i < rows.size(); ++i) {
      SetShown(rows[i], i < facts.size());
      if (i < facts.size()) rows[i]->InjectActivation(facts[i]);
    }
  }

  static void Fields(auto& self, auto& field) { field("row", self.itemTemplate); }

 private:
  engine::Ref<HeroFactItem> itemTemplate;
  std::vector<engine::Ref<HeroFactItem>> rows;
};

// His cards, towards the next level.
class HeroProgressContainer final : public engine::Component {
 public:
  void Show(int32_t cards, int32_t needed);

  static void Fields(auto& self, auto& field) {
    field("bar", self.slider);
    field("text", self.text);
  }

 private:
  engine::Ref<engine::ui::Slider> slider;
  engine::Ref<engine::ui::Label> text;
};

// A button with a face for each state but Invisible.
template <class TState>
class FacedButton : public engine::Component {
 public:
  using State = TState;

  const engine::Event<>& OnClick() const { return button->OnClick(); }
  void SwitchState(State state) {
    GetObject().SetActive(state != State::Invisible);
    looks.Show(state);
    button->SetMeaning({engine::NameOf(state), button->Meaning().effect});
  }

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("looks", self.looks.states);
  }

 private:
  engine::Ref<UIButton> button;
  StateObjects<State, UnlistedState::ChangesNothing> looks;
};

enum class SelectHeroState : int32_t { None = 0, Select = 1, NotSelect = 2, Invisible = 3 };
inline engine::NameTable<SelectHeroState> EnumNames(SelectHeroState) {
  using enum SelectHeroState;
  return {{"None", None}, {"Select", Select}, {"NotSelect", NotSelect}, {"Invisible", Invisible}};
}

// Puts the hero into a slot, or takes him out.
class SelectHeroButton final : public FacedButton<SelectHeroState> {};

enum class UpgradeHeroState : int32_t {
  None = 0,
  Invisible = 1,
  AvailableUpgrade = 2,
  NeedMoreCards = 3,
  NotAvailableUpgrade = 4
};
inline engine::NameTable<UpgradeHeroState> EnumNames(UpgradeHeroState) {
  using enum UpgradeHeroState;
  return {{"None", None},
          {"Invisible", Invisible},
          {"AvailableUpgrade", AvailableUpgrade},
          {"NeedMoreCards", NeedMoreCards},
          {"NotAvailableUpgrade", NotAvailableUpgrade}};
}

// Raises a hero's level; it says the price, or why that is not possible.
class UpgradeHeroButton final : public FacedButton<UpgradeHeroState> {
 public:
  void SetPrice(const Price& price);

  static void Fields(auto& self, auto& field) {
    FacedButton::Fields(self, field);
    field("priceTexts", self.priceTexts);
    field("currencyImages", self.currencyImages);
  }

 private:
  std::vector<engine::Ref<engine::ui::Label>> priceTexts;
  std::vector<engine::Ref<engine::ui::Image>> currencyImages;
};

}  // namespace Tovaru::Game
