#pragma once
#include "game/api/quest_events.h"

namespace Tovaru::Game::Quests {

// One event on its way to the quests. Arguments of another name or type than the one asked for are skipped.
struct QuestEvent {
  const EventKey& key = EventKeys::nullKey;
  std::span<const EventArg> args;
  uint64_t serial = 0;  // for what quests share, and must take in only once

  // Nothing has happened: a quest only looks at where it stands.
  bool IsLook() const { return serial == 0; }

  template <class T, class Use>
  void ForEach(const EventArgsKey& name, Use use) const {
    for (const EventArg& arg : args) {
      if (const T* value = std::get_if<T>(&arg.value); value && arg.key == name) use(*value);
    }
  }
  template <class T>
  T Last(const EventArgsKey& name, T otherwise) const {
    ForEach<T>(name, [&](const T& value) { otherwise = value; });
    return otherwise;
  }
  template <class T>
  bool Has(const EventArgsKey& name, T wanted) const {
    bool found = false;
    ForEach<T>(name, [&](const T& value) { found |= value == wanted; });
    return found;
  }

  // The time that the debug panel lets pass.
  int64_t SkippedSeconds() const {
    int64_t seconds = 0;
    if (key != EventKeys::updateTotalTime) return seconds;
    ForEach<int64_t>(EventArgsKeys::UpdateTotalTime::value, [&](int64_t value) { seconds += value; });
    return seconds;
  }
};

}  // namespace Tovaru::Game::Quests
