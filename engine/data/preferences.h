#pragma once
#include "engine/data/json.h"

namespace engine {

// Small things kept for this player on this device, by key. They are read from the data folder at the first
// use, and written there by Flush; without a data folder they live as long as the context.
class Preferences {
 public:
  Preferences();

  int32_t GetInt(std::string_view key, int32_t otherwise = 0) const { return values[key].AsInt(otherwise); }
  float GetFloat(std::string_view key, float otherwise = 0) const { return values[key].AsFloat(otherwise); }
  std::string GetText(std::string_view key, std::string_view otherwise = {}) const;
  bool Has(std::string_view key) const { return values.Has(key); }

  void SetInt(std::string_view key, int32_t value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetText(std::string_view key, std::string value) { Set(key, std::move(value)); }
  void Delete(std::string_view key) { changed |= values.Remove(key); }
  void DeleteAll();

  void Flush();  // a failure is logged; the values stay and go with the next one

 private:
  void Set(std::string_view key, Json value);
  Json values = Json::Object();
  bool changed = false;
};

}  // namespace engine
