#pragma once
#include "clans/core/badges/badges_storage.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/ui/widgets/crystal_price.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::Clans::Badges {

enum class BadgeSpawnType : int32_t { CanGetRoot, AlreadyHaveRoot };

// One badge at one level. A tap on one that has been reached tells about it.
class BaseBadgeController : public engine::Component {
 public:
  // One that is still to get shows the level after this one, in grey.
  void SetData(IBadgesStorage& from, const IGameBadgeConfiguration& definition, int32_t level,
               BadgeSpawnType type = BadgeSpawnType::AlreadyHaveRoot);
  void Clear() { iconImage->Clear(); }
  const std::string& BadgeId() const { return gameBadge->Id(); }
  int32_t CurrentLevel() const { return currentLevel; }
  bool Locked() const { return spawnType == BadgeSpawnType::CanGetRoot; }

  void SetMarked(bool on);  // as the one that is worn
  void SetOpacity(float alpha) { iconImage->Image().SetAlpha(alpha); }
  Block<> OnButtonClicked;  // takes the place of what a tap does
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("iconImage", self.iconImage);
    field("button", self.button);
    field("activeImage", self.activeImage, {.optional = true});
    field("descriptionText", self.descriptionText, {.optional = true});
    field("useSmallIcon", self.useSmallIcon);
  }

 protected:
  virtual void UpdateView();
  void Click();
  BadgeOffsetType Offset() const {
    return Locked() ? BadgeOffsetType::NextIcon : BadgeOffsetType::CurrentIcon;
  }

  engine::Ref<IBadgesStorage> storage;
  const IGameBadgeConfiguration* gameBadge = nullptr;

 private:
  engine::Ref<GameCore::AddressableSpriteView> iconImage;
  engine::Ref<engine::ui::Button> button;
  engine::Ref<engine::Object> activeImage;
  engine::Ref<engine::ui::Label> descriptionText;
  bool useSmallIcon = false;
  int32_t currentLevel = 0;
  BadgeSpawnType spawnType = BadgeSpawnType::AlreadyHaveRoot;
};

// With the price of its next level, while there is one to buy.
class BuyBadgeController final : public BaseBadgeController {
 public:
  void SetCurrency(const GameCore::SpritePack& pictures) { currencyImage->SetSpritePack(&pictures); }
  Block<> OnBuyClicked;
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    BaseBadgeController::Fields(self, field);
    field("buyButton", self.buyButton);
    field("price", self.price);
    field("currencyImage", self.currencyImage);
  }

 private:
  void UpdateView() override;
  engine::Ref<engine::ui::Button> buyButton;
  engine::Ref<GameCore::CrystalPrice> price;
  engine::Ref<GameCore::SpritePackView> currencyImage;
};

}  // namespace Tovaru::Clans::Badges
