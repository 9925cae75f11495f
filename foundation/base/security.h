#pragma once

// Digests that prove where a text or a file comes from. Servers and saved games hold them, so they never
// change. Whoever calls brings the secret.
namespace Tovaru::Utils::Security {

enum class MD5Format : int32_t { Standard, Upper, Lower };  // Standard is Upper

std::string GetMD5Hash(std::string_view text, MD5Format format = MD5Format::Standard);

// The tag of a file, "KEY-DIGEST". It is checked by making it again with the key in front of the old one.
std::string GetTag(std::string_view randKey, std::string_view secret, std::string_view bytes);
// Throws when the file cannot be read.
std::string GetFileTag(std::string_view randKey, std::string_view secret, const std::string& path);

// Six small hexadecimal digits, new for every request.
std::string GetRandKey();

}  // namespace Tovaru::Utils::Security
