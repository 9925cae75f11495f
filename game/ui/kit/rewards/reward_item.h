/*
 * Declares reward cards and the settings that shape them. The cards implement IRewardItem, so a
 * screen can fill them and set their state without knowing which kind it holds. The Fields
 * functions tie named entries of the data to members, and a card's SetState later picks from the
 * configured looks by state.
 */
#pragma once
#include "engine/tween/tween.h"
#include "game/api/reward_item.h"
#include "game/ui/kit/basics/pictures.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/basics/ui_text.h"

namespace Tovaru::Game {

// Gives the states the names by which data can refer to them. The parameter has no name because
// only its type matters: it selects the overload for this enum.
inline engine::NameTable<RewardItemParamState> EnumNames(RewardItemParamState) {
  using enum RewardItemParamState;
  return {{"Available", Available}, {"NotAvailable", NotAvailable}, {"Invisible", Invisible}};
}

std::string RewardAmountText(double amount);  // "2.55", and rounded from 10 on: "12", "1.23K"

// The picture of the chests of one tier.
struct ChestEntity {
  ChestTier chestTier{};
  Picture chestSprite;

  static void Fields(auto& self, auto& field) {
    field("chestTier", self.chestTier, {.required = true});
    field("chestSprite", self.chestSprite, {.required = true});
  }
};
// Logs when there is none.
Picture FindChestPicture(const std::vector<ChestEntity>& pictures, ChestTier tier);

// The colours of a RewardItem in one state. Only the state is required; a colour that is not given
// stays white, the text's included.
struct RewardItemParams {
  RewardItemParamState state = RewardItemParamState::Available;
  engine::Color background = engine::kWhite, borderTop = engine::kWhite, borderBottom = engine::kWhite,
                textColor = engine::kWhite;

  static void Fields(auto& self, auto& field) {
    field("state", self.state, {.required = true});
    field("background", self.background);
    field("borderTop", self.borderTop);
    field("borderBottom", self.borderBottom);
    field("textColor", self.textColor);
  }
};

// An icon with an amount. Its template may leave out any of its parts.
class RewardItem : public engine::Component, public IRewardItem {
 public:
  engine::Component& SceneComponent() override { return *this; }
  void Init(const Picture& picture, const std::string& value) override;  // without a picture the icon stays
  // Changes the amount alone and leaves the picture as it is. Init ends with it too.
  void InitText(const std::string& value) const { text.FormatText(value); }
  void SetState(RewardItemParamState state) override;

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon, {.optional = true});
    field("text", self.text);
    field("viewParam", self.viewParam);
    field("background", self.background, {.optional = true});
    field("borderTop", self.borderTop, {.optional = true});
    field("borderBottom", self.borderBottom, {.optional = true});
  }

 private:
  // Each of these may be empty, so the code tests it before use. The text below is used without a
  // test.
  engine::Ref<engine::ui::Image> icon, background, borderTop, borderBottom;
  FormattedText text;
  std::vector<RewardItemParams> viewParam;
};

// An icon with an amount that can say where it comes from.
class RewardTipsItem final : public RewardItem {
 public:
  // The button and the target are dereferenced unchecked and, unlike the images of RewardItem, are
  // not optional fields.
  const engine::Event<>& OnClick() const { return infoButton->OnClick(); }
  const engine::Object& TipsTarget() const { return *tipsTarget; }

  static void Fields(auto& self, auto& field) {
    // Fields is static, so the base's version does not run by itself. Without this call the icon,
    // text and looks would stay unset, and they are private to RewardItem.
    RewardItem::Fields(self, field);
    field("infoButton", self.infoButton);
    field("tipsTarget", self.tipsTarget);
  }

 private:
  engine::Ref<UIButton> infoButton;
  engine::Ref<engine::Object> tipsTarget;
};

// What the reward button would add. It wobbles until that is taken.
class RewardAdsItem final : public engine::Component, public IRewardItem {
 public:
  engine::Component& SceneComponent() override { return *this; }
  void Init(const Picture& picture, const std::string& value) override;
  void SetState(RewardItemParamState state) override;

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon);
    field("texts", self.texts);
    // Bound to the list inside StateObjects, so the data holds the looks directly under viewParam.
    field("viewParam", self.viewParam.states);
  }

 private:
  // Ends the tweens and puts the object upright at full size. SetState calls it before Beckon,
  // which counts on starting from there.
  void Rest();
  void Beckon();

  engine::Ref<engine::ui::Image> icon;
  // Every one of them gets the same amount.
  std::vector<FormattedText> texts;
  StateObjects<RewardItemParamState> viewParam;
};

}  // namespace Tovaru::Game
