/*
 * Checks the text over which a request is signed, which has to come out the same for each client.
 * Members are sorted by name and joined as name=value, absent ones are left out, and bytes enter
 * as their SHA-256 hash. Nothing is quoted or escaped, unlike in JSON.
 */
#include "framework/records/signing.h"

#include <gtest/gtest.h>

#include "framework/text/sha256.h"
#include "tests/framework/records/samples.h"

namespace samples {
namespace {

// Declared out of order and with names that differ in case. Sorting ignores case, so the d in
// purchasedText comes before the P in purchasePrice. By character codes it would be the reverse.
struct Names {
  int purchasePrice = 1, purchasedText = 2, ids = 3, id = 4, ID = 5;
};
BOOST_DESCRIBE_STRUCT(Names, (), (purchasePrice, purchasedText, ids, id, ID))

}  // namespace
}  // namespace samples

namespace framework {
namespace {

using namespace samples;

TEST(StringToSign, IsTheSameForEveryClient) {
  OrderedDictionary<std::string, int> dictionary;
  // Added as z, then a: the entries of a dictionary keep this order and aren't sorted like
  // members.
  dictionary["z"] = 1;
  dictionary["a"] = 2;
  // Empty data still has a hash, while an empty list leaves nothing after its "=".
  const std::string none = Sha256("");
  const struct {
    std::string text, expected;
  } cases[] = {
      {StringToSign(Sample()), "a=x&b=2&inner=z=true&list=1,2"},
      {StringToSign(std::vector<Inner>(2)), "z=true,z=true"},
      {StringToSign(Names()), "id=4&ID=5&ids=3&purchasedText=2&purchasePrice=1"},
      {StringToSign(Everything()), "count=0&data=" + none +
                                       "&latitude=0&levels=&name=unnamed&pace=Stop&radius=0&results=&"
                                       "time=1970-01-01T00:00:00Z"},
      {StringToSign(std::string()), ""},
      {StringToSign(std::string("&=\"あ")), "&=\"あ"},
      {StringToSign(std::vector<std::uint8_t>{'a', 0}), Sha256({"a\0", 2})},
      {StringToSign(dictionary), "z=1&a=2"},
      {StringToSign(Pace::Walk), "Walk"},
      {StringToSign(static_cast<Pace>(7)), "7"},
      {StringToSign((std::int64_t{1} << 53) + 1), "9007199254740993"},
      {StringToSign(35.6812345678901234), "35.6812345678901"},
      {StringToSign(0.1 + 0.2), "0.3"},
      {StringToSign(9e-17), "0"},
      {StringToSign(1.5e20), "1.5E+20"},
      {StringToSign(30.123456f), "30.12346"},
  };
  for (const auto& c : cases) EXPECT_EQ(c.text, c.expected);
}

TEST(StringToSign, HashesThePartsOfAForm) {
  // The parts keep their order, and the value of each is hashed, even the empty one.
  const std::vector<std::pair<std::string, std::string>> form = {{"image", "abc"}, {"caption", ""}};
  EXPECT_EQ(StringToSign(form),
            "image=ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad&caption=" + Sha256(""));
}

}  // namespace
}  // namespace framework
