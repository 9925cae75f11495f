#include "engine/data/preferences.h"

#include "engine/core/context.h"
#include "engine/core/log.h"
#include "engine/data/files.h"

namespace engine {

namespace {
constexpr std::string_view kFile = "preferences.json";
}

Preferences::Preferences() {
  if (!The<DataFolder>().IsSet()) return;
  try {
    const auto text = ReadFile(The<DataFolder>().Path(kFile));
    if (!text) return;
    Json read = Json::Parse(*text);
    if (read.IsObject()) values = std::move(read);
  } catch (...) {
    LogCaught("The preferences cannot be read and start anew");
  }
}

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) const {
  return values[key].AsText(otherwise);
}

void Preferences::Set(std::string_view key, Json value) {
  Json& kept = values.At(key);
  changed |= kept != value;
  kept = std::move(value);
}

void Preferences::DeleteAll() {
  changed |= values.Size() > 0;
  values = Json::Object();
}

void Preferences::Flush() {
  if (!changed || !The<DataFolder>().IsSet()) return;
  try {
    WriteFileSafely(The<DataFolder>().Path(kFile), values.WriteIndented(), {.mode = 0600});
    changed = false;
  } catch (...) {
    LogCaught("The preferences cannot be kept");
  }
}

}  // namespace engine
