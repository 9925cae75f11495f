/*
 * Builds the game's section of the save and decides when the game asks for it to be written. The
 * constructor takes the section that was read, its entries are handed out by key until they are
 * unloaded, and ToJson gathers new ones from the registered saveables. Timed, requested and
 * awaited saves all end in the same writer callback, and the time since the last save counts from
 * the latest ToJson.
 */
#include "framework/save/save_manager.h"

#include "engine/core/text.h"
#include "engine/data/preferences.h"
#include "foundation/base/guid.h"
#include "foundation/base/logger.h"
#include "framework/time/time_module.h"

using engine::Json;
using engine::Preferences;
using engine::The;
using Tovaru::Chronometer::TimeModule;

namespace Tovaru::GameCore::Features::Save {

namespace {

constexpr int32_t kVersion = 1;
constexpr int64_t kMinResaveTime = 60;
constexpr float kAutoSaveTime = 300;
constexpr const char* kDeviceId = "deviceId";

Json Write(SaveData part) {  // without a copy: it may be large
  Json entry = Json::Object({{"key", part.key}});
  entry.Set("data", std::move(part.data));
  return entry;
}

}  // namespace

void ISaveProvider::AddSaveables(std::span<ISaveable* const> list) {
  for (ISaveable* saveable : list) {
    if (saveable) AddSaveable(*saveable);
  }
}

// Without a section prevSessionTime stays at -1, which marks a first launch. Otherwise the device
// counts as new when the id in the save is empty or differs from the one in the preferences.
SaveManager::SaveManager(Json section, Writer save) : save(std::move(save)) {
  const int64_t now = The<TimeModule>().ActualTime();
  if (!section.IsObject()) {
    firstLaunchTime = now;
    newDevice = true;
    return;
  }
  loaded = std::move(section.At("save"));
  deviceId = section[kDeviceId].AsText();
  newDevice = deviceId.empty() || deviceId != The<Preferences>().GetText(kDeviceId);
  firstTouched = engine::EqualsIgnoringCase(section["firstTouch"].AsText(), "true");
  firstLaunchTime = section["first_launch_time"].AsLong(now);
  prevSessionTime = section["time"].AsLong();
}

float SaveManager::TimeBetweenSessions() const {
  // Without a section the device counts as new, so the initial -1 is not subtracted here.
  return newDevice ? 0 : float(The<TimeModule>().TotalTime() - prevSessionTime);
}

float SaveManager::TimeFromLastSave() const { return float(The<TimeModule>().TotalTime() - saveTime); }

void SaveManager::AddSaveable(ISaveable& saveable) {
  if (std::find(saveables.begin(), saveables.end(), &saveable) == saveables.end()) {
    saveables.emplace_back(&saveable);
  }
}

void SaveManager::SetSaveables(std::span<ISaveable* const> list) {
  saveables.clear();
  AddSaveables(list);
}

// The result refers into the loaded entries, so it must not be kept past Unload.
const Json& SaveManager::GetSaveDataByKey(std::string_view key) const {
  static const Json kNothing;
  for (const Json& entry : loaded.AsList()) {
    if (entry["key"].Text() == key) return entry["data"];
  }
  return kNothing;
}

// ---- Saving ----

void SaveManager::TryToSave() {
  // With the latest section made at 1000, a call at 1059 does nothing and one at 1060 saves.
  if (The<TimeModule>().TotalTime() - saveTime >= kMinResaveTime) Save(SavePriority::Default);
}

void SaveManager::Save(SavePriority priority) {
  // While a blocker is held the request is dropped, not kept for later.
  if (SaveEnabled()) save({.IgnoreSaveTimer = priority == SavePriority::Important}).Forget();
}

engine::Task<bool> SaveManager::SaveToDisk() {
  if (!SaveEnabled()) co_return false;
  const AsyncResult result = co_await save({.IgnoreSaveTimer = true});
  co_return result.Success();
}

void SaveManager::PostInit() {
  initialized = true;
  autoSaveTimer = kAutoSaveTime;
}

void SaveManager::Tick(float scaledSeconds) {
  if (!initialized) return;
  autoSaveTimer -= scaledSeconds;
  if (autoSaveTimer >= 0) return;
  TryToSave();
  // Starts again even when TryToSave declined, so the next attempt is another 300 scaled seconds
  // away.
  autoSaveTimer = kAutoSaveTime;
}

Json SaveManager::ToJson(const Json& before) {
  saveTime = The<TimeModule>().TotalTime();
  Json::Items entries;
  auto isThere = [&](const std::string& key) {
    return std::any_of(entries.begin(), entries.end(),
                       [&](auto& entry) { return entry["key"].Text() == key; });
  };
  for (size_t i = saveables.size(); i-- > 0;) {  // of two with one key the later one counts
    if (!saveables[i]) continue;
    try {
      SaveData part = saveables[i]->ToSaveData();
      if (!isThere(part.key)) entries.push_back(Write(std::move(part)));
    } catch (const std::bad_alloc&) {
      throw;  // nothing is wrong with the part, so it must not stay behind the others
    } catch (const std::exception& error) {
      Logger::Exception(std::string("A part of the game cannot be saved, and stays as it was: ") +
                        error.what());
    }
  }
  // Back to the order of registration: with A, B and C, where A and C share a key, the loop
  // collects C, B and this leaves B, C.
  std::reverse(entries.begin(), entries.end());
  // A part that is gone or has thrown added no entry above, so its earlier one is carried over
  // here.
  for (const Json& entry : before["save"].AsList()) {
    if (!isThere(entry["key"].Text())) entries.push_back(entry);
  }

  Json list = Json::List();
  for (Json& entry : entries) list.Add(std::move(entry));
  Json section = Json::Object({{"time", std::to_string(saveTime)},
                               {"version", std::to_string(kVersion)},
                               {"first_launch_time", std::to_string(firstLaunchTime)},
                               {"firstTouch", firstTouched ? "True" : "False"},
                               {kDeviceId, OwnDeviceId()}});
  section.Set("save", std::move(list));
  return section;
}

// Makes a new id when the save has none or brought one from elsewhere, and stores it in the
// preferences so that the next start recognises this device. newDevice keeps its value for this
// run.
const std::string& SaveManager::OwnDeviceId() {
  Preferences& preferences = The<Preferences>();
  if (deviceId.empty() || deviceId != preferences.GetText(kDeviceId)) {
    deviceId = GuidUtils::GenerateWithHyphens();
    preferences.SetText(kDeviceId, deviceId);
    preferences.Flush();
  }
  return deviceId;
}

}  // namespace Tovaru::GameCore::Features::Save
