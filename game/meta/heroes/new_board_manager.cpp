/*
 * Keeps the keys that still carry a "new" plate, in one saved list for heroes and one for lent
 * heroes, and raises an event after a change. Other reward types have no list, so calls for them
 * change nothing and answer false.
 */
#include "game/meta/heroes/new_board_manager.h"

namespace Tovaru::Game {

std::vector<std::string>* NewBoardState::Markers(RewardType type) {
  if (type == RewardType::Hero) return &*heroes.keys;
  return type == RewardType::TemporaryHero ? &*temporaryHeroes.keys : nullptr;
}

bool NewBoardManager::IsNew(RewardType type, const std::string& key) const {
  const auto* keys = state.Markers(type);
  return keys && !key.empty() && std::find(keys->begin(), keys->end(), key) != keys->end();
}

bool NewBoardManager::Add(RewardType type, const std::string& key) {
  auto* keys = state.Markers(type);
  if (!keys || key.empty() || IsNew(type, key)) return false;
  keys->push_back(key);
  added.Raise(type);
  return true;
}

// The event is raised even if the key was not in the list, so a listener cannot take it as proof
// that a plate has gone.
bool NewBoardManager::Delete(RewardType type, const std::string& key) {
  auto* keys = state.Markers(type);
  if (!keys || key.empty()) return false;
  std::erase(*keys, key);
  deleted.Raise(type);
  return true;
}

}  // namespace Tovaru::Game
