#include "engine/canvas/text.h"
#include "engine/files/files.h"
#include "engine/files/full_folders.h"
#include "tests/field/city/square_town.h"
#include "tests/field/interface.h"
#include "tests/support/full_disk.h"
#include "tests/support/log_guard.h"

namespace field {

namespace {

using testing::Each;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

class WalkOfAPlayer : public SquareTown {
 protected:
  WalkOfAPlayer() { Frames(1); }

  // So many steps to the east, each just long enough to be kept.
  void Walk(glm::vec3 at, int steps) {
    for (; steps > 0; --steps, at.x += 3.01f, ++now) {
      city.visits().CheckInArea(at, kRadius);
      walk->Pass(at, kRadius);
      Frames(1);
    }
  }
  void Wait(float seconds) {
    client.engine.Step(seconds);
    Frames(20);
  }
  // As a killed game is.
  void StartAnew() {
    engine::Destroy(*walk);
    Frames(1);
    walk = client.managers.Add<KeptWalk>(map, game.work);
  }
  std::vector<std::filesystem::path> Files() const {
    std::vector<std::filesystem::path> files;
    for (const auto& file : std::filesystem::directory_iterator(client.services.folders.state)) {
      if (file.path().extension() == ".jsonl") files.push_back(file.path());
    }
    return files;
  }

  static constexpr float kRadius = 10, kPatience = 16;
  static inline const glm::vec3 kUnknown{5000, 0, 0};  // no tile has come from there
  Interface interface { client.engine, game };
  engine::Ref<KeptWalk> walk = client.managers.Add<KeptWalk>(map, game.work);
};

TEST_F(WalkOfAPlayer, IsForgottenOnceTheBlocksAreVisitedAndTheWayIsCounted) {
  ApplyTile();
  Frames();
  Walk(Middle(3, 1), 100);
  EXPECT_GE(requests.size(), 3);
  Wait(kPatience);
  EXPECT_THAT(Files(), SizeIs(1));
  walk->OnCounted((now - 30) * 1000);
  StartAnew();
  Walk(Middle(3, 1), 1);
  Frames(20);
  ASSERT_THAT(walks, SizeIs(1)) << "the last steps of a run";
  EXPECT_THAT(walks[0], SizeIs(29));
  Wait(kPatience);
  walk->OnCounted(now * 1000);
  EXPECT_THAT(Files(), IsEmpty());
}

// The map isn't open, say, and nobody asks for the way.
TEST_F(WalkOfAPlayer, OnKnownStreetsIsSentWhereItIsNotCounted) {
  ApplyTile();
  Frames();
  Walk(Middle(3, 1), 100);
  Wait(kPatience);
  EXPECT_THAT(walks, IsEmpty());
  Wait(150);
  ASSERT_THAT(walks, SizeIs(1));
  EXPECT_THAT(walks[0], SizeIs(100));
  EXPECT_THAT(Files(), IsEmpty());
}

TEST_F(WalkOfAPlayer, IsSentFromWhereNothingIsKnown) {
  mostPoints = 60;
  Walk(kUnknown, 101);
  EXPECT_THAT(walks, IsEmpty()) << "it may still be settled";
  Wait(kPatience);
  ASSERT_THAT(walks, SizeIs(2));
  EXPECT_THAT(walks[0], SizeIs(101));
  EXPECT_THAT(walks[1], SizeIs(41)) << "what the server has left over";
  EXPECT_THAT(walks[0], Each(testing::Field(&KeptWalk::Points::value_type::foreground, true)));
  EXPECT_THAT(interface.Words(), HasSubstr("4ブロックを塗りました"));
  EXPECT_THAT(Files(), IsEmpty());
  Wait(kPatience);
  EXPECT_THAT(walks, SizeIs(2)) << "only once, where the player stands now, too";
}

TEST_F(WalkOfAPlayer, OutlivesTheGameAndAServerInTrouble) {
  errorCode = 1500;
  Walk(kUnknown, 234);
  for (int attempt = 1; attempt <= 3; ++attempt) {
    Wait(kPatience);
    EXPECT_THAT(walks, SizeIs(attempt));
  }
  ASSERT_THAT(Files(), SizeIs(1));
  // The last moment of another run.
  engine::AppendToFile(Files()[0], R"({"lng":139.7,"lat":135.6,"timestamp":1,"radius":10}
{"lng":139.7,"la)");
  Walk(kUnknown + glm::vec3(0, 0, 500), 1);

  StartAnew();
  errorCode = 0;
  walks.clear();
  Walk(kUnknown, 1);
  Frames(20);
  ASSERT_THAT(walks, SizeIs(2));
  EXPECT_EQ(walks[0].size() + walks[1].size(), 235);
}

TEST_F(WalkOfAPlayer, LiesOnTheDiskAsSoonAsThereIsRoom) {
  const ExpectError expected("can't save");
  engine::FullFolders::tryEvery = std::chrono::milliseconds(0);
  errorCode = 1500;
  {
    const FullDisk disk(1000);  // in the midst of a point
    Walk(kUnknown, 100);
    EXPECT_FALSE(walk->isWritten());
    StartAnew();  // by the title
    EXPECT_FALSE(KeptWalk::WriteLeft());
    Walk(kUnknown, 1);
  }
  Wait(1);
  EXPECT_TRUE(walk->isWritten());
  StartAnew();
  errorCode = 0;
  walks.clear();
  Walk(kUnknown, 1);
  Frames(20);
  ASSERT_THAT(walks, SizeIs(1));
  EXPECT_THAT(walks[0], SizeIs(101));
}

}  // namespace

}  // namespace field
