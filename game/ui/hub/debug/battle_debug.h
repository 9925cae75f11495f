#pragma once
#include "game/ui/hub/debug/debug_screen.h"

namespace Tovaru::Game {

// The testers' screen of a battle, whose own currencies come first.
class DebugCanvas final : public DebugHubCanvas {
  Wallets FindWallets() const override;
};

// Heals the main castles, or hurts them by a negative amount.
class DebugCastleBox final : public DebugPanel {
  void Bind() override;
};

// Kills the heroes.
class DebugHeroBox final : public DebugPanel {
  void Bind() override;
};

// Kills whom the player has summoned.
class DebugAllyBox final : public DebugPanel {
  void Bind() override;
};

}  // namespace Tovaru::Game
