#pragma once
#include "engine/ui/slider.h"
#include "game/meta/cards/cards_manager.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/purchases/upgrade_button.h"

namespace Tovaru::Game {

enum class CardViewState : int32_t { Empty = 0, Occupied = 1, Closed = 2, Buy = 3 };
inline engine::NameTable<CardViewState> EnumNames(CardViewState) {
  using enum CardViewState;
  return {{"Empty", Empty}, {"Occupied", Occupied}, {"Closed", Closed}, {"Buy", Buy}};
}

std::string CardGainText(const CardInfo& card);  // its bonus now and at the next level

// A card of the collection, or a slot: empty, with a card, or still for sale. Its template may leave out
// whatever it has no room for; only one with a `LevelUp` button offers levels.
class CardViewItem final : public engine::Component {
 public:
  void ShowCard(CardInfo* card);  // none: an empty slot
  void ShowForSale(const Price& price, UpgradePropertyButton::State offer);
  void Celebrate() const;

  CardViewState State() const { return state; }
  CardInfo* Card() const { return card; }

  const engine::Event<>& OnClick() const { return clicks; }
  const engine::Event<>& OnUpgradeClick() const { return levelUpButton->OnClick(); }
  const engine::Event<>& OnLongTouch() const { return longTouches; }  // for more than a second; no click

  void OnActivated() override;
  void OnDeactivated() override;
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    field("face", self.button);
    field("looks", self.looks.states);
    field("frame", self.frame);
    field("frames", self.frames);
    field("picture", self.picture);
    field("levelText", self.levelText, {.optional = true});
    field("equipped", self.equippedMark, {.optional = true});
    field("title", self.cardName, {.optional = true});
    field("propertyIcon", self.propertyIcon, {.optional = true});
    field("propertyName", self.propertyName, {.optional = true});
    field("value", self.cardPropertyValue, {.optional = true});
    field("countText", self.cardCount, {.optional = true});
    field("progress", self.progress, {.optional = true});
    field("levelUp", self.levelUpButton, {.optional = true});
    field("slotPrice", self.slotPrice, {.optional = true});
  }

 private:
  void SetState(CardViewState next);
  void ShowPictures() const;
  void ShowTexts(bool canLevelUp) const;

  engine::Ref<UIButton> button;
  StateObjects<CardViewState> looks;
  engine::Ref<engine::ui::Image> frame, picture, propertyIcon;
  std::vector<Picture> frames;  // by level, from 0; the last one serves the rest
  engine::Ref<engine::ui::Label> levelText, cardName, propertyName, cardPropertyValue, cardCount;
  engine::Ref<engine::Object> equippedMark;
  engine::Ref<engine::ui::Slider> progress;
  engine::Ref<UpgradePropertyButton> levelUpButton, slotPrice;

  LazyInject<CardsManager> cards;
  CardViewState state = CardViewState::Empty;
  CardInfo* card = nullptr;
  std::optional<float> pressTime;  // while it is held
  bool wasHeld = false;
  engine::EventSource<> clicks, longTouches;
  engine::Bag presses;
};

}  // namespace Tovaru::Game
