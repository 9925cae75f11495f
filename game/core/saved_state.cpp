/*
 * Moves states to and from JSON. BaseState::Init registers a state with the save manager, which
 * calls ReadSave at once and CreateSave at each save; sub-states get the same calls from the state
 * that holds them.
 */
#include "game/core/saved_state.h"

#include "foundation/base/logger.h"

namespace Tovaru::Game {

namespace {

void TellOfflineTime(ISaveObserver& state, const ISaveManager* save) {
  auto* ticking = dynamic_cast<IOfflineStateTick*>(&state);
  if (ticking && save && !save->IsFirstLaunch()) ticking->OfflineTick(save->TimeBetweenSessions());
}

}  // namespace

void SavedState::ReadSave(const engine::Json& data) {
  // If ReadSaveData throws, this stays false and CreateSave hands back the raw data.
  isRead = false;
  unread = data;  // what cannot be read is not lost either
  ReadSaveData(data.IsObject() ? data : engine::Json::Object());
  isRead = true;
  unread = {};
}

engine::Json SavedState::CreateSave() {
  if (!isRead) return unread.IsObject() ? unread : engine::Json::Object();
  engine::Json object = engine::Json::Object();
  CreateSaveData(object);
  return object;
}

void SavedState::ReadSubState(const engine::Json& data, BaseSubState& state) {
  SavedState& sub = state;
  // Set before reading, since the state may pass it on to sub-states of its own.
  sub.save = save;
  sub.ReadSave(data[state.Key()]);
  TellOfflineTime(state, save);
}

void SavedState::KeepSubState(const engine::Json& data, BaseSubState& state) {
  SavedState& sub = state;
  sub.save = save;
  sub.unread = data[state.Key()];
  sub.isRead = false;
}

void SavedState::SaveSubState(engine::Json& object, BaseSubState& state) {
  object.Set(state.Key(), state.CreateSave());
}

void BaseState::Init() {
  // Needed before AddObserver, which calls ReadSave at once and so uses save.
  save = FindThe<ISaveManager>();
  save->AddObserver(*this);
}

void BaseState::ReadSave(const engine::Json& data) {
  SavedState::ReadSave(data);
  // Comes after the read, so that OfflineTick works on the restored values.
  TellOfflineTime(*this, save);
}

}  // namespace Tovaru::Game
