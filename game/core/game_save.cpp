/*
 * Keeps the game's part of the save as one JSON object, root, and shares it out by key: an
 * observer gets its subtree when it is added, and ToSaveData puts each observer's answer back.
 * Subtrees without an observer stay in root untouched.
 */
#include "game/core/game_save.h"

#include "engine/core/context.h"
#include "framework/time/time_module.h"

namespace Tovaru::Game {

namespace {
constexpr const char* kRoot = "r";
constexpr const char* kFirstStartTime = "fst";
}  // namespace

SaveManager::SaveManager(GameCore::Features::Save::ISaveProvider& provider)
    : provider(provider), secondsAway(provider.TimeBetweenSessions()) {
  const engine::Json& saved = provider.GetSaveDataByKey(kRoot);
  root = saved.IsObject() ? saved : engine::Json::Object();
  const engine::Json& first = root[kFirstStartTime];
  firstStartTime = first.IsNumber() ? first.AsLong() : engine::The<Chronometer::TimeModule>().ActualTime();
  provider.AddSaveable(*this);
}

void SaveManager::AddObserver(ISaveObserver& observer) {
  const std::string key = observer.Key();
  auto at = std::find_if(observers.begin(), observers.end(), [&](auto& each) { return each.first == key; });
  if (at == observers.end()) {
    observers.emplace_back(key, &observer);
  } else {
    at->second = &observer;
  }
  // root holds what was loaded or what the last ToSaveData stored, so a replacement may get the
  // latter.
  observer.ReadSave(root[key]);
}

// Matches the pointer, not the key, so an observer that was replaced cannot take its successor
// out.
void SaveManager::RemoveObserver(ISaveObserver& observer) {
  std::erase_if(observers, [&](auto& each) { return each.second == &observer; });
}

GameCore::Features::Save::SaveData SaveManager::ToSaveData() {
  root.Set(kFirstStartTime, firstStartTime);
  for (auto& [key, observer] : observers) root.Set(key, observer->CreateSave());
  return {kRoot, root};
}

}  // namespace Tovaru::Game
