/*
 * Turns the text of a save into bytes to store or send, and back again. Create picks one of two
 * codecs; each holds its own copy of the keys and gives Base64 text. EncodedSave puts the encoding
 * off until the bytes are first asked for.
 */
#include "framework/save/save_codec.h"

#include "engine/core/context.h"
#include "engine/data/digest.h"
#include "engine/data/settings.h"
#include "foundation/base/security.h"

namespace Tovaru::GameCore::Features::Save {

namespace {

// The text in Base64, behind a digest that finds out whoever changes it.
class Base64SaveCodec final : public SaveCodec {
 public:
  explicit Base64SaveCodec(SaveCodecKeys keys) : keys(std::move(keys)) {}

  std::string EncodeState(std::string_view text) const override {
    const std::string content = engine::ToBase64(text);
    return GetSaveMd5(content) + content;
  }
  std::string DecodeState(std::string_view bytes) const override {
    // 40 is the tag of 32 characters and 8 of content. Shorter input is turned away here, and a
    // tag that does not match gives the same empty text.
    if (bytes.size() < kMinLength) return "";
    const std::string_view content = bytes.substr(kTagLength);
    if (GetSaveMd5(content) != bytes.substr(0, kTagLength)) return "";
    return engine::FromBase64(content).value_or("");
  }

 private:
  static constexpr size_t kTagLength = 32, kMinLength = 40;
  std::string GetSaveMd5(std::string_view content) const {
    return Utils::Security::GetMD5Hash(std::string(content) + keys.fixedSalt + keys.salt);
  }
  SaveCodecKeys keys;
};

class BlowfishSaveCodec final : public SaveCodec {
 public:
  explicit BlowfishSaveCodec(SaveCodecKeys keys) : keys(std::move(keys)) {
    EncodeState("");  // keys that do not fit are found now, not when the first save is lost
  }

  std::string EncodeState(std::string_view text) const override {
    return engine::ToBase64(engine::BlowfishEncrypt(text, keys.salt, keys.vector));
  }
  std::string DecodeState(std::string_view bytes) const override {
    // Bytes that are no Base64 are taken for the bare cipher.
    const std::optional<std::string> cipher = engine::FromBase64(bytes);
    return engine::BlowfishDecrypt(cipher ? *cipher : bytes, keys.salt, keys.vector);
  }

 private:
  SaveCodecKeys keys;
};

}  // namespace

SaveCodecKeys SaveCodecKeys::FromSettings() {
  const engine::Settings& settings = engine::The<engine::Settings>();
  return {settings.Text("save_salt"), settings.Text("save_fixed_salt"), settings.Text("save_vector")};
}

SaveCodecPtr SaveCodec::Create(SaveCodecType type, SaveCodecKeys keys) {
  switch (type) {
    case SaveCodecType::Base64Obsolete:
      return std::make_shared<Base64SaveCodec>(std::move(keys));
    case SaveCodecType::Blowfish:
      return std::make_shared<BlowfishSaveCodec>(std::move(keys));
  }
  throw std::invalid_argument("Dont use type save codec " + std::to_string(int32_t(type)));
}

const std::string& EncodedSave::Bytes() const {
  // An EncodedSave made from ready bytes has no codec and gives them back untouched. Threads that
  // ask together wait for the one that encodes; when encoding throws, the next call tries again.
  if (codec) std::call_once(encoded, [this] { bytes = codec->EncodeState(content->AsString()); });
  return bytes;
}

}  // namespace Tovaru::GameCore::Features::Save
