#pragma once
#include "engine/data/json.h"

namespace engine {

// Small things kept for this player on this device, by key. Flush writes them to the data folder; without one
// they live as long as the context.
class Preferences {
 public:
  int32_t GetInt(std::string_view key, int32_t otherwise = 0) { return Values()[key].AsInt(otherwise); }
  float GetFloat(std::string_view key, float otherwise = 0) { return Values()[key].AsFloat(otherwise); }
  std::string GetText(std::string_view key, std::string_view otherwise = {}) {
    return Values()[key].AsText(otherwise);
  }
  bool Has(std::string_view key) { return Values().Has(key); }

  void SetInt(std::string_view key, int32_t value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetText(std::string_view key, std::string value) { Set(key, std::move(value)); }
  void Delete(std::string_view key) { changed |= Values().Remove(key); }

  void Flush();  // a failure is logged; the values stay and go with the next one

 private:
  // Those of the file come in as soon as there is a data folder; what was set before it stands above them.
  Json& Values();
  void Set(std::string_view key, Json value);
  Json values = Json::Object();
  bool isRead = false;
  bool changed = false;
};

}  // namespace engine
