#include "framework/save/save.h"

#include "foundation/base/logger.h"

using engine::Json;

namespace Tovaru::GameCore::Features::Save {

namespace {

constexpr const char* kMeta = "save_meta";

// Saves from before there was "save_meta" tell their time in other places.
std::optional<SaveMetaInfo> RestoreMeta(const Json& data) {
  if (data.Has("saveTime")) return SaveMetaInfo{data["saveTime"].AsLong()};
  const Json& total = data["ftrs"]["chrnmtr"]["tt"];
  if (total.IsAbsent()) return {};
  return SaveMetaInfo{total.AsLong()};
}

}  // namespace

SaveMetaInfo SaveMetaInfo::FromJson(const Json& json) {
  return {json["save_time"].AsLong(), json["cloud_save_timer"].AsFloat(), json["player_id"].AsText()};
}

Json SaveMetaInfo::ToJson() const {
  Json json = Json::Object({{"save_time", SaveTime}, {"cloud_save_timer", CloudSaveTimer}});
  if (!PlayerId.empty()) json.Set("player_id", PlayerId);
  return json;
}

Save::Save(Json tree, SaveMetaInfo info) : data(std::move(tree)), meta(std::move(info)) {
  data.Set(kMeta, meta->ToJson());
}

// The game's whole model is the entry "r". One that it could not read would be replaced by an empty one, so
// an older save has to take the place of this.
bool Save::IsValid() const {
  const Json& section = data["gm"];
  const auto& entries = section["save"].AsList();
  return section.IsObject() && std::none_of(entries.begin(), entries.end(), [](const Json& entry) {
           return entry["key"].Text() == "r" && !entry["data"].IsObject();
         });
}

Save::Save(Json tree) : data(std::move(tree)) {
  if (data.Has(kMeta)) {
    meta = SaveMetaInfo::FromJson(data[kMeta]);
  } else if (const auto restored = RestoreMeta(data)) {
    data.Set(kMeta, restored->ToJson());
  }
}

SavePtr Save::Parse(std::string text) {
  text.resize(text.find_last_not_of('\0') + 1);  // ciphers fill up the last block
  Json tree;
  try {
    tree = Json::Parse(text);
  } catch (const engine::JsonError& error) {
    Logger::Exception(error);
  }
  return SavePtr(new Save(std::move(tree)));
}

}  // namespace Tovaru::GameCore::Features::Save
