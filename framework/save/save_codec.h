#pragma once
#include <mutex>

#include "framework/save/save.h"

namespace Tovaru::GameCore::Features::Save {

enum class SaveCodecType : int32_t { Base64Obsolete, Blowfish };

// They have to stay the same for as long as there are players: a save can be read with no others.
struct SaveCodecKeys {
  std::string salt;       // 1 to 56 bytes
  std::string fixedSalt;  // only the older codec uses it
  std::string vector;     // 8 bytes

  static SaveCodecKeys FromSettings();
};

// How the text of a save stands in files, in the cloud and on servers.
class SaveCodec {
 public:
  static std::shared_ptr<const SaveCodec> Create(SaveCodecType type, SaveCodecKeys keys);
  virtual ~SaveCodec() = default;
  virtual std::string EncodeState(std::string_view text) const = 0;
  virtual std::string DecodeState(std::string_view bytes) const = 0;  // "" for what it did not encode

  SavePtr Decode(std::string_view bytes) const { return Save::Parse(DecodeState(bytes)); }
};
using SaveCodecPtr = std::shared_ptr<const SaveCodec>;

// A save together with its bytes. They are made once, on the thread that first asks for them: for a large
// save that takes as long as a frame.
class EncodedSave {
 public:
  EncodedSave(SavePtr content, SaveCodecPtr codec) : content(std::move(content)), codec(std::move(codec)) {}
  EncodedSave(SavePtr content, std::string bytes) : content(std::move(content)), bytes(std::move(bytes)) {}

  const Save& Content() const { return *content; }
  const std::string& Bytes() const;

 private:
  SavePtr content;
  SaveCodecPtr codec;
  mutable std::once_flag encoded;
  mutable std::string bytes;
};
using EncodedSavePtr = std::shared_ptr<const EncodedSave>;

}  // namespace Tovaru::GameCore::Features::Save
