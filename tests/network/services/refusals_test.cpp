/*
 * Makes the server refuse requests and checks what the client does with each refusal. A table
 * lists, for each operation, the error codes it knows and what its caller must hear. One loop
 * sends each operation through the same game, with the server set to refuse and then put back to
 * normal between the cases. Callbacks of different shapes are reduced to plain text by small
 * adapters, so one comparison fits them all. A second test looks for the signed text in the files
 * that the client writes.
 */
#include <gmock/gmock.h>

#include "engine/files/files.h"
#include "network/services/blocks.h"
#include "network/services/inventory.h"
#include "network/services/notes.h"
#include "network/services/shops.h"
#include "network/services/spots.h"
#include "tests/network/services/player.h"

namespace {

using namespace services::Block;
using namespace services;
using std::make_shared;

using Tell = std::function<void(const std::string&)>;

// Returns a failure callback that reports its reason as a number.
auto Number(const Tell& tell) {
  // The generic parameter accepts the separate reason enum of each service, so a reason with the
  // value 2 is told as "2". The callback is copied because the reply arrives after send has
  // returned.
  return [tell](auto reason) { tell(std::to_string(static_cast<int>(reason))); };
}
// For operations whose failure callback has no argument. The fixed word still shows that it was
// called, and how often.
auto Nothing(const Tell& tell) {
  return [tell] { tell("failed"); };
}

// Marks operations that recognise their codes under any HTTP status. The test then sends 409.
constexpr int kAny = 0;
enum Kind { Read, Write };  // unless refused, a failed read is repeated for minutes

// One operation with the refusals it knows. The request in send has no success callback, or null
// for it, so the text can only come from the failure path.
struct Case {
  const char* operation;
  Kind kind;
  int status;                                         // HTTP status of the refusals
  std::vector<std::pair<int, const char*>> refusals;  // error code, and what the caller is told
  std::function<void(const Tell&)> send;
  std::vector<int> shown = {};  // codes whose message the player reads
};

// The id becomes the last part of the request's address, so an edit without one would not name a
// note.
records::Notes::NoteEdit Edit() {
  records::Notes::NoteEdit edit;
  edit._workId = "a";
  return edit;
}

// clang-format off
const Case kCases[] = {
    {"visit", Write, 400, {{1004, "failed"}},
     [](const Tell& t) { make_shared<StatesVisit>()->Put({}, nullptr, Nothing(t)); }, {1004}},
    {"tap", Write, 400, {{1004, "1"}, {1022, "2"}},
     [](const Tell& t) { make_shared<StatesTap>()->Put({}, nullptr, Number(t)); }, {1004}},
    {"remote", Write, 400, {{1007, "1"}, {1022, "2"}},
     [](const Tell& t) { make_shared<StatesRemote>()->Put({}, nullptr, Number(t)); }},
    {"random", Write, 400, {{1401, "1"}, {1000, "1"}, {1008, "2"}},
     [](const Tell& t) { make_shared<StatesRandom>()->Put(nullptr, Number(t)); }},
    {"range paint", Write, 400, {{1000, "failed"}, {1008, "failed"}},
     [](const Tell& t) { make_shared<StatesRangePaint>()->Put({}, nullptr, Nothing(t)); }},
    {"receipt", Write, kAny, {{1000, "failed"}, {1011, "failed"}},
     [](const Tell& t) { make_shared<MyWalkStonesShop>()->Post({}, nullptr, Nothing(t)); }},
    {"check-in", Write, kAny, {{1026, "1026"}, {1303, "1303"}, {1027, "1027"}},
     [](const Tell& t) { make_shared<MySpotsCheckin>()->Put("a", nullptr, t); }},
    {"speed", Write, kAny, {{1000, "failed"}, {1500, "failed"}},
     [](const Tell& t) { make_shared<MySpeeds>()->Post(nullptr, Nothing(t)); }},
    {"change player", Write, 404, {{1300, "failed"}},
     [](const Tell& t) { make_shared<MyPlayer>()->Put({}, nullptr, Nothing(t)); }},
    {"rename player", Write, kAny, {{1021, "failed"}},
     [](const Tell& t) { make_shared<MyPlayer>()->Put({}, nullptr, Nothing(t)); }},
    {"new player", Write, kAny, {{1021, "1"}, {1052, "2"}, {1025, "3"}},
     [](const Tell& t) { make_shared<MyPlayers>(*network::hooks.account)->Post({}, nullptr, Number(t)); }},
    {"earlier game", Read, 400, {{1029, "1029"}, {1030, "1030"}, {1031, "1031"}, {1032, "1032"}},
     [](const Tell& t) { make_shared<MyPlayerPredecessorMigrate>()->Get("a", nullptr, t); }},
    {"take over", Write, 400, {{1004, "failed"}, {1022, "failed"}},
     [](const Tell& t) { make_shared<MyPlayerPredecessorMigrate>()->Post("a", nullptr, Nothing(t)); }},
    {"use item", Write, kAny,
     {{1010, "1010"}, {1012, "1012"}, {1013, "1013"}, {1014, "1014"}, {1015, "1015"}, {1016, "1016"},
      {1017, "1017"}, {1018, "1018"}, {1019, "1019"}, {1020, "1020"}, {1023, "1023"}, {1300, "1300"}},
     [](const Tell& t) { make_shared<MyInventory>()->UsePost(1, 1, nullptr, t); }},
    {"sell items", Write, kAny, {{1009, "1009"}},
     [](const Tell& t) { make_shared<MyInventory>()->SellPost({}, nullptr, t); }},
    {"more room", Write, kAny, {{1010, "failed"}},
     [](const Tell& t) { make_shared<MyInventory>()->ExpandPost({}, nullptr, Nothing(t)); }},
    {"buy", Write, 400, {{1005, "1"}, {1006, "2"}, {1011, "3"}, {1008, "4"}},
     [](const Tell& t) { make_shared<MyBillingItemsShop>()->Post({}, nullptr, Number(t)); }},
    {"place of a note", Read, kAny, {{1053, "0"}, {1054, "1"}},
     [](const Tell& t) { make_shared<MyNotes>()->GetValidate({}, nullptr, Number(t)); }},
    {"new note", Write, kAny, {{1053, "1"}, {1054, "2"}, {1055, "3"}},
     [](const Tell& t) { make_shared<MyNotes>()->Post({}, nullptr, Number(t)); }},
    {"read note", Read, kAny, {{1304, "0"}},
     [](const Tell& t) { make_shared<MyNotes>()->Get("a", nullptr, Number(t)); }},
    {"edit note", Write, kAny, {{1304, "4"}},
     [](const Tell& t) { make_shared<MyNotes>()->Put(Edit(), nullptr, Number(t)); }},
    {"delete note", Write, kAny, {{1304, "4"}},
     [](const Tell& t) { make_shared<MyNotes>()->Delete("a", nullptr, Number(t)); }},
    {"picture", Write, kAny, {{1056, "0"}},
     [](const Tell& t) { make_shared<MyNotes>()->PostImage("x", "x", "x", nullptr, Number(t)); }},
};
// clang-format on

// Every refusal that an operation knows reaches its caller, once and without a dialog. For an operation that
// doesn't know it, the same code is an ordinary failure.
TEST(Refusals, ReachTheCaller) {
  Player game;
  game.SignUp();
  // Sends one operation while the server refuses everything below /my/, and returns all that the
  // caller heard, in order. A dialog is added as the word "dialog". Returning a list and not one
  // text lets the test notice a callback that runs twice.
  const auto outcome = [&](const Case& c, int status, int code) {
    // The high number of times makes sure that a repeated request is refused as well and can't
    // succeed by chance.
    game.server.Misbehave({.path = "/my/", .times = 1000, .status = status, .code = code, .message = "だめ"});
    game.messages.clear();
    std::vector<std::string> heard;
    {
      const network::Wait::Scope scope(make_shared<network::Wait>());  // a dialog needs a player who waits
      c.send([&](const std::string& what) { heard.push_back(what); });
    }
    game.RunUntil([&] { return !heard.empty() || !game.dialogs.empty(); });
    // A few more frames after the first result, so that a second callback or a late dialog still
    // gets into the list.
    for (int i = 0; i < 3; ++i) game.engine.Step(0);
    if (!game.dialogs.empty()) heard.push_back("dialog");
    // All cases share one game, so open dialogs, the window and the server's behaviour are reset
    // before the next one.
    game.dialogs.clear();
    game.window.Create();
    game.server.Behave();
    return heard;
  };
  for (const Case& c : kCases) {
    for (const auto& [code, told] : c.refusals) {
      SCOPED_TRACE(std::string(c.operation) + " " + std::to_string(code));
      EXPECT_THAT(outcome(c, c.status == kAny ? 409 : c.status, code), testing::ElementsAre(told));
      const bool isShown = std::find(c.shown.begin(), c.shown.end(), code) != c.shown.end();
      // The bool serves as the length of the vector: one message if the code is listed in shown,
      // otherwise none.
      EXPECT_EQ(game.messages, std::vector<std::string>(isShown, "だめ"));
      // Under another status the code is unknown to the operation, so a dialog must appear in
      // place of the callback. For example, 1004 on a visit is told as "failed" with 400 but gives
      // a dialog with 409. Reads are left out because they would be repeated, and operations with
      // kAny have no other status to try.
      if (c.kind == Write && c.status != kAny) {
        EXPECT_THAT(outcome(c, 409, code), testing::ElementsAre("dialog"));
      }
    }
  }
}

// If the server rejects a signature, the reason can only be found if the report contains the signed text.
TEST(Refusals, OfASignatureIsReported) {
  Player game;
  game.SignUp();
  game.server.Misbehave({.path = "/my/blockPercents", .status = 404, .code = 1302});
  make_shared<MyBlockPercents>()->Put({"a", "b"}, nullptr);
  // This refusal doesn't end the request, which is queued to be sent again. The queued retry is
  // the sign that the reply has been handled.
  game.RunUntil([&] { return game.connections.HasRetries(); });
  std::string reports;
  // Joins all files below the game's folder, so the test doesn't depend on which of them holds the
  // report. Entries that can't be read count as empty.
  for (const auto& file : std::filesystem::recursive_directory_iterator(game.folder.path)) {
    reports += engine::ReadFile(file.path()).value_or("");
  }
  EXPECT_THAT(reports, testing::HasSubstr("[MyBlockPercents] Invalid Signature(StringToSign: blockIds=a,b)"));
}

}  // namespace
