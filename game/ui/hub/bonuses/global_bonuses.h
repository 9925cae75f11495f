#pragma once
#include "engine/ui/slider.h"
#include "foundation/base/object_pool.h"
#include "game/bonuses/global/bonus_values.h"
#include "game/ui/hub/common/pop_up.h"
#include "game/ui/kit/basics/pictures.h"
#include "game/ui/kit/purchases/ads_button.h"
#include "game/ui/kit/purchases/price_button.h"

namespace Tovaru::Game {

// The row of one bonus.
class GBonusItem final : public engine::Component {
 public:
  void InitActivation(std::shared_ptr<const IBonusValuesViewModel> values, Entity bonus);
  void UpdateView();
  bool IsFreeAndIdle() const;  // a reward would start it

  static void Fields(auto& self, auto& field) {
    field("title", self.nameText);
    field("picture", self.picture);
    field("pictures", self.pictures);
    field("pay", self.payButton);
    field("levelUp", self.levelUpBadge);
    field("progress", self.slider);
    field("progressText", self.sliderTextProgress);
    field("timeInfo", self.timeInfo);
    field("active", self.statusActive);
  }

 private:
  engine::Ref<engine::ui::Label> nameText, sliderTextProgress, timeInfo;
  engine::Ref<engine::ui::Image> picture;
  std::map<std::string, Picture> pictures;  // by the bonus's title; "" is that of all others
  engine::Ref<PriceButton> payButton;
  engine::Ref<engine::Object> levelUpBadge, statusActive;
  engine::Ref<engine::ui::Slider> slider;
  std::shared_ptr<const IBonusValuesViewModel> model;
  Entity entity;
  bool isPriceShown = false;
};

// The bonuses that the player can switch on. Their systems make and end its rows.
class GBonusCanvas final : public PopUpCanvas, public IGBonusCanvas {
 public:
  GBonusCanvas();
  void OnDestroyed() override;

  bool HasItem(Entity bonus) const override { return spawnedItems.contains(bonus); }
  void CreateItem(std::shared_ptr<const IBonusValuesViewModel> values, Entity bonus) override;
  void ReleaseItem(Entity bonus) override;
  void MainUpdate() override;

  static void Fields(auto& self, auto& field) {
    PopUpCanvas::Fields(self, field);
    field("row", self.itemTemplate);
    field("reward", self.adsButton);
  }

 private:
  void OnOpen() override;

  engine::Ref<GBonusItem> itemTemplate;
  engine::Ref<AdsButton> adsButton;
  ObjectPool<GBonusItem> pool;
  std::unordered_map<Entity, engine::Ref<GBonusItem>> spawnedItems;
  Entity entity;  // by which the systems find the screen
};

}  // namespace Tovaru::Game
