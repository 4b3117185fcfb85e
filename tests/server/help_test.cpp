#include "server/help.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <set>

namespace server {
namespace {

const std::filesystem::path kFolder = "assets/help";

std::set<std::string> TextsIn(const char* language) {
  std::set<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator(kFolder / language))
    names.insert(file.path().stem());
  return names;
}

TEST(Help, EveryPageIsThereInBothLanguagesAndListed) {
  EXPECT_EQ(TextsIn("en"), TextsIn("ja"));
  for (const std::string language : {"/en", "/ja"}) {
    const std::string list = HelpPage(kFolder, language, {});
    for (const std::string& id : TextsIn("en")) {
      if (id == "contact") continue;
      EXPECT_THAT(list, testing::HasSubstr("\"/help" + language + "/articles/" + id + "\">"));
      EXPECT_THAT(list, testing::Not(testing::HasSubstr("></a>"))) << "one has no title";
    }
    EXPECT_THAT(HelpPage(kFolder, language + "/articles/terms", {"rules", "rules"}),
                testing::HasSubstr("<p>rules"));
  }
}

}  // namespace
}  // namespace server
