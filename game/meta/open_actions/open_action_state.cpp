/*
 * Remembers in which order properties were opened and runs their open actions. ActionsOf makes the
 * actions of a property once, loads what they had saved and keeps them in running; before a write
 * their data goes back into items. Actions of a pack run in turn through one container, the others
 * each on their own.
 */
#include "game/meta/open_actions/open_action_state.h"

#include "game/meta/open_actions/castle_actions.h"
#include "game/meta/skins/meta_player_state.h"

namespace Tovaru::Game {

void OpenActionState::AfterRead() {
  // Actions made before the read hold old data, so they are dropped and made again from the new
  // items when next needed.
  running.clear();
  std::stable_sort(order.all.begin(), order.all.end(),
                   [](const Opened& a, const Opened& b) { return a.index < b.index; });
}

void OpenActionState::BeforeWrite() {
  for (const auto& [key, each] : running) {
    for (const auto& [written, action] : each.actions) {
      engine::Json data = action->CreateSaveData();
      // An action that returns nothing leaves its earlier entry as it was.
      if (!data.IsNothing()) items[key].byAction.Set(written->id, std::move(data));
    }
  }
}

std::vector<UnitPropertyKey> OpenActionState::GetOrderOpens() const {
  std::vector<UnitPropertyKey> keys;
  for (const Opened& each : order.all) {
    // A property that the config no longer has stays in the save and is only left out of the
    // answer.
    if (config.FindProperty(each.id)) keys.emplace_back(each.id);
  }
  return keys;
}

void OpenActionState::UpdateOrderOpens(std::span<const UnitPropertyKey> keys, bool isAsync) {
  for (const UnitPropertyKey& key : keys) {
    if (key.IsEmpty()) continue;
    if (!order.Find(key)) {
      // Relies on the order being sorted, so that the last entry has the highest index. After 1, 2
      // and 5 a new key gets 6; the very first gets 1.
      const int32_t last = order.all.empty() ? 0 : order.all.back().index;
      order[key].index = last + 1;
    }
    ExecuteAction(key, isAsync);
  }
}

void OpenActionState::ExecuteAction(const UnitPropertyKey& key, bool isAsync) {
  const Running* property = ActionsOf(key);
  if (!property) return;
  for (const auto& [written, action] : property->actions) {
    // These may wait whatever isAsync says, since nobody waits for them; isAsync counts for the
    // pack alone.
    if (!written->isPackAction) action->Execute(true).Forget();
  }
  if (property->pack->IsEmpty()) return;
  property->pack->Execute(isAsync).Forget();
  player.SetCastleInvokerMethod<OpenActionEntityData>(property->data->id, property->pack);
}

void OpenActionState::UpdateLook(Entity target, const UnitPropertyKey& key, UpgradeEffectType effect) {
  using enum UpgradeEffectType;
  const Running* property = ActionsOf(key);
  if (!property) return;
  for (const auto& each : property->actions) {
    auto* defenders = dynamic_cast<Upgrade::SetPlayerCastleSlotAction*>(each.second.get());
    if (defenders && effect == AttachedUnit) defenders->UpdateView(target).Forget();
    auto* castle = dynamic_cast<Upgrade::SetPlayerCastleSkinAction*>(each.second.get());
    if (castle && (effect == Castle || effect == CastleChangeSkin)) castle->Execute(true).Forget();
  }
}

const OpenActionState::Running* OpenActionState::ActionsOf(const UnitPropertyKey& key) {
  if (auto at = running.find(key); at != running.end()) return &at->second;
  const UnitPropertyView* view = config.FindProperty(key);
  if (!view || view->openActions.actions.empty()) return nullptr;

  // A map keeps its elements in place, so the pointers returned here hold while other properties
  // are added, until AfterRead clears it.
  Running& made = running[key];
  made.data = &view->openActions;
  const Item* saved = items.Find(key);
  for (const auto& written : made.data->actions) {
    if (!written) continue;
    const std::shared_ptr<IOpenAction> action = written->Make();
    if (saved) action->LoadSaveData(saved->byAction[written->id]);
    made.actions.emplace_back(written.get(), action);
    const auto command = std::dynamic_pointer_cast<ICommand>(action);
    if (command && written->isPackAction) made.pack->Add(command);
  }
  return &made;
}

}  // namespace Tovaru::Game
