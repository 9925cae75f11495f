/*
 * Keeps the player's values in memory, joins them with those of the file on the first access that
 * finds a data folder, and writes them back on Flush.
 */
#include "engine/data/preferences.h"

#include "engine/core/context.h"
#include "engine/core/log.h"
#include "engine/data/files.h"

namespace engine {

namespace {
constexpr std::string_view kFile = "preferences.json";
}

Json& Preferences::Values() {
  if (isRead || !The<DataFolder>().IsSet()) return values;
  // Set before reading, so that a missing or broken file is tried once and not at every access.
  isRead = true;
  try {
    const auto text = ReadFile(The<DataFolder>().Path(kFile));
    if (!text) return values;
    Json kept = Json::Parse(*text);
    for (const auto& [key, value] : values.AsObject()) kept.Set(key, value);
    values = std::move(kept);
  } catch (...) {
    LogCaught("The preferences cannot be read and start anew");
  }
  return values;
}

void Preferences::Set(std::string_view key, Json value) {
  Json& kept = Values().At(key);
  // Compared before the move below empties `value`; setting an equal value causes no write.
  changed |= kept != value;
  kept = std::move(value);
}

void Preferences::Flush() {
  if (!changed || !The<DataFolder>().IsSet()) return;
  try {
    WriteFileSafely(The<DataFolder>().Path(kFile), Values().WriteIndented(), {.mode = 0600});
    changed = false;
  } catch (...) {
    LogCaught("The preferences cannot be kept");
  }
}

}  // namespace engine
