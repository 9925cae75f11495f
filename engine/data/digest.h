#pragma once

namespace engine {

std::string ToHex(std::string_view bytes);                     // two small digits for each byte
std::string Md5Hex(std::string_view bytes);                    // 32 small hexadecimal digits
std::string ToBase64(std::string_view bytes);                  // with padding, on one line
std::optional<std::string> FromBase64(std::string_view text);  // none when it is no Base64

// Blowfish in CBC mode. A key has 1 to 56 bytes, a vector 8; others throw std::invalid_argument. Whatever is
// no multiple of 8 bytes is filled up with zeros, and deciphering leaves them there.
std::string BlowfishEncrypt(std::string_view bytes, std::string_view key, std::string_view vector);
std::string BlowfishDecrypt(std::string_view bytes, std::string_view key, std::string_view vector);

}  // namespace engine
