#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/audio/archive.h"
#include "engine/audio/binder.h"
#include "engine/files/files.h"
#include "tests/support/log_guard.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

class BinderTest : public testing::Test {
 protected:
  BinderTest() { fs::create_directories(folder / "inside"); }
  ~BinderTest() override { fs::remove_all(folder); }
  fs::path Write(const std::string& name, const std::string& bytes) {
    WriteFile(folder / name, bytes);
    return folder / name;
  }
  fs::path folder = fs::temp_directory_path() / fmt::format("binder-test-{}", getpid());
  Binder binder;
};

TEST_F(BinderTest, PackBoundLastAnswersFirstUntilItIsUnbound) {
  const std::string large(100000, 'x');
  const auto first =
      binder.BindArchive(Write("1.pack", PackArchive({{"a/one", "1"}, {"a/two", large}, {"a/none", ""}})));
  const auto second = binder.BindArchive(Write("2.pack", PackArchive({{"a/one", "newer"}})));
  EXPECT_EQ(binder.Read("a/one"), "newer");
  EXPECT_EQ(binder.Read("a/two"), large);
  EXPECT_EQ(binder.Read("a/none"), "");
  EXPECT_EQ(binder.Read("a/three"), std::nullopt);
  binder.Unbind(second);
  EXPECT_EQ(binder.StatusOf(second), Binder::Status::Removed);
  EXPECT_EQ(binder.StatusOf(first), Binder::Status::Complete);
  EXPECT_EQ(binder.Read("a/one"), "1");
}

TEST_F(BinderTest, DamagedPackIsAnErrorThatCanBeUnbound) {
  const std::string whole = PackArchive({{"a", std::string(3000, 'x')}, {"b", "y"}});
  std::string flipped = whole;
  flipped[20] = '!';
  // Writes a far too large file size into the archive's header. It has the same digits as the right one (3000
  // in octal), so that the checksum still matches.
  const std::string endless = std::string(whole).replace(124, 11, "56700000000");
  for (const std::string& bytes : {std::string("<html>not found</html>"), std::string(), flipped, endless,
                                   whole.substr(0, 2000), whole.substr(0, 3584)}) {
    ExpectError expected("sound pack");
    const auto id = binder.BindArchive(Write("bad.pack", bytes));
    EXPECT_EQ(binder.StatusOf(id), Binder::Status::Error) << bytes.size();
    EXPECT_EQ(binder.Read("a"), std::nullopt);
    binder.Unbind(id);
    EXPECT_EQ(binder.StatusOf(id), Binder::Status::Removed);
  }
}

TEST_F(BinderTest, NoPathLeadsOutOfTheFolder) {
  Write("secret", "s");
  Write("inside/sheet", "cues");
  binder.BindFolder(folder / "inside", "sound/");
  EXPECT_EQ(binder.Read("sound/sheet"), "cues");
  for (const std::string path : {"sound/../secret", "sheet", "sound/", "sound/x/../../secret"}) {
    EXPECT_EQ(binder.Read(path), std::nullopt) << path;
  }
  EXPECT_EQ(binder.Read("sound/" + (folder / "secret").string()), std::nullopt);
}

}  // namespace
}  // namespace engine
