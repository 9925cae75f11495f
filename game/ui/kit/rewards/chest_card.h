#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/label.h"
#include "game/meta/rewards/take_result.h"
#include "game/ui/kit/basics/rarity_frame.h"

namespace Tovaru::Game {

// One of the faces of a card. It shows itself for the kinds of reward that it knows.
class ChestCardFace : public engine::Component {
 public:
  void SetRewardData(const RewardChestData& data);
  virtual void Disable() { GetObject().SetActive(false); }  // the player has seen it

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon);
    field("countText", self.countText, {.optional = true});
    field("isNewPlate", self.isNewPlate, {.optional = true});
    field("backgroundImage", self.frame.background, {.optional = true});
    field("borderImage", self.frame.border, {.optional = true});
  }

 protected:
  virtual bool Shows(RewardType type) const = 0;
  virtual void Show(const RewardChestData& data) = 0;

  engine::Ref<engine::ui::Image> icon;
  RarityFrame frame;  // of those that have a rarity
  engine::Ref<engine::ui::Label> countText;
  engine::Ref<engine::Object> isNewPlate;
};

// The face of a chest's card that is a hero.
class HeroRewardChestContainer final : public ChestCardFace {
 public:
  void Disable() override;  // the hero is not new any more

 private:
  bool Shows(RewardType type) const override { return type == RewardType::Hero; }
  void Show(const RewardChestData& data) override;

  std::string hero;
};

// The face of a chest's card that is money.
class CurrencyRewardChestContainer final : public ChestCardFace {
  bool Shows(RewardType type) const override;
  void Show(const RewardChestData& data) override;
};

// The face of a chest's card that is a skin of the castle.
class CastleSkinRewardChestContainer final : public ChestCardFace {
  bool Shows(RewardType type) const override { return type == RewardType::CastleSkin; }
  void Show(const RewardChestData& data) override;
};

// The card of one thing out of a chest. When the player got something else for it, it turns into that.
class ChestRewardItem final : public engine::Component {
 public:
  using AddItem = std::function<ChestRewardItem&(const RewardChestData&)>;

  // Makes the cards of further replacements. Without it they are copies beside this one.
  void Init(AddItem next) { onAddItem = std::move(next); }
  void SetRewardData(const RewardChestData& data, bool withResetScale = true);
  void Disable();  // replacements that are still to come are not shown
  engine::Object& Content() const { return *content; }

  static void Fields(auto& self, auto& field) {
    field("content", self.content);
    field("faces", self.faces, {.required = true});
  }

 private:
  void TurnInto(const RewardChestData& replacement);
  void AddCard(const RewardChestData& data);

  engine::Ref<engine::Object> content;
  std::vector<engine::Ref<ChestCardFace>> faces;
  AddItem onAddItem;
  std::vector<engine::Tween> sequences;
  std::vector<engine::Ref<engine::Object>> additionalItems;
};

}  // namespace Tovaru::Game
