/*
 * Wraps nettle's hex, Base64, MD5 and Blowfish functions so that they take and return strings.
 * Each output string gets its size beforehand, because nettle writes into memory that the caller
 * provides. Both Blowfish functions fill their input up to whole blocks and work in place, with a
 * new cipher for each call.
 */
#include "engine/data/digest.h"

#include <nettle/base16.h>
#include <nettle/base64.h>
#include <nettle/blowfish.h>
#include <nettle/cbc.h>
#include <nettle/md5.h>

namespace engine {

namespace {

const uint8_t* Bytes(std::string_view text) { return reinterpret_cast<const uint8_t*>(text.data()); }

// Holds the key schedule together with the chaining block, which changes with every block that is
// worked on.
struct Cipher CBC_CTX(blowfish_ctx, BLOWFISH_BLOCK_SIZE);

// Whole copies of the key are appended, as cutting one short would break the circle: 3 bytes
// become 9, not 8.
Cipher MakeCipher(std::string_view key, std::string_view vector) {
  if (key.empty() || key.size() > BLOWFISH_MAX_KEY_SIZE) {
    throw std::invalid_argument("A Blowfish key has 1 to 56 bytes, not " + std::to_string(key.size()));
  }
  if (vector.size() != BLOWFISH_BLOCK_SIZE) throw std::invalid_argument("A Blowfish vector has 8 bytes");
  // The cipher takes the bytes of its key in a circle, so a short key repeated is the same key.
  std::string whole(key);
  while (whole.size() < BLOWFISH_MIN_KEY_SIZE) whole += key;
  Cipher cipher;
  blowfish_set_key(&cipher.ctx, whole.size(), Bytes(whole));
  CBC_SET_IV(&cipher, Bytes(vector));
  return cipher;
}

// Rounds up to whole blocks: 9 bytes give (9 + 7) / 8 * 8 = 16, while 8 stay 8 and none stay none.
std::string Padded(std::string_view bytes) {
  std::string padded(bytes);
  padded.resize((bytes.size() + BLOWFISH_BLOCK_SIZE - 1) / BLOWFISH_BLOCK_SIZE * BLOWFISH_BLOCK_SIZE);
  return padded;
}

}  // namespace

std::string ToHex(std::string_view bytes) {
  std::string text(BASE16_ENCODE_LENGTH(bytes.size()), '\0');
  base16_encode_update(text.data(), bytes.size(), Bytes(bytes));
  return text;
}

std::string Md5Hex(std::string_view bytes) {
  md5_ctx state;
  md5_init(&state);
  md5_update(&state, bytes.size(), Bytes(bytes));
  char digest[MD5_DIGEST_SIZE];
  md5_digest(&state, sizeof digest, reinterpret_cast<uint8_t*>(digest));
  // The digest is raw bytes and may contain zeros, so its length is passed along.
  return ToHex({digest, sizeof digest});
}

std::string ToBase64(std::string_view bytes) {
  std::string text(BASE64_ENCODE_RAW_LENGTH(bytes.size()), '\0');
  base64_encode_raw(text.data(), bytes.size(), Bytes(bytes));
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  // An upper bound: "Zg==" gets room for 3 bytes but holds 1, so the string is cut to the decoded
  // size at the end.
  std::string bytes(BASE64_DECODE_LENGTH(text.size()), '\0');
  size_t size = bytes.size();
  base64_decode_ctx state;
  base64_decode_init(&state);
  // The update refuses foreign characters, and only the final call notices that padding is
  // lacking.
  const bool good = base64_decode_update(&state, &size, reinterpret_cast<uint8_t*>(bytes.data()), text.size(),
                                         text.data()) &&
                    base64_decode_final(&state);
  if (!good) return std::nullopt;
  bytes.resize(size);
  return bytes;
}

std::string BlowfishEncrypt(std::string_view bytes, std::string_view key, std::string_view vector) {
  Cipher cipher = MakeCipher(key, vector);
  std::string out = Padded(bytes);
  auto* data = reinterpret_cast<uint8_t*>(out.data());
  // CBC takes whole blocks only, which Padded has seen to.
  CBC_ENCRYPT(&cipher, blowfish_encrypt, out.size(), data, data);
  return out;
}

std::string BlowfishDecrypt(std::string_view bytes, std::string_view key, std::string_view vector) {
  Cipher cipher = MakeCipher(key, vector);
  std::string out = Padded(bytes);
  auto* data = reinterpret_cast<uint8_t*>(out.data());
  CBC_DECRYPT(&cipher, blowfish_decrypt, out.size(), data, data);
  return out;
}

}  // namespace engine
