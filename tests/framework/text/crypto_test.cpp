/*
 * Checks that encrypted text can be read again, that stored text from before stays readable and
 * that damaged text becomes empty instead of an error. Only wrong keys throw, and they do so in
 * the constructor. All other tests of Crypto share one constant object, so its calls must not
 * depend on each other.
 */
#include "framework/text/crypto.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "framework/text/sha256.h"

namespace framework {
namespace {

const Crypto kCrypto("0123456789ABCDEF", "FEDCBA9876543210");

// The expected text was encrypted by another program. What earlier versions have stored must stay readable.
TEST(Crypto, ReadsWhatWasStoredBefore) {
  EXPECT_EQ(kCrypto.EncryptText("1650000000000,35.68,139.76"),
            "cJgLWC+kGeOO/vkCfQtMV9HlN0xwiH8Rj4WN6Ui0MwY=");
  EXPECT_EQ(kCrypto.DecryptText("cJgLWC+kGeOO/vkCfQtMV9HlN0xwiH8Rj4WN6Ui0MwY="),
            "1650000000000,35.68,139.76");
}

TEST(Crypto, GivesTextBack) {
  for (const std::string text : {"", "a", "sixteen letters.", "seventeen letters", "東京駅まで歩く"}) {
    EXPECT_EQ(kCrypto.DecryptText(kCrypto.EncryptText(text)), text);
  }
  EXPECT_EQ(kCrypto.EncryptText("").size(), 0u);
  // 16 bytes take 24 characters of Base64. One letter more fills a second block, and 32 bytes take
  // 44.
  EXPECT_EQ(kCrypto.EncryptText("sixteen letters.").size(), 24u) << "whole blocks get no padding";
  EXPECT_EQ(kCrypto.EncryptText("seventeen letters").size(), 44u);
  // Zeros at the end are lost in reading, while the one in the middle stays.
  EXPECT_EQ(kCrypto.DecryptText(kCrypto.EncryptText(std::string("a\0b\0\0", 5))), std::string("a\0b", 3));
}

TEST(Crypto, ReadsDamagedTextAsEmpty) {
  std::string damaged = kCrypto.EncryptText("thirty-two letters and some more");
  // Picks a letter that differs from the present one, as writing the same would damage nothing.
  // The text remains valid Base64.
  damaged[3] = damaged[3] == 'A' ? 'B' : 'A';
  for (const std::string text : {"not Base64!", "AAAA", "=", "====", "STORE", damaged.c_str()}) {
    EXPECT_EQ(kCrypto.DecryptText(text), "") << text;
  }
  EXPECT_EQ(kCrypto.EncryptText("\xFF"), "") << "it could not be read again";
}

TEST(Crypto, GivesBytesBack) {
  // Ends in a zero and contains bytes that aren't UTF-8. Both would be lost as text but have to
  // survive here.
  const std::string bytes("\0\x01\xFF\x80\0", 5);
  EXPECT_EQ(kCrypto.DecryptBinary(kCrypto.EncryptBinary(bytes)), bytes);
  EXPECT_EQ(kCrypto.DecryptBinary(kCrypto.EncryptText("no digits")), "");
}

TEST(Crypto, RefusesOtherKeys) {
  EXPECT_NO_THROW(Crypto(std::string(32, 'k'), std::string(16, 'v')));
  EXPECT_THROW(Crypto("short", std::string(16, 'v')), std::invalid_argument);
  EXPECT_THROW(Crypto(std::string(16, 'k'), "short"), std::invalid_argument);
  // These are 15 characters but 16 bytes in UTF-8, so counting bytes alone would let them pass.
  EXPECT_THROW(Crypto("0123456789ABCDé", std::string(16, 'v')), std::invalid_argument);
}

TEST(Sha256, IsWrittenInLowerCase) {
  EXPECT_EQ(Sha256(""), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
}

}  // namespace
}  // namespace framework
