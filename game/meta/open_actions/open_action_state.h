#pragma once
#include "game/api/names.h"
#include "game/core/saved_state.h"
#include "game/meta/upgrades/unit_properties_config.h"

namespace Tovaru::Game {

class MetaPlayerState;

// In which order the player has opened the properties. It runs their open actions, and keeps what those save.
class OpenActionState final : public StateOf<OpenActionState, BaseSubState> {
 public:
  OpenActionState(const UnitPropertiesConfig& config, MetaPlayerState& player)
      : config(config), player(player) {}
  std::string Key() const override { return "open_actions"; }

  std::vector<UnitPropertyKey> GetOrderOpens() const;
  void UpdateOrderOpens(std::span<const UnitPropertyKey> keys, bool isAsync);  // notes the new ones, runs all
  void ExecuteAction(const UnitPropertyKey& key, bool isAsync);

  // For the moment in which the hub shows an opened group: the castle takes the property's look at once, or
  // those who stand on it take theirs.
  void UpdateLook(Entity target, const UnitPropertyKey& key, UpgradeEffectType effect);

  static void Fields(auto& self, auto& field) {
    field("open_actions", self.order);
    field("action_items", self.items);
  }

 protected:
  void AfterRead() override;
  void BeforeWrite() override;

 private:
  struct Opened {
    std::string id;
    int32_t index = 0;

    static void Fields(auto& self, auto& field) {
      field("key", self.id);
      field("index", self.index);
    }
  };
  struct Item {
    std::string id;
    engine::Json byAction;

    static void Fields(auto& self, auto& field) {
      field("key", self.id);
      field("array", self.byAction);
    }
  };
  // The actions of one property, made when they are first needed.
  struct Running {
    const OpenActionEntityData* data = nullptr;
    std::vector<std::pair<const OpenAction*, std::shared_ptr<IOpenAction>>> actions;
    std::shared_ptr<OpenActionContainerCommands> pack = std::make_shared<OpenActionContainerCommands>();
  };
  const Running* ActionsOf(const UnitPropertyKey& key);  // none for a property without any

  const UnitPropertiesConfig& config;
  MetaPlayerState& player;
  ById<Opened> order;
  ById<Item> items;
  std::map<UnitPropertyKey, Running> running;
};

}  // namespace Tovaru::Game
