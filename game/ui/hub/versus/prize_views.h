#pragma once
#include "clans/events/versus/versus_alerts.h"
#include "clans/events_ui/parts/chest_views.h"
#include "framework/ui/alert_views/notice_controllers.h"
#include "game/ui/hub/chests/chest_info_canvas.h"
#include "game/ui/kit/rewards/chest_card.h"

namespace Tovaru::Game {

// What the chest among the rewards of a place holds where the player stands.
class ClansVersusChestInfoAlertCanvas final
    : public GameCore::Features::Alerts::NoticeAlertControllerOf<Clans::VersusEventChestInfoAlert> {
 public:
  static void Fields(auto& self, auto& field) {
    NoticeAlertController::Fields(self, field);
    field("contents", self.contents);
  }

 private:
  void ProcessShow() override;
  engine::Ref<ChestContentsView> contents;
};

// A chest that comes with a skin of the castle. That is greyed when the player has it, and a tap tells of it.
class VersusCastleSkinViewController final : public Clans::VersusEventChestViewController {
 public:
  void Initialize(const Clans::VersusChest& shown) override;

  static void Fields(auto& self, auto& field) {
    field("skinIcon", self.skinIcon);
    field("acceptedRewardIcon", self.acceptedRewardIcon);
    field("enableColor", self.enableColor);
    field("disableColor", self.disableColor);
    field("skinInfo", self.skinInfo);
  }

 private:
  static engine::Task<> ShowSkinAbove(std::string skinId);

  engine::Ref<engine::ui::Image> skinIcon;
  engine::Ref<engine::Object> acceptedRewardIcon;
  engine::Color enableColor = engine::kWhite, disableColor = engine::kWhite;
  engine::Ref<engine::ui::Button> skinInfo;
  engine::Subscription taps;
  engine::Task<> visit;
};

// The face of a card that stands for a chest yet to be opened.
class ChestRewardChestContainer final : public ChestCardFace {
 public:
  static void Fields(auto& self, auto& field) {
    ChestCardFace::Fields(self, field);
    field("chestEntities", self.chestEntities, {.required = true});
  }

 private:
  bool Shows(RewardType type) const override { return type == RewardType::Chest; }
  void Show(const RewardChestData& data) override;

  std::vector<ChestEntity> chestEntities;
};

// One reward of a place, as the card on its object.
class VersusRewardCardView final : public Clans::VersusEventBaseAwardObject {
 public:
  void SetData(const Clans::IVersusEventRewardConfig& reward) override;
};

}  // namespace Tovaru::Game
