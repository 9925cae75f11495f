/*
 * Declares the ISkinNavigation implementation, which holds no state of its own between calls.
 */
#pragma once
#include "game/meta/skins/skin_sources.h"

namespace Tovaru::Game {

class SkinNavigation final : public ISkinNavigation {
 public:
  using IsOffered = void;

  void OpenBattlePass(int32_t id, int32_t scrollToStage) override;
  void OpenEvents() override;
  void OpenDailyLoginPanel() override;
};

}  // namespace Tovaru::Game
