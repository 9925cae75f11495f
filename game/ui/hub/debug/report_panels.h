#pragma once
#include "framework/analytics/split_testing/split_testing_module.h"
#include "framework/ui/widgets/shown_copies.h"
#include "game/ui/hub/debug/debug_panel.h"

// The cards of the hub's debug screen that report and export.
namespace Tovaru::Game {

// The token of this installation, to be copied.
class DebugAppPlatformToken final : public DebugPanel {
  void Bind() override;
  engine::Task<> LoadToken();
};

// What the back end expects the player to pay.
class DebugPELXContainer final : public DebugPanel {
  void Bind() override;
};

// Switches the game's picture among the device's programs.
class DebugIconSelectContainer final : public DebugPanel {
  void Bind() override;
};

// What the packs of gold hold at each location: one value, or all as a table.
class DebugHardToSoftController final : public DebugPanel {
  void Bind() override;
};

// The waves of hell mode as a table, from the first number up to the second, which is left out.
class DebugHellModeContainer final : public DebugPanel {
  void Bind() override;
};

// One experiment that the player is in.
class DebugExperimentController final : public engine::Component {
 public:
  void Init(const GameCore::Features::SplitTesting::SplitTestingExperiment& experiment,
            const GameCore::Features::SplitTesting::ConfigValues& remoteValues) const;
};

// Lists the split tests, and lets their group be chosen.
class DebugSplitTestingContainer final : public DebugPanel {
 public:
  static void Fields(auto& self, auto& field) {
    DebugPanel::Fields(self, field);
    field("experiment", self.rows.pattern);
  }

 private:
  void Bind() override;
  void ListExperiments();

  ShownCopies<DebugExperimentController> rows;
};

}  // namespace Tovaru::Game
