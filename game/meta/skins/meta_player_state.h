#pragma once
#include "engine/core/reactive.h"
#include "game/core/saved_state.h"
#include "game/meta/open_actions/command.h"

namespace Tovaru::Game {

struct SkinCollection;
class SkinItem;

enum class Building : int32_t { MainCastle = 0, Tower = 1 };
inline engine::NameTable<Building> EnumNames(Building) {
  return {{"MainCastle", Building::MainCastle}, {"Tower", Building::Tower}};
}

// The look of the worn skin, if there is one, over the look that upgrades have given. All are ids of looks.
class BuildingLook {
 public:
  const engine::Observable<std::string>& Current() const { return current; }
  const std::string& Custom() const { return custom; }
  const std::string& Default() const { return standard; }
  void SetCustom(std::string id) { Set(custom, std::move(id)); }  // "" takes it off
  void SetDefault(std::string id) { Set(standard, std::move(id)); }

 private:
  void Set(std::string& layer, std::string id) {
    layer = std::move(id);
    current = custom.empty() ? standard : custom;
  }
  std::string custom, standard;
  engine::Property<std::string> current;
};

// All that the player can put on the castle, by id: the skins of the catalogue, and the default look of each
// kind.
class InvokerMethodsSkinState {
 public:
  void TryAddCustom(std::shared_ptr<SkinItem> skin);  // the first one of an id holds
  // Takes the place of its kind's last one.
  template <class Kind>
  void TryAddDefault(const std::string& id, std::shared_ptr<ICommand> command) {
    SetDefault(typeid(Kind), id, std::move(command));
  }

  std::shared_ptr<ICommand> FindCommand(std::string_view id) const;  // or none
  SkinItem* FindSkin(std::string_view id) const;                     // none also for a default look
  const std::vector<std::shared_ptr<SkinItem>>& Skins() const { return skins; }

  bool IsOwned(std::string_view id) const;            // a skin that is paid
  bool IsAvailableSelect(std::string_view id) const;  // all but the skins that are not
  bool IsSelected(std::string_view id) const;         // a default look is, until the player chooses
  const std::string& LastCommandId() const { return lastCommandId; }
  void SetLastCommandId(std::string id) {
    if (!id.empty()) lastCommandId = std::move(id);
  }

 private:
  struct DefaultLook {
    std::string id;
    std::shared_ptr<ICommand> command;
  };
  void SetDefault(std::type_index kind, const std::string& id, std::shared_ptr<ICommand> command);

  std::vector<std::shared_ptr<SkinItem>> skins;
  std::map<std::type_index, DefaultLook> defaults;
  std::string lastCommandId;
};

// How the player's castle looks, and which skins are paid. Default looks are not saved: the open actions set
// them at every start.
class MetaPlayerState final : public BaseSubState {
 public:
  explicit MetaPlayerState(const SkinCollection& collection);
  std::string Key() const override { return "plyer_stte"; }

  BuildingLook& LookOf(Building building) { return building == Building::MainCastle ? castle : tower; }
  const engine::Observable<std::string>& CastleRigId() const { return castle.Current(); }
  const engine::Observable<std::string>& TowerRigId() const { return tower.Current(); }
  const std::string& CastlePeopleRigId() const { return castlePeopleRigId; }
  void SetCastleUnitRig(std::string id) { castlePeopleRigId = std::move(id); }
  engine::CancelToken BeginDefendersUpdate();  // calls off the one before

  InvokerMethodsSkinState& Invoker() { return invoker; }
  template <class Kind>
  void SetCastleInvokerMethod(const std::string& commandId, std::shared_ptr<ICommand> command) {
    invoker.TryAddDefault<Kind>(commandId, std::move(command));
  }

 protected:
  // By hand, as the ids that are empty stay out of the save.
  void ReadSaveData(const engine::Json& data) override;
  void CreateSaveData(engine::Json& object) override;

 private:
  BuildingLook castle, tower;
  std::string castlePeopleRigId;
  InvokerMethodsSkinState invoker;
  engine::Json savedSkins = engine::Json::Object();  // also those that the catalogue lacks today
  engine::CancelSource defendersUpdate;
};

}  // namespace Tovaru::Game
