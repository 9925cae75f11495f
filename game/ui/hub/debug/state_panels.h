#pragma once
#include "game/ui/hub/debug/debug_panel.h"

// The cards of the hub's debug screen that change the game.
namespace Tovaru::Game {

// Makes a location the last passed one.
class DebugLocationContainer final : public DebugPanel {
  void Bind() override;
};

// Sets the level of one property, or raises all to the top.
class DebugUpgradesContainer final : public DebugPanel {
  void Bind() override;
};

// Opens, gives and lists chests. Of what they hold only the heroes' cards are given.
class DebugChestsContainer final : public DebugPanel {
  void Bind() override;
};

// Gives a hero one card.
class DebugHeroesContainer final : public DebugPanel {
  void Bind() override;
};

// Lends a hero for half a minute.
class DebugTemporaryHeroContainer final : public DebugPanel {
  void Bind() override;
};

// Gives a skin and puts it on.
class DebugSkinsContainer final : public DebugPanel {
  void Bind() override;
};

// Adds to the storage of keys, and switches its free refill.
class DebugKeysStorage final : public DebugPanel {
  void Bind() override;
};

// Ends the time at double speed.
class DebugBattleSpeedContainer final : public DebugPanel {
  void Bind() override;
};

// Grants a free level of a random property.
class DebugFreeUpgradeLabContainer final : public DebugPanel {
  void Bind() override;
};

// Sets the player's status, and opens its screen.
class DebugPlayerStatusController final : public DebugPanel {
  void Bind() override;
};

// Starts a pass, gives points, and lets a day go by.
class DebugBattlePassController final : public DebugPanel {
  void Bind() override;
};

// Tells the quests of what has not happened.
class DebugQuests final : public DebugPanel {
  void Bind() override;
  int32_t upgradeHeroLvl = 1;
};

}  // namespace Tovaru::Game
