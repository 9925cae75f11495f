#include "framework/save/save.h"

#include "engine/data/digest.h"
#include "foundation/base/logger.h"

using engine::Json;

namespace Tovaru::GameCore::Features::Save {

namespace {

constexpr const char* kMeta = "save_meta";

// The digest stands first, where its own length keeps damage to its name away from the progress behind it:
// the cipher spreads a wrong bit over no more than three blocks.
constexpr std::string_view kDigestOpening = R"({"digest":")", kDigestClosing = R"(",)";
constexpr size_t kDigestLength = kDigestOpening.size() + 32 + kDigestClosing.size();

std::string DigestOver(std::string_view members) {
  return std::string(kDigestOpening) + engine::Md5Hex(members) + std::string(kDigestClosing);
}

bool HasWrongDigest(std::string_view text) {
  return text.starts_with(kDigestOpening) &&
         !text.starts_with(DigestOver(text.substr(std::min(kDigestLength, text.size()))));
}

}  // namespace

Json SaveMetaInfo::ToJson() const {
  Json json = engine::Write(*this);
  if (PlayerId.empty()) json.Remove("player_id");
  if (!CloudUnread) json.Remove("cloud_unread");
  return json;
}

Save::Save(Json tree, SaveMetaInfo info) : data(std::move(tree)), meta(std::move(info)) {
  data.Set(kMeta, meta->ToJson());
}

// The game's whole model is the entry "r". One that it could not read would be replaced by an empty one, so
// an older save has to take the place of this.
bool Save::IsReadable() const {
  const Json& section = data["gm"];
  const auto& entries = section["save"].AsList();
  return section.IsObject() && std::none_of(entries.begin(), entries.end(), [](const Json& entry) {
           return entry["key"].Text() == "r" && !entry["data"].IsObject();
         });
}

Save::Save(Json tree) : data(std::move(tree)) {
  if (data.Has(kMeta)) {
    meta = engine::Read<SaveMetaInfo>(data[kMeta]);
  } else if (const auto restored = RestoreMetaFromSave()) {
    data.Set(kMeta, restored->ToJson());
  }
}

std::optional<SaveMetaInfo> Save::RestoreMetaFromSave() const {
  if (data.Has("saveTime")) return SaveMetaInfo{data["saveTime"].AsLong()};
  const Json& total = data["ftrs"]["chrnmtr"]["tt"];
  if (total.IsAbsent()) return {};
  return SaveMetaInfo{total.AsLong()};
}

SavePtr Save::ExtendWithServiceMetaInfo(Json info) const {
  auto extended = std::make_shared<Save>(*this);
  extended->data.Set("service_meta", std::move(info));
  return extended;
}

std::string Save::AsString() const {
  std::string text = data.Write();
  if (data.AsObject().empty()) return text;
  return text.replace(0, 1, DigestOver(std::string_view(text).substr(1)));
}

SavePtr Save::Parse(std::string text) {
  text.resize(text.find_last_not_of('\0') + 1);  // ciphers fill up the last block
  Json tree;
  try {
    tree = Json::Parse(text);
  } catch (const engine::JsonError& error) {
    Logger::Exception(std::string("A save cannot be read: ") + error.what());
  }
  if (tree.Has("digest")) tree.Remove("digest");
  std::shared_ptr<Save> save(new Save(std::move(tree)));
  save->isAltered = HasWrongDigest(text);
  return save;
}

}  // namespace Tovaru::GameCore::Features::Save
