#pragma once
#include "engine/scene/templates.h"
#include "engine/ui/canvas.h"
#include "game/meta/rewards/take_result.h"
#include "game/ui/kit/basics/rarity_frame.h"
#include "game/ui/kit/drops/flying_icons.h"
#include "game/ui/kit/rewards/reward_item.h"

namespace Tovaru::Game {

// The cell of a hero, which also shows what has come of his cards.
class IRewardItemAdditional : public IRewardItem {
 public:
  using IRewardItem::Init;
  virtual void Init(const Picture& icon, const std::string& value, const TakeResult& result,
                    const std::string& heroKey) = 0;
  void SetState(RewardItemParamState) override {}  // it has only one look
};

// A hero in the frame of his rarity.
class HeroRouletteReward final : public engine::Component, public IRewardItemAdditional {
 public:
  engine::Component& SceneComponent() override { return *this; }
  void Init(const Picture& picture, const std::string& value) override;
  void Init(const Picture& picture, const std::string& value, const TakeResult& result,
            const std::string& heroKey) override;

  static void Fields(auto& self, auto& field) {
    field("portrait", self.icon);
    field("count", self.countText);
    field("background", self.frame.background);
    field("border", self.frame.border);
    field("new", self.isNewPlate);
  }

 private:
  engine::Ref<engine::ui::Image> icon;
  RarityFrame frame;
  engine::Ref<engine::ui::Label> countText;
  engine::Ref<engine::Object> isNewPlate;
};

// The hero, and after a moment the gold for the cards that he had no use for: beside him, or in his place.
class HeroRouletteRewardContainer final : public engine::Component, public IRewardItemAdditional {
 public:
  engine::Component& SceneComponent() override { return *this; }
  void Init(const Picture& picture, const std::string& value) override;
  void Init(const Picture& picture, const std::string& value, const TakeResult& result,
            const std::string& heroKey) override;

  static void Fields(auto& self, auto& field) {
    field("hero", self.heroReward);
    field("gold", self.currencyItem);
  }

 private:
  void ShowHeroAlone();
  void ShowGold(const HeroTakeResult& result);

  engine::Ref<HeroRouletteReward> heroReward;
  engine::Ref<RewardItem> currencyItem;
  engine::Tween sequence;
};

// Presents what a spin has won. A tap anywhere closes it.
class RouletteRewardPanel final : public engine::Component {
 public:
  void Init();
  engine::Task<> ShowAsync(TakeResult result, RewardPtr reward);
  void Hide();
  void Disable();  // its screen hides
  bool IsShown() const { return GetObject().IsSwitchedOn(); }

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon);
    field("title", self.titleText);
    field("amount", self.countText);
    field("button", self.button);
    field("dropContainer", self.dropContainer);
    field("canvasGroup", self.canvasGroup);
  }

 private:
  bool ShowHero(const BaseReward& reward, const TakeResult& result) const;
  void ClearRewards();

  engine::Ref<engine::ui::Image> icon;
  engine::Ref<UIText> titleText;
  engine::Ref<engine::ui::Label> countText;
  engine::Ref<UIButton> button;
  engine::Ref<DropContainer> dropContainer;
  engine::Ref<engine::ui::Group> canvasGroup;
  engine::Instance spawnedReward;
  engine::CancelSource showing;
  engine::Subscription clicks;
};

}  // namespace Tovaru::Game
