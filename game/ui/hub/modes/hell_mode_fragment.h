#pragma once
#include "engine/ui/label.h"
#include "foundation/base/di.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"
#include "framework/ui/panels/fragment.h"
#include "framework/ui/widgets/shown_copies.h"
#include "game/ui/kit/basics/ui_button.h"

namespace Tovaru::GameCore::Features::Alerts {
class Alert;
}

namespace Tovaru::Game {

struct FakePlayer;

enum class GameFragmentKind : int32_t { HellMode = 0 };

// One row of the table of leaders.
class HellModePlayerController final : public engine::Component {
 public:
  void Init(bool isSelected, const FakePlayer& player) const;

  static void Fields(auto& self, auto& field) {
    field("selected", self.selectedObject);
    field("count", self.countText);
    field("nick", self.nameText);
    field("place", self.placeText);
    field("portrait", self.portrait);
    field("medals", self.medals);
  }

 private:
  engine::Ref<engine::Object> selectedObject;
  engine::Ref<engine::ui::Label> countText, nameText, placeText;
  engine::Ref<GameServer::PredefinedIconView> portrait;
  std::vector<engine::Ref<engine::Object>> medals;  // of the first places
};

// The way into hell mode: the energy, the table of leaders, and the button that attacks.
class HellModeFragment final : public GameCore::Features::Screens::FragmentOf<GameFragmentKind::HellMode> {
 public:
  void OnStarted() override;
  void OnFrame() override;
  void Hide(Block<> onHide) override;

  static void Fields(auto& self, auto& field) {
    Fragment::Fields(self, field);
    field("tool", self.infoButton);
    field("attack", self.attackButton);
    field("restore", self.restoreEnergyButton);
    field("energyTexts", self.energyTexts);
    field("timerText", self.timerText);
    field("rival", self.rows.pattern);
    field("own", self.localPlayerController);
    field("block", self.block);
  }

 private:
  using Alert = GameCore::Features::Alerts::Alert;

  void UpdateData() const;
  void SpawnPlayers();
  void StartBattle();
  void ShowAlert(std::shared_ptr<Alert> alert);
  void OnAlertHide(const Alert& alert);

  engine::Ref<UIButton> infoButton, attackButton, restoreEnergyButton;
  std::vector<engine::Ref<engine::ui::Label>> energyTexts;
  engine::Ref<engine::ui::Label> timerText;
  ShownCopies<HellModePlayerController> rows;
  engine::Ref<HellModePlayerController> localPlayerController;  // stands in while his row lies below it
  engine::Ref<HellModePlayerController> spawnedLocalPlayer;
  engine::Ref<engine::Object> block;  // takes the touches until an alert has come and gone
  engine::Tween unblocking;
  engine::Bag disp;
};

}  // namespace Tovaru::Game
