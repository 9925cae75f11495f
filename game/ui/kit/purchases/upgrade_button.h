/*
 * Declares two passive views for upgrades: a button with its price and state, and an icon with a
 * level. An owner pushes values in through the setters and hears taps through OnClick; neither
 * view checks money or levels itself. Price and state are separate, so a change in what the player
 * can afford needs only a new state.
 */
#pragma once
#include "engine/ui/label.h"
#include "game/ui/kit/basics/pictures.h"
#include "game/ui/kit/basics/tutorial_target.h"
#include "game/ui/kit/basics/ui_button.h"

namespace Tovaru::Game {

// The price of an upgrade, as affordable, too dear, or neither: at the top or not yet for sale. It only
// shows; a manager takes the money.
class UpgradePropertyButton final : public engine::Component, public ITutorialTarget {
 public:
  enum class State : int32_t { Active = 0, NotActive = 1, Max = 2 };

  const engine::Event<>& OnClick() const { return button->OnClick(); }  // in every state
  UIButton* GetTriggerTarget(TutorialTriggerKey) override { return button.Get(); }

  void SwitchState(State state);
  // Never yields Max, and calling it after SetMaxLevelState replaces that look.
  void SetActive(bool isAffordable) { SwitchState(isAffordable ? State::Active : State::NotActive); }
  void SetMaxLevelState() { SwitchState(State::Max); }

  void SetPrice(double amount);
  void SetPrice(const std::string& text);
  void SetPrice(const LocalizeKey& key);
  void SetLevel(int32_t levelsToUpgrade);  // "+3 LEVELS"; 0 hides it
  void SetCurrencySprite(const Picture& picture);
  void SetCurrency(CurrencyType type);
  void SetIconState(bool isShown);

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    // All labels in this list get the same text whatever the state, so switching states needs no
    // new price.
    field("priceTexts", self.priceTexts);
    field("currencyImages", self.currencyImages);
    // These labels need a parent object of their own, because SetLevel hides the parent and
    // everything in it.
    field("levelsToUpgradeText", self.levelsToUpgradeText);
    field("levelsKey", self.levelsKey);
    field("defaultState", self.defaultState);
    field("notActiveState", self.notActiveState);
    field("maxState", self.maxState, {.optional = true});
  }

 private:
  engine::Ref<UIButton> button;
  std::vector<engine::Ref<engine::ui::Label>> priceTexts, levelsToUpgradeText;
  std::vector<engine::Ref<engine::ui::Image>> currencyImages;
  // The text gets the number of levels as its argument; SetLevel adds the plus sign and the
  // capitals.
  LocalizeKey levelsKey = "PRICE_LEVELS";
  engine::Ref<engine::Object> defaultState, notActiveState, maxState;
};

// A property's icon, with its shadow and a level.
class UpgradePropertyIconItem final : public engine::Component {
 public:
  // The caller may wait for the pictures or let the task go.
  engine::Task<> SetIcon(const Picture& picture);
  void SetTextLevel(std::string text);

  static void Fields(auto& self, auto& field) {
    // With parts missing, the setters skip them, so an item may have an icon without a shadow or
    // level.
    field("propertyIcon", self.propertyIcon, {.optional = true});
    field("shadowIcon", self.shadowIcon, {.optional = true});
    field("textLevel", self.textLevel, {.optional = true});
  }

 private:
  engine::Ref<engine::ui::Image> propertyIcon, shadowIcon;
  engine::Ref<engine::ui::Label> textLevel;
};

}  // namespace Tovaru::Game
