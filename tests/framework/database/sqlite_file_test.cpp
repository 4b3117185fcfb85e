#include "framework/database/sqlite_file.h"

#include <gmock/gmock.h>

#include "engine/files/files.h"
#include "tests/engine/services/temp_folder.h"

namespace {

using framework::SqliteFile;

struct SqliteFileTest : testing::Test {
  SqliteFileTest() { file.CreateTables("CREATE TABLE IF NOT EXISTS things(name TEXT, size INTEGER)"); }
  std::int64_t Count() {
    auto row = file.Query("SELECT count(*) FROM things");
    row.Next();
    return row.Number(0);
  }

  engine::TempFolder folder;
  SqliteFile file{folder / "new/folder/things.db"};
};

TEST_F(SqliteFileTest, KeepsEveryTextAsItIs) {
  for (const std::string& name : {std::string("'; DROP TABLE things; --"), std::string("a\0b", 3),
                                  std::string("名前"), std::string()}) {
    file.Run("INSERT INTO things VALUES(?, ?)", name, std::int64_t{1} << 40);
    auto row = file.Query("SELECT name, size FROM things WHERE name = ?", name);
    ASSERT_TRUE(row.Next());
    EXPECT_EQ(row.Text(0), name);
    EXPECT_EQ(row.Number(1), std::int64_t{1} << 40);
    EXPECT_FALSE(row.Next());
  }
}

TEST_F(SqliteFileTest, ATransactionCountsOnlyOnceItIsCommitted) {
  const auto add = [this](bool commit) {
    SqliteFile::Transaction transaction(file);
    for (int i = 0; i < 3; ++i) file.Run("INSERT INTO things VALUES('a', ?)", i);
    if (commit) transaction.Commit();
  };
  add(false);
  EXPECT_EQ(Count(), 0);
  add(true);
  EXPECT_EQ(Count(), 3);
}

TEST_F(SqliteFileTest, TellsADamagedFileFromAWrongQuestion) {
  EXPECT_THROW(
      try { file.Run("SELECT colour FROM things"); } catch (const framework::DamagedFile&){},
      framework::SqliteError);
  engine::WriteFile(folder / "broken.db", std::string(5000, '?'));
  EXPECT_THROW(SqliteFile(folder / "broken.db").CreateTables(""), framework::DamagedFile);
}

}  // namespace
