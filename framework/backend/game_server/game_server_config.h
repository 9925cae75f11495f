#pragma once
#include "foundation/assets/icons.h"

namespace Tovaru::GameServer {

// What the makers may change from afar.
struct GameServerParams {
  std::string Server;
  double UpdatePlayerCost = 0;  // hard currency
  bool PurchaseConfirmationEnabled = false;

  static void Fields(auto& self, auto& field) {
    field("server", self.Server);
    field("update_player_cost", self.UpdatePlayerCost, {.required = true, .min = 0});
    field("purchase_confirmation_enabled", self.PurchaseConfirmationEnabled);
  }
};

// The flags are The<CountriesContainer>().
struct ProfileConfiguration {
  GameCore::PredefinedIconsContainer profileIcons;

  static void Fields(auto& self, auto& field) { field("profileIcons", self.profileIcons); }
};

struct PlayerScreensConfiguration {
  std::string registerPanel, playerInfo, playerEdit;  // templates

  static void Fields(auto& self, auto& field) {
    field("registerPanel", self.registerPanel);
    field("playerInfo", self.playerInfo);
    field("playerEdit", self.playerEdit);
  }
};

// The secret that requests are signed with is the setting "game_server_secret".
struct GameServerFeatureConfig {
  std::string paramsFileName = "game_server_defaults.json";
  ProfileConfiguration profileConfiguration;
  PlayerScreensConfiguration playerScreensConfiguration;

  static void Fields(auto& self, auto& field) {
    field("paramsFileName", self.paramsFileName);
    field("profileConfiguration", self.profileConfiguration);
    field("playerScreensConfiguration", self.playerScreensConfiguration);
  }
};

}  // namespace Tovaru::GameServer
