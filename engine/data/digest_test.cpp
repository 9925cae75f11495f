/*
 * Holds the digest functions to fixed results, so that a change of format shows, and tries the
 * edges of what they accept.
 */
#include "engine/data/digest.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Digest, AgreesWithThePublishedValues) {
  EXPECT_EQ(Md5Hex(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(Md5Hex("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
  EXPECT_EQ(ToBase64("foobar щ"), "Zm9vYmFyINGJ");
  EXPECT_EQ(ToBase64("f"), "Zg==");
  EXPECT_EQ(FromBase64("Zm9vYmFyINGJ"), "foobar щ");
  // In turn: no padding, half of it, a foreign character, and more text after the padding.
  for (const char* broken : {"Zg", "Zg=", "Z*==", "Zg==Zg=="})
    EXPECT_EQ(FromBase64(broken), std::nullopt) << broken;
}

TEST(Digest, BlowfishKeepsItsFormat) {
  const std::string vector = "\1\2\3\4\5\6\7\10";
  const std::string key = "0123456789abcdef";
  // These 9 bytes fill up to 16, which is why 7 zeros follow the text after deciphering.
  const std::string text = R"({"gm":{}})";
  const std::string hidden = BlowfishEncrypt(text, key, vector);
  EXPECT_EQ(ToBase64(hidden), "mjR6HdGvu2wC+zqt78NQHA==");
  EXPECT_EQ(BlowfishDecrypt(hidden, key, vector), text + std::string(7, '\0'));
  // A published vector: one block of zeros under a key of one byte, here with an empty vector.
  EXPECT_EQ(ToHex(BlowfishEncrypt("\xfe\xdc\xba\x98\x76\x54\x32\x10", "\xf0", std::string(8, '\0'))),
            "f9ad597c49db005e");
  // No bytes make no blocks, so nothing is added.
  EXPECT_EQ(BlowfishEncrypt("", key, vector), "");
  // 56 bytes is the longest key that is accepted, and the next line goes one beyond.
  EXPECT_NO_THROW(BlowfishEncrypt(text, std::string(56, 'k'), vector));
  EXPECT_THROW(BlowfishEncrypt(text, std::string(57, 'k'), vector), std::invalid_argument);
  EXPECT_THROW(BlowfishEncrypt(text, "", vector), std::invalid_argument);
  EXPECT_THROW(BlowfishEncrypt(text, key, "short"), std::invalid_argument);
}

}  // namespace
}  // namespace engine
