#pragma once
#include "engine/data/fields.h"

namespace Tovaru::GameCore::Features::Save {

struct SaveMetaInfo {
  int64_t SaveTime = 0;      // total game seconds: the save with more of them has been played longer
  float CloudSaveTimer = 0;  // seconds until the cloud may be written again
  std::string PlayerId;
  bool CloudUnread = false;  // it may hold another game than this one

  static void Fields(auto& self, auto& field) {
    field("save_time", self.SaveTime);
    field("cloud_save_timer", self.CloudSaveTimer);
    field("player_id", self.PlayerId);
    field("cloud_unread", self.CloudUnread);
  }
  engine::Json ToJson() const;  // the last two only when they say something
};

// Everything that is kept of a player, as one tree: "gm" is the game's, "ftrs" the features'. It does not
// change any more, so whoever needs it shares it.
class Save {
 public:
  Save(engine::Json data, SaveMetaInfo meta);
  // What is no JSON makes a save that is not valid; that is reported.
  static std::shared_ptr<const Save> Parse(std::string text);

  std::string AsString() const;  // begins with a digest of all that follows

  bool IsValid() const { return IsReadable() && !isAltered; }
  bool IsReadable() const;  // it can be played on, though its digest may be wrong
  const engine::Json& Data() const { return data; }
  const std::optional<SaveMetaInfo>& MetaInfo() const { return meta; }
  std::optional<SaveMetaInfo> SaveMetaInfoOrFallback() const { return meta ? meta : RestoreMetaFromSave(); }
  std::optional<SaveMetaInfo> RestoreMetaFromSave() const;  // very old saves tell their time in other places
  // What a service has noted on the save. It is passed on as it is.
  const engine::Json& ServiceMetaInfo() const { return data["service_meta"]; }
  std::shared_ptr<const Save> ExtendWithServiceMetaInfo(engine::Json info) const;
  int64_t SaveTime() const { return data["save_meta"]["save_time"].AsLong(); }
  std::string PlayerId() const { return meta ? meta->PlayerId : ""; }

 private:
  explicit Save(engine::Json data);

  engine::Json data;
  std::optional<SaveMetaInfo> meta;  // none in very old saves
  bool isAltered = false;            // since its digest was made
};

using SavePtr = std::shared_ptr<const Save>;

inline bool IsValid(const SavePtr& save) { return save && save->IsValid(); }

}  // namespace Tovaru::GameCore::Features::Save
