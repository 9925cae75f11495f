#pragma once
#include "engine/ui/label.h"
#include "game/core/configs/rewards.h"
#include "game/ui/kit/basics/rarity_frame.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/widgets/rig_container.h"

// The small tiles that show what an offer holds. Those with a button open the hub's screen about their
// reward.
namespace Tovaru::Game {

class BaseOfferRewardItem : public engine::Component {
 public:
  virtual RewardType Type() const = 0;
  virtual void OnHide() { disp.Clear(); }

  static void Fields(auto& self, auto& field) { field("mainImage", self.mainImage, {.optional = true}); }

 protected:
  void LoadMainImage(const std::string& picture) const;

  engine::Ref<engine::ui::Image> mainImage;
  engine::Bag disp;  // of the reward that it shows
};

template <RewardType kKind>
class OfferRewardItemOf : public BaseOfferRewardItem {
 public:
  static constexpr RewardType kType = kKind;
  RewardType Type() const final { return kType; }
};

// Money in an offer.
class CurrencyOfferRewardItem final : public OfferRewardItemOf<RewardType::Currency> {
 public:
  void Init(const CurrencyReward& reward) const { Show(reward.currency, reward.amount); }
  void Init(const SoftCurrencyReward& reward) const;

  static void Fields(auto& self, auto& field) {
    BaseOfferRewardItem::Fields(self, field);
    field("amountText", self.amountText);
  }

 private:
  void Show(CurrencyType currency, double amount) const;
  engine::Ref<engine::ui::Label> amountText;
};

// A chest in an offer.
class ChestOfferRewardItem final : public OfferRewardItemOf<RewardType::Chest> {
 public:
  void Init(const ChestReward& reward) const;
};

// Levels of a property in an offer.
class PropertyUpgradeOfferRewardItem final : public OfferRewardItemOf<RewardType::PropertiesUpgrade> {
 public:
  void Init(const PropertyUpgradeReward& reward);

  static void Fields(auto& self, auto& field) {
    BaseOfferRewardItem::Fields(self, field);
    field("amountText", self.amountText);
    field("infoButton", self.infoButton);
  }

 private:
  engine::Ref<engine::ui::Label> amountText;
  engine::Ref<UIButton> infoButton;
};

// One property among those that an offer raises.
struct CategoryUpgradeStatController final : engine::Component {
  engine::Ref<engine::ui::Image> mainImage;
  engine::Ref<UIButton> button;

  static void Fields(auto& self, auto& field) {
    field("mainImage", self.mainImage);
    field("button", self.button);
  }
};

// An icon for each property of the category's next group; of its last one when all are open.
class CategoryUpgradeOfferRewardItem final : public OfferRewardItemOf<RewardType::CategoryUpgrade> {
 public:
  void Init(const CategoryUpgradeReward& reward);

  static void Fields(auto& self, auto& field) {
    field("statTemplate", self.statTemplate, {.required = true});
  }

 private:
  CategoryUpgradeStatController& Stat(size_t index);

  std::string statTemplate;
  std::vector<engine::Ref<CategoryUpgradeStatController>> stats;
};

// One icon for that whole group.
class CategoryUpgradeOneIconOfferRewardItem final : public OfferRewardItemOf<RewardType::CategoryUpgrade> {
 public:
  void Init(const CategoryUpgradeReward& reward);

  static void Fields(auto& self, auto& field) {
    BaseOfferRewardItem::Fields(self, field);
    field("button", self.button);
  }

 private:
  engine::Ref<UIButton> button;
};

// The skin's icon or, in a template without one, its figure standing still.
class CastleSkinOfferRewardItem final : public OfferRewardItemOf<RewardType::CastleSkin> {
 public:
  void Init(const CastleSkinReward& reward);
  void OnHide() override;

  static void Fields(auto& self, auto& field) {
    field("imgCastle", self.imgCastle, {.optional = true});
    field("rigContainer", self.rigContainer, {.optional = true});
    field("infoButton", self.infoButton);
  }

 private:
  engine::Task<> ShowStill(const RigData* look, engine::CancelToken stop);

  engine::Ref<engine::ui::Image> imgCastle;
  engine::Ref<RigContainer> rigContainer;
  engine::Ref<UIButton> infoButton;
  engine::CancelSource token;
};

// A portrait in the frame of its rarity.
class BaseHeroOfferRewardItem : public OfferRewardItemOf<RewardType::Hero> {
 public:
  static void Fields(auto& self, auto& field) {
    BaseOfferRewardItem::Fields(self, field);
    field("iconBackground", self.frame.background);
    field("iconBorder", self.frame.border);
    field("infoButton", self.infoButton);
  }

 protected:
  void ShowHero(const std::string& key);

 private:
  RarityFrame frame;
  engine::Ref<UIButton> infoButton;
};

// With the first of his special skills that has a picture.
class HeroOfferRewardItem final : public BaseHeroOfferRewardItem {
 public:
  void Init(const HeroReward& reward);

  static void Fields(auto& self, auto& field) {
    BaseHeroOfferRewardItem::Fields(self, field);
    field("skillIcon", self.skillIcon);
  }

 private:
  engine::Ref<engine::ui::Image> skillIcon;
};

// With the number of his cards. His screen leaves the battle behind the offer alone.
class HeroOfferWithCountNoSkillRewardItem final : public BaseHeroOfferRewardItem {
 public:
  void Init(const HeroReward& reward);

  static void Fields(auto& self, auto& field) {
    BaseHeroOfferRewardItem::Fields(self, field);
    field("cardCountText", self.cardCountText, {.optional = true});
  }

 private:
  engine::Ref<engine::ui::Label> cardCountText;
};

}  // namespace Tovaru::Game
