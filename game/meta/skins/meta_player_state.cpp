/*
 * Keeps the looks that can be put on the castle, which of them was chosen last, and what the save
 * holds about them. The constructor fills the invoker from the catalogue, so ReadSaveData finds
 * the skins already there and only loads their state. Default looks come in separately and serve
 * as the selection until a choice is recorded.
 */
#include "game/meta/skins/meta_player_state.h"

#include "game/meta/skins/skin_item.h"

namespace Tovaru::Game {

void InvokerMethodsSkinState::TryAddCustom(std::shared_ptr<SkinItem> skin) {
  if (skin && !skin->Id().empty() && !FindSkin(skin->Id())) skins.push_back(std::move(skin));
}

// An empty id or a null command leaves the kind's earlier default in place.
void InvokerMethodsSkinState::SetDefault(std::type_index kind, const std::string& id,
                                         std::shared_ptr<ICommand> command) {
  if (!id.empty() && command) defaults[kind] = {id, std::move(command)};
}

// Skins are searched first, so a skin hides a default look with the same id.
std::shared_ptr<ICommand> InvokerMethodsSkinState::FindCommand(std::string_view id) const {
  for (const auto& skin : skins) {
    if (skin->Id() == id) return skin;
  }
  for (const auto& [kind, look] : defaults) {
    if (look.id == id) return look.command;
  }
  return nullptr;
}

SkinItem* InvokerMethodsSkinState::FindSkin(std::string_view id) const {
  return dynamic_cast<SkinItem*>(FindCommand(id).get());
}

bool InvokerMethodsSkinState::IsOwned(std::string_view id) const {
  const SkinItem* skin = FindSkin(id);
  return skin && skin->IsPay();
}

bool InvokerMethodsSkinState::IsAvailableSelect(std::string_view id) const {
  const SkinItem* skin = FindSkin(id);
  // Any other id that is not empty passes, even one that no default look has.
  return skin ? skin->IsPay() : !id.empty();
}

bool InvokerMethodsSkinState::IsSelected(std::string_view id) const {
  if (!lastCommandId.empty()) return lastCommandId == id;
  return std::any_of(defaults.begin(), defaults.end(),
                     [&](const auto& each) { return each.second.id == id; });
}

MetaPlayerState::MetaPlayerState(const SkinCollection& collection) {
  for (const SkinItemCollection& skin : collection.skins)
    invoker.TryAddCustom(std::make_shared<SkinItem>(skin));
}

engine::CancelToken MetaPlayerState::BeginDefendersUpdate() {
  defendersUpdate.Cancel();
  return defendersUpdate.Token();
}

void MetaPlayerState::ReadSaveData(const engine::Json& data) {
  if (data["skn_collect"].IsObject()) savedSkins = data["skn_collect"];
  for (const auto& skin : invoker.Skins()) skin->LoadSaveData(savedSkins[skin->Id()]);
  // An empty id is ignored here and keeps the earlier choice, whereas an empty one in SetCustom
  // below takes the look off.
  invoker.SetLastCommandId(data["invoker_skin"]["lst_cmd"].AsText());
  castle.SetCustom(data["castle_cst_id"].AsText());
  tower.SetCustom(data["tower_cst_id"].AsText());
  castlePeopleRigId = data["castle_unit"].AsText();
}

void MetaPlayerState::CreateSaveData(engine::Json& object) {
  auto setIfAny = [](engine::Json& owner, const char* name, const std::string& id) {
    if (!id.empty()) owner.Set(name, id);
  };
  // Written into the kept object rather than a new one, so entries without a skin in the catalogue
  // survive the next save.
  for (const auto& skin : invoker.Skins()) skin->CreateSaveData(savedSkins.At(skin->Id()));
  object.Set("skn_collect", savedSkins);
  setIfAny(object, "castle_cst_id", castle.Custom());
  setIfAny(object, "tower_cst_id", tower.Custom());
  setIfAny(object, "castle_unit", castlePeopleRigId);
  object.Set("invoker_skin", engine::Json::Object());
  setIfAny(object.At("invoker_skin"), "lst_cmd", invoker.LastCommandId());
}

}  // namespace Tovaru::Game
