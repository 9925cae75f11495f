/*
 * Declares the screen that presents the kinds of enemy in a battle, and the record that ties one
 * enemy class to the widgets that show it. The Fields functions give the members their text names,
 * and hiding the screen cancels its token.
 */
#pragma once
#include "engine/ui/label.h"
#include "framework/router/rout_container.h"
#include "game/api/class_type.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/widgets/rig_container.h"

namespace Tovaru::Game {

// enemyType starts as None, which stands for no class, so an entry has to name its class to be of
// use.
struct WikiRigParam {
  Components::ClassType enemyType = Components::ClassType::None;
  engine::Ref<RigContainer> rigContainer;
  engine::Ref<engine::ui::Label> title, note;

  static void Fields(auto& self, auto& field) {
    field("enemyType", self.enemyType, {.required = true});
    field("rigContainer", self.rigContainer);
    field("title", self.title);
    field("note", self.note);
  }
};

// The enemies of this battle, one of each class.
class BattleWikiCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;
  void OnHide() override { token.Cancel(); }

  static void Fields(auto& self, auto& field) {
    field("close", self.close);
    field("rigsParams", self.rigsParams, {.required = true});
  }

 private:
  engine::Ref<UIButton> close;
  std::vector<WikiRigParam> rigsParams;
};

}  // namespace Tovaru::Game
