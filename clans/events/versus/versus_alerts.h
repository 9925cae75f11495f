#pragma once
#include "clans/events/versus/game_module.h"
#include "framework/alerts/alerts.h"

namespace Tovaru::Clans {

// The chest of one place. As a prize it has been paid before it is shown.
struct VersusEventChestAlert final : GameCore::Features::Alerts::Alert {
  explicit VersusEventChestAlert(VersusChest chest, Block<> onGet = {}, Block<> showPaid = {})
      : ChestEntity(std::move(chest)), GetBlock(std::move(onGet)), ShowPaid(std::move(showPaid)) {}
  GameCore::Features::Alerts::AlertKinds Kind() const override {
    return GameCore::Features::Alerts::AlertKinds::Prize;  // a battle holds it back
  }
  bool IsRewardInfo() const { return !GetBlock; }

  VersusChest ChestEntity;
  Block<> GetBlock, ShowPaid;  // when the player takes it; when it and the panel behind it have gone
};

struct VersusEventChestsAlert final : GameCore::Features::Alerts::Alert {};

// What is in one chest, which only the game can show.
struct VersusEventChestInfoAlert final : GameCore::Features::Alerts::GameAlert {
  explicit VersusEventChestInfoAlert(VersusChest chest) : ChestEntity(std::move(chest)) {}
  VersusChest ChestEntity;
};

struct VersusEventEnergyPurchaseAlert final : GameCore::Features::Alerts::Alert {};

struct VersusEventTutorialAlert final : GameCore::Features::Alerts::Alert {
  explicit VersusEventTutorialAlert(Block<> onClose = {}) : OnClose(std::move(onClose)) {}
  Block<> OnClose;
};

}  // namespace Tovaru::Clans
