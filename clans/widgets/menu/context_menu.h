#pragma once
#include "clans/widgets/menu/menu.h"
#include "engine/tween/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"

namespace Tovaru::GameServer {
class PlayerProfileCache;
}

namespace Tovaru::Clans {

// An entry has a button on its object.
class IconTextMenuItemController final : public engine::Component {
 public:
  void Show(const MenuItemPreferences& look);

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon);
    field("text", self.text);
    field("toUpper", self.toUpper);
  }

 private:
  engine::Ref<GameCore::AddressableSpriteView> icon;
  engine::Ref<engine::ui::Label> text;
  bool toUpper = true;
};

// Shows what is known of the player already, and loads nothing.
class ProfileMenuItemController final : public engine::Component {
 public:
  void Inject(GameServer::PlayerProfileCache& cache, const GameCore::PredefinedIconsContainer& icons);
  void Show(const std::string& playerId);

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon);
    field("nicknameText", self.nicknameText);
  }

 private:
  engine::Ref<GameServer::PredefinedIconView> icon;
  engine::Ref<engine::ui::Label> nicknameText;
  GameServer::PlayerProfileCache* profileCache = nullptr;
  const GameCore::PredefinedIconsContainer* profileIcons = nullptr;
};

// The box with the entries.
class MenuController final : public engine::Component {
 public:
  ProfileMenuItemController& Header() const { return *profileItem; }
  void Show(const Menu& menu, const Block<Block<>>& onChosen);

  static void Fields(auto& self, auto& field) {
    field("profileItem", self.profileItem);
    field("iconTextItem", self.iconTextItem);
  }

 private:
  engine::Ref<ProfileMenuItemController> profileItem;
  engine::Ref<IconTextMenuItemController> iconTextItem;  // switched off; its copies stand beside it
  std::vector<engine::Ref<IconTextMenuItemController>> entries;
  engine::Bag choices;
};

// "clans/widgets/context_menu": covers a panel, and holds one menu at a time. A press beside it closes it,
// and so does the back key.
class ContextController final : public engine::Component, public engine::ui::IPointerDown {
 public:
  void Inject(GameServer::PlayerProfileCache& cache, const GameCore::PredefinedIconsContainer& icons);
  const MenuBuilderPreferences& Preferences() const { return preferences; }

  // It unfolds from the point, as a pointer's event has it, towards the middle. Ignored while one is open.
  void ShowContextMenu(const Menu& menu, engine::Vec2 point);
  void ShowContextMenu(const Menu& menu);  // from where the pointer is
  void Close();
  bool IsOpen() const { return isOpen; }
  void OnPointerDown(const engine::ui::PointerEvent&) override { Close(); }

  static void Fields(auto& self, auto& field) {
    field("preferences", self.preferences, {.required = true});
    field("menuController", self.menuController);
  }

 private:
  void Place(engine::Vec2 point);

  MenuBuilderPreferences preferences;
  engine::Ref<MenuController> menuController;
  bool isOpen = false;
  engine::Subscription backKey;
};

}  // namespace Tovaru::Clans
