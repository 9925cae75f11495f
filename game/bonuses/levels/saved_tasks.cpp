/*
 * Hands the tasks their parts of a saved node, and gathers their present state into a copy of it.
 */
#include "game/bonuses/levels/saved_tasks.h"

namespace Tovaru::Game::Blueprints {

void SavedTasks::Load(const engine::Json& saved) {
  // Anything but an object leaves the tasks and the node as they were.
  if (!saved.IsObject()) return;
  node = saved;
  for (const Entry& each : tasks) each.task->LoadSaveData(saved[each.id]);
}

engine::Json SavedTasks::Save() const {
  engine::Json renewed = node;
  for (const Entry& each : tasks) renewed.Set(each.id, each.task->CreateSaveData());
  return renewed;
}

}  // namespace Tovaru::Game::Blueprints
