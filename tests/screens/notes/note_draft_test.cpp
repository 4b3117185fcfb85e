/*
 * Writes two draft files by hand in the older format and reads them through NoteDraft. One is
 * found by the id of the note it changes, the other in the list of those left.
 */
#include "screens/notes/note_draft.h"

#include <gmock/gmock.h>

#include "engine/files/files.h"
#include "tests/network/request/game_client.h"

namespace screens {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

struct Drafts : GameClient, testing::Test {
  // The id is part of the file names below, so the two must agree.
  Drafts() { user.playerId = "aoi"; }
};

// The previous release had one draft for all new notes, and one for each existing note.
TEST_F(Drafts, OfTheReleaseBeforeAreRead) {
  for (const auto& [file, noteId] : {std::pair("note-aoi.draft", ""), {"note-aoi-7.draft", "7"}}) {
    engine::WriteFile(services.folders.state / file,
                      std::string(R"({"requestId":"a","title":"cherry","description":"","viewName":"town",)"
                                  R"("userDate":1700000000,"location":{"lat":35.5,"lng":139.25},)"
                                  R"("pictureName":"","mimeType":"","imageId":"","noteId":")") +
                          noteId + R"(","isRead":false})" + "\n");
  }
  NoteDraft::Edit now;
  now._workId = "7";
  const NoteDraftRef change = NoteDraft::BeginChangeOf(now)->FindLeft();
  ASSERT_NE(change, nullptr);
  EXPECT_EQ(change->note.title, "cherry");
  // Has to come before Left, which would otherwise find two drafts. Afterwards the one for a new
  // note remains, known by its empty noteId.
  change->Forget();
  const auto left = NoteDraft::Left();
  ASSERT_THAT(left, SizeIs(1));
  EXPECT_EQ(left[0]->noteId, "");
  EXPECT_EQ(left[0]->note._viewName, "town");
}

}  // namespace
}  // namespace screens
