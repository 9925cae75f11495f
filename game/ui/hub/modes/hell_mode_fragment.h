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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("selected", self.selectedObject, {.required = true});
    field("count", self.countText, {.required = true});
    field("nick", self.nameText, {.required = true});
    field("place", self.placeText, {.required = true});
    field("portrait", self.portrait, {.required = true});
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    Fragment::Fields(self, field);
    field("tool", self.infoButton, {.required = true});
    field("attack", self.attackButton, {.required = true});
    field("restore", self.restoreEnergyButton, {.required = true});
    field("energyTexts", self.energyTexts);
    field("timerText", self.timerText, {.required = true});
    field("rival", self.rows.pattern, {.required = true});
    field("own", self.localPlayerController, {.required = true});
    field("block", self.block, {.required = true});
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
