/*
 * Holds the data and the parts that a wheel is built from. The configuration structs describe the
 * look of the wheel and its items, and each lists its members in a static Fields for a visitor to
 * walk. ItemData holds an item's numbers and can rescale its value. The animator moves one sector:
 * its colours are set first, and its start and stop calls then use them.
 */
#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "foundation/assets/addressable_sprite.h"
#include "framework/alerts/alerts.h"

// The pieces of a lucky wheel, for a game that gives it rules. No feature is made of them here.
namespace Tovaru::GameCore::Features::LuckyWheel {

struct LuckyWheelViewConfiguration {
  AddressableSprites::AddressableSprite ItemIcon;
  engine::Color ItemColor = engine::kWhite;
  int32_t ItemType = 0;

  // The visitor gets each key together with a reference to the member. As self is deduced, the
  // same list serves const and mutable objects alike.
  static void Fields(auto& self, auto& field) {
    field("itemIcon", self.ItemIcon);
    field("itemColor", self.ItemColor);
    field("itemType", self.ItemType);
  }
};

struct LuckyWheelViewConfig {
  AddressableSprites::AddressableSprite Background, Currency;
  std::vector<LuckyWheelViewConfiguration> ItemsView;

  static void Fields(auto& self, auto& field) {
    field("background", self.Background);
    field("currency", self.Currency);
    field("itemsView", self.ItemsView);
  }
};

struct LuckyWheelFeatureConfig {
  // The initial values here are what a config holds before a visitor writes to it.
  bool enabled = true;
  std::string paramsFileName = "lucky_wheel_defaults.json";
  LuckyWheelViewConfig luckyWheelViewConfig;

  static void Fields(auto& self, auto& field) {
    field("enabled", self.enabled);
    field("paramsFileName", self.paramsFileName);
    field("luckyWheelViewConfig", self.luckyWheelViewConfig);
  }
};

class ItemData {
 public:
  ItemData(int32_t priority, int32_t id, int32_t type, float probability, double value)
      : Priority(priority), Id(id), Type(type), Prob(probability), Value(value), baseValue(value) {}

  // Calls do not pile up: for an item made with 10, SetValue(2) gives 20 and a later SetValue(3)
  // gives 30, not 60.
  void SetValue(double multiplier) { Value = baseValue * multiplier; }  // of what it was made with

  int32_t Priority, Id, Type;
  float Prob;
  double Value;

 private:
  // Kept apart because Value is public and is overwritten by SetValue; nothing changes this one
  // after construction.
  double baseValue;
};

// One sector. It lights up as the pointer passes, and its icon swells.
class LuckyWheelSectorAnimator final : public engine::Component {
 public:
  engine::Color SectorColor() const { return currentSectorColor; }  // at rest
  // This only stores the colour. The images take it on when StopAnimation next tints them back to
  // rest.
  void SetSectorColor(engine::Color color) { currentSectorColor = color; }
  // Read when a tint starts, so set it before the start or stop call that it should affect.
  void SetItemFilled(bool isFilled) { filled = isFilled; }  // then its fill keeps its colour

  void StartIdleSequence(float scaleSize, engine::Color target);
  float StartPreparedIdleSequence(float scaleSize);  // the seconds until the icon is largest
  void StopAnimation();

  static void Fields(auto& self, auto& field) {
    field("iconRect", self.iconRect);
    field("resetTime", self.resetTime, {.min = 0});
    field("preparedTime", self.preparedTime, {.min = 0});
    field("sectorImage", self.sectorImage);
    field("sectorFillImage", self.sectorFillImage);
    field("sectorAnimationFillImage", self.sectorAnimationFillImage);
  }

 private:
  void Tint(engine::Color color, float seconds);
  void Swell(float scaleSize, float up, float down);
  // It builds the tween and keeps nothing; the caller stores the result so that it can be killed
  // later.
  engine::Tween ScaleIcon(float scale, float seconds) const;

  engine::Ref<engine::Object> iconRect;
  float resetTime = 0.1f, preparedTime = 0.15f;
  engine::Ref<engine::ui::Image> sectorImage, sectorFillImage, sectorAnimationFillImage;
  // Handles of the latest tweens, one for each image and one for the icon, kept so that the next
  // call can kill them.
  engine::Tween sectorTween, fillTween, animationTween, iconTween;
  engine::Color currentSectorColor = engine::kWhite;
  bool filled = false;
};

struct RewardAlert final : Alerts::Alert {};

void DeclareLuckyWheel();

}  // namespace Tovaru::GameCore::Features::LuckyWheel
