#include "server/signature.h"

#include <gmock/gmock.h>

#include <stdexcept>

using server::CanonicalText;

TEST(Signature, CanonicalTextOfJson) {
  struct Case {
    const char *json, *text;
  };
  const Case cases[] = {
      {R"({"b":2,"a":"x","n":null,"list":[1,2],"inner":{"z":true}})", "a=x&b=2&inner=z=true&list=1,2"},
      {R"({})", ""},
      {R"({"a":[],"b":"","c":0})", "a=&b=&c=0"},
      {R"([5,7])", "5,7"},
      {R"({"ids":1,"id":2})", "id=2&ids=1"},
      {R"({"purchasePrice":1,"purchasedText":2})", "purchasedText=2&purchasePrice=1"},
      {R"({"lat":35.6812345678901,"small":1E-05})", "lat=35.6812345678901&small=1E-05"},
      {R"({"t":"a\"b\\\u003C\u3042\uD83D\uDEB6\n"})", "t=a\"b\\<あ🚶\n"},
      {R"({"visitPoints":[{"lng":139.5,"radius":30.1000004},{"lng":139.6,"radius":30}]})",
       "visitPoints=lng=139.5&radius=30.1,lng=139.6&radius=30"},
      {R"( { "a" : null , "b" : [ 1 , 2 ] } )", "b=1,2"},
  };
  for (const Case& c : cases) EXPECT_EQ(CanonicalText(c.json), c.text) << c.json;
}

TEST(Signature, RefusesWhatIsNoJson) {
  for (const std::string bad :
       {"", "{", "{\"a\"}", "{\"a\":1,}", "{\"a\":1}x", "[1 2]", "nope", "\"\\u12\"", "{\"a\":\"b"}) {
    EXPECT_THROW(CanonicalText(bad), std::invalid_argument) << bad;
  }
  EXPECT_THROW(CanonicalText(std::string(100'000, '[')), std::invalid_argument) << "too deep";
}

TEST(Signature, FormsSignTheHashesOfTheirFields) {
  const std::vector<std::pair<std::string, std::string>> form{{"image", ""}};
  EXPECT_EQ(CanonicalText(form), "image=e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
}
