// Tests what the packer refuses. In the game, such errors would go unnoticed.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/files/files.h"
#include "tests/engine/services/temp_folder.h"

namespace fs = std::filesystem;

namespace {

TEST(Packer, RefusesWhatNobodyCountsShowsOrKnows) {
  const engine::TempFolder temp;
  const fs::path folder = temp / "tables", texts = folder / "texts";
  const struct {
    const char *table, *row, *complaint;
  } cases[] = {
      {"AchievementUnlock", "99\t160201\t1\t2\t1\t1\t1\t\t\t\t1\t5\t\t\t\t\t\t", ""},
      {"AchievementUnlock", "99\t160201\t1\t2\t2\t1\t1\t\t\t\t1\t5\t\t\t\t\t\t", "type 2"},
      {"AchievementUnlock", "99\t160201\t1\t2\t1\t1\t1\t\t\t\t1\t5\t\t9\t\t\t\t", "of \"9\""},
      {"AchievementUnlock", "99\t160201\t1\t2\t19\t1\t1\t\t\t\t1\t5\t\t77\t\t\t\t", "of \"77\""},
      {"StampRally", "1\tRally\t\t1\t1\t\t\t\t\t", "StampRally: two rows have the key 1"},
      {"StampRally", "99\tRally\t\t77\t1\t\t\t\t\t", "attribute 77"},
      {"EfficacyDefine", "99\t1530\t1\t801\t", ""},
      {"EfficacyDefine", "99\t1530\t1\t999\t", "no icon 999"},
      {"EfficacyDefine", "99\t1531\t1\t801\t", "no kind 1531"},
  };
  for (const auto& [table, row, complaint] : cases) {
    SCOPED_TRACE(row);
    fs::remove_all(folder);
    fs::create_directories(folder);
    fs::copy(TEXTS, texts, fs::copy_options::recursive);
    std::ofstream(texts / (std::string(table) + ".tsv"), std::ios::app) << row << "\n";
    const std::string command = fmt::format("'{}' '{}' '{}' 2> '{}'", PACKER, texts.string(),
                                            (folder / "packed").string(), (folder / "said").string());
    const bool isPacked = std::system(command.c_str()) == 0;
    EXPECT_EQ(isPacked, std::string(complaint).empty());
    EXPECT_NE(engine::ReadFile(folder / "said").value().find(complaint), std::string::npos);
  }
}

}  // namespace
