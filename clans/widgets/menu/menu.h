/*
 * Describes a context menu as plain data and collects it step by step. The preferences hold the
 * configured look of each standard entry; the builder pairs such a look with the caller's action
 * and appends it to a Menu, so entries keep the order of the Add calls. Build hands out a copy,
 * which can be shown without the builder.
 */
#pragma once
#include <variant>

#include "engine/data/fields.h"
#include "engine/render/sprite.h"
#include "foundation/assets/addressable_sprite.h"
#include "foundation/base/callbacks.h"

// What a context menu offers, apart from how it is shown:
//
//   Menu::Builder builder(context.Preferences());
//   builder.AddPlayerMenuItem(id, openProfile, true);
//   builder.AddKickItem(kick);
//   context.ShowContextMenu(builder.Build(), event.point);

namespace Tovaru::Clans {

// Icon and text must be configured; the colours may be left out and are then white.
struct MenuItemPreferences {
  AddressableSprites::AddressableSprite icon;
  std::string text;  // a key
  engine::Color iconColor = engine::kWhite, textColor = engine::kWhite;

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon, {.required = true});
    field("text", self.text, {.required = true});
    field("iconColor", self.iconColor);
    field("textColor", self.textColor);
  }
};

// A new kind of entry needs a member here, its line in Fields and an Add method in the builder.
struct MenuBuilderPreferences {
  MenuItemPreferences profile, answer, promote, demote, kick, clan, pinMessage, unpinMessage,
      expandPinnedMessage, attack;

  static void Fields(auto& self, auto& field) {
    field("profile", self.profile, {.required = true});
    field("answer", self.answer, {.required = true});
    field("promote", self.promote, {.required = true});
    field("demote", self.demote, {.required = true});
    field("kick", self.kick, {.required = true});
    field("clan", self.clan, {.required = true});
    field("pinMessage", self.pinMessage, {.required = true});
    field("unpinMessage", self.unpinMessage, {.required = true});
    field("expandPinnedMessage", self.expandPinnedMessage, {.required = true});
    field("attack", self.attack, {.required = true});
  }
};

struct IconTextMenuItem {
  MenuItemPreferences look;
  Block<> onSelect;
};

// Holds just the id; name and icon are looked up when the menu is shown.
struct ProfileMenuItem {
  std::string playerId;
  Block<> onSelect;
};

struct Menu {
  std::optional<ProfileMenuItem> header;  // stands above the others
  std::vector<IconTextMenuItem> items;

  // Defined after Menu, because it holds a Menu by value and so needs the complete type.
  class Builder;
};

class Menu::Builder {
 public:
  explicit Builder(const MenuBuilderPreferences& preferences) : preferences(preferences) {}

  // A header alone counts as well.
  bool HasItems() const { return menu.header || !menu.items.empty(); }
  void Reset() { menu = {}; }
  // The builder can go on adding afterwards without changing a menu already built.
  Menu Build() const { return menu; }

  // In the place of an earlier header. The default item is "profile", with the same action.
  void AddPlayerMenuItem(std::string playerId, Block<> onSelect, bool withDefaultItem) {
    // Copies the action, as it may be moved away below. A second call replaces the header, but
    // with withDefaultItem it appends another profile item.
    menu.header = {std::move(playerId), onSelect};
    if (withDefaultItem) AddProfileItem(std::move(onSelect));
  }
  void AddProfileItem(Block<> onSelect) { AddMenuItem(preferences.profile, std::move(onSelect)); }
  void AddAnswerItem(Block<> onSelect) { AddMenuItem(preferences.answer, std::move(onSelect)); }
  void AddPromoteItem(Block<> onSelect) { AddMenuItem(preferences.promote, std::move(onSelect)); }
  void AddDemoteItem(Block<> onSelect) { AddMenuItem(preferences.demote, std::move(onSelect)); }
  void AddKickItem(Block<> onSelect) { AddMenuItem(preferences.kick, std::move(onSelect)); }
  void AddClanItem(Block<> onSelect) { AddMenuItem(preferences.clan, std::move(onSelect)); }
  void AddPinMessageItem(Block<> onSelect) { AddMenuItem(preferences.pinMessage, std::move(onSelect)); }
  void AddUnpinMessageItem(Block<> onSelect) { AddMenuItem(preferences.unpinMessage, std::move(onSelect)); }
  void AddExpandPinnedMessageItem(Block<> onSelect) {
    AddMenuItem(preferences.expandPinnedMessage, std::move(onSelect));
  }
  void AddAttackItem(Block<> onSelect) { AddMenuItem(preferences.attack, std::move(onSelect)); }
  // Takes the look by value, so moving it into the item leaves the preferences untouched.
  void AddMenuItem(MenuItemPreferences look, Block<> onSelect) {  // also one of the caller's own
    menu.items.push_back({std::move(look), std::move(onSelect)});
  }

 private:
  // Only a reference, so the preferences must outlive the builder.
  const MenuBuilderPreferences& preferences;
  Menu menu;
};

}  // namespace Tovaru::Clans
