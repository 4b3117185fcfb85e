// Tests the outbox, which keeps the player's purchases and texts until the server has answered them.
#include <gmock/gmock.h>

#include "engine/files/files.h"
#include "engine/files/full_folders.h"
#include "tests/network/request/offline.h"
#include "tests/support/full_disk.h"

namespace {

using network::Repeat;
using network::RequestBody;
using network::Wait;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kNote[] = "http://game/api/my/notes/7", kName[] = "http://game/api/my/player";

// Uses the same text as body and as text to sign, so that a test can compare the sent body with
// plain words.
RequestBody Words(const std::string& words) {
  RequestBody body;
  body.json = body.toSign = words;
  return body;
}

// Records outcomes in two ways. `done` is filled by the callbacks of requests, which are lost when
// the game ends, and `news` by notices from Wait::onNews, which can still come after a restart.
struct Outbox : OfflineClient, testing::Test {
  Outbox() {
    // The id is part of the name of the folder with the kept changes, here changes-aoi, so it is
    // set before anything is written.
    user.playerId = "aoi";
    user.SetSecretKey("secret");
    place = {{{35.5, 139.25}}, 1700000000123};
    listener = Wait::onNews.Add(
        [this](const auto& text, const auto& subject) { news.push_back(text + " " + subject); });
  }
  // onNews is static and outlives the fixture, while the listener captures `this`.
  ~Outbox() override { Wait::onNews.Remove(listener); }

  // Sends a change, without the player waiting for the reply.
  std::shared_ptr<Wait> Write(const std::string& path, const std::string& words) {
    const auto wait = std::make_shared<Wait>();
    wait->notice = {"DONE", "REFUSED", words};
    // The scope must exist before the request is made, because it ties the request to this wait
    // and its notice.
    const Wait::Scope scope(wait);
    const auto request = std::make_shared<Probe>(path);
    request->PutJson(Repeat::KeptWord, Words(words),
                     request->WithNothing([this, words] { done.push_back(words); }));
    wait->isLeft = true;
    return wait;
  }
  // Whether a request is sent to the address, even after a long pause.
  bool IsSent(const std::string& url) {
    // Steps of a second get past the pauses between retries, for at most 400 seconds of game time.
    // If the request is already there, no time passes.
    for (int second = 0; second < 400 && !plugin.IsWaiting(url); ++second) engine.Step(1);
    return plugin.IsWaiting(url);
  }
  // Answers the next request to the address, and returns the request's body.
  std::string Answer(const std::string& url, int status, const std::string& body = "{}") {
    // "nothing" means that no request came in all that time, while a request without a body gives
    // an empty text. The body is read first, because answering takes the request away.
    const std::string words = IsSent(url) ? plugin.Waiting(url).body.value_or("") : "nothing";
    if (plugin.IsWaiting(url)) plugin.Answer(url, status, body);
    Frames();
    return words;
  }
  // Ends the game, and starts it again.
  void Restart() {
    // Closing comes first, so that the replies below don't count as answers. The new outbox then
    // knows only what Resume reads from the disk, and that is how tests tell a saved change from
    // one held in memory.
    connections.Close();
    for (const std::string& url : plugin.TakeSent()) {
      if (plugin.IsWaiting(url)) plugin.Answer(url);  // the replies come too late for the closed game
    }
    dialogs.clear();
    window.Create();
    engine::Destroy(*outbox);
    Frames(1);
    outbox = managers.Add<network::Outbox>();
    connections.Open();
    outbox->Resume();
    Frames();
  }

  std::vector<std::string> done, news;
  std::uint64_t listener;
};

TEST_F(Outbox, ThePlayersLastWordStandsInTheEnd) {
  // The failed OLD may have reached the server, so it stays first in line. NEW and the later OLD
  // queue behind it instead of replacing it. An OLD joins a waiting one only while that is still
  // the latest word.
  Write("/my/notes/7", "OLD");
  Frames();
  Answer(kNote, 500);
  const auto old = Write("/my/notes/7", "OLD");  // the same text joins the waiting request
  EXPECT_TRUE(old->hasWritten);
  Write("/my/notes/7", "NEW");
  EXPECT_FALSE(old->hasWritten) << "no notice tells of words that have been overtaken";
  Write("/my/player", "Aoi");
  Write("/my/notes/7", "OLD");
  EXPECT_EQ(Answer(kName, 200), "Aoi") << "another thing doesn't wait";
  EXPECT_EQ(Answer(kNote, 200), "OLD");
  EXPECT_EQ(Answer(kNote, 200), "NEW");
  EXPECT_EQ(Answer(kNote, 200), "OLD") << "again, after all";
  // The first two writes of OLD became one request, so they appear here once.
  EXPECT_THAT(done, ElementsAre("Aoi", "OLD", "NEW", "OLD"));

  const auto last = Write("/my/notes/7", "LAST");
  const auto request = std::make_shared<Probe>("/my/notes/7");
  request->DeleteJson(Repeat::KeptWord, request->WithNothing(nullptr));
  EXPECT_FALSE(last->hasWritten) << "who deletes a note isn't told that it was saved";
  Restart();
  EXPECT_EQ(Answer(kNote, 200), "LAST");
  // This answers the DELETE, which has no words to compare. It still waited behind LAST after the
  // restart.
  Answer(kNote, 200);
  EXPECT_THAT(news, IsEmpty()) << "not after a restart either";
}

// None of these error replies says whether the server made the change.
TEST_F(Outbox, OnlyTheServiceItselfCanRefuseAChangeAlsoAfterARestart) {
  // Neither the status nor the code decides alone: 400 with 1001 and 429 with 1000 both leave the
  // change waiting, while 400 with 1000, at the end of this test, refuses it.
  const std::pair<int, std::string> kNoAnswers[] = {{503, ServerError(1800)}, {410, ""},
                                                    {401, ServerError(1101)}, {429, ServerError(1000)},
                                                    {403, "<html>"},          {404, ServerError(1302)},
                                                    {400, ServerError(1001)}};
  Write("/my/notes/7", "words");
  Frames();
  const auto first = plugin.Waiting(kNote);
  for (const auto& [status, body] : kNoAnswers) {
    SCOPED_TRACE(status);
    // The player moves before each reply, so a position read anew for each sending would show up
    // in x-location.
    place.position->latitude += 1;
    EXPECT_EQ(Answer(kNote, status, body), "words");
    Restart();
  }
  EXPECT_THAT(news, IsEmpty());
  // By now the change has been sent again after seven failures and seven restarts. Its request id
  // and place must still be those of the first sending.
  auto last = plugin.Waiting(kNote);
  for (const char* header : {"x-qmr-request-id", "x-location"})
    EXPECT_EQ(last.headers[header], first.headers.at(header)) << "as it was asked for";
  Answer(kNote, 200);
  EXPECT_THAT(news, ElementsAre("DONE words"));
  Restart();
  // An answered change must be gone from the disk too, or the restart would send it again.
  EXPECT_EQ(Answer(kNote, 200), "nothing");

  Write("/my/notes/7", "more");
  Restart();
  Answer(kNote, 400, ServerError(1000));
  EXPECT_THAT(news, ElementsAre("DONE words", "REFUSED more"));
  Restart();
  EXPECT_EQ(Answer(kNote, 200), "nothing");
}

TEST_F(Outbox, WhatTheReleaseBeforeHasKeptArrives) {
  // No request of this run stands behind the file, so Resume must get everything from its fields.
  // The notice "DONE x" is made of `done` and `subject`. Renaming a stored field would leave such
  // files unreadable after an update.
  engine::WriteFile(services.folders.state / "changes-aoi/000000007.change",
                    R"({"id":"a","thing":"note 7","path":"/my/notes/7","body":"words","toSign":"words",)"
                    R"("method":2,"place":"35.5,139.25","time":"1700000000123","done":"DONE",)"
                    R"("refused":"REFUSED","subject":"x","field":"","fileName":"","mimeType":""})"
                    "\n");
  outbox->Resume();
  EXPECT_EQ(Answer(kNote, 200), "words");
  EXPECT_THAT(news, ElementsAre("DONE x"));
}

TEST_F(Outbox, BelongsToOnePlayer) {
  Write("/my/notes/7", "words");
  // While another player is logged in, the words must be neither sent nor removed. They go out
  // when their writer is back.
  user.playerId = "ren";
  Restart();
  EXPECT_EQ(Answer(kNote, 200), "nothing");
  user.playerId = "aoi";
  Restart();
  EXPECT_EQ(Answer(kNote, 200), "words");
}

// The outbox knows the latest text that the player wrote, so that an editor can begin with it.
TEST_F(Outbox, KnowsThePlayersLastWordUntilItIsAnswered) {
  EXPECT_EQ(outbox->LastWord("/my/notes/7"), std::nullopt);
  Write("/my/notes/7", "OLD");
  Write("/my/notes/7", "NEW");
  Write("/my/player", "Aoi");
  // The name was written later, but the last word is kept separately for each path.
  EXPECT_EQ(outbox->LastWord("/my/notes/7"), "NEW");
  Restart();
  EXPECT_EQ(outbox->LastWord("/my/notes/7"), "NEW");
  Answer(kNote, 200);
  // That reply was for OLD. NEW is still unanswered, so an editor must go on showing it.
  EXPECT_EQ(outbox->LastWord("/my/notes/7"), "NEW");
  Answer(kNote, 200);
  EXPECT_EQ(outbox->LastWord("/my/notes/7"), std::nullopt);
}

TEST_F(Outbox, RefusedWordsStayUntilThePlayerHasReadThem) {
  Write("/my/notes/7", "OLD");
  Write("/my/notes/7", "NEW");
  Frames();
  // This refuses OLD while NEW waits behind it, so there is nothing for the player to read. The
  // next reply refuses NEW, which is then kept with the server's message.
  Answer(kNote, 409, ServerError(1400, "changed elsewhere"));
  EXPECT_EQ(outbox->FirstRefused(), nullptr) << "the player has had another word since";
  Answer(kNote, 409, ServerError(1400, "changed elsewhere"));
  Restart();
  const auto refused = outbox->FirstRefused();
  ASSERT_NE(refused, nullptr);
  EXPECT_EQ(refused->body + ": " + refused->refusal, "NEW: changed elsewhere");
  // Refused words are no longer sent and don't count as a last word, yet they survive restarts
  // until Forget removes them.
  EXPECT_EQ(Answer(kNote, 200), "nothing");
  EXPECT_EQ(outbox->LastWord("/my/notes/7"), std::nullopt);
  outbox->Forget(refused);
  Restart();
  EXPECT_EQ(outbox->FirstRefused(), nullptr);
}

// The server refuses to create a note. The player may change the note before or after that.
TEST_F(Outbox, WhatIsNeverMadeIsRefusedInItsLastWords) {
  constexpr char kNotes[] = "http://game/api/my/notes";
  const auto change = [](const std::string& words) {
    const auto request = std::make_shared<Probe>("/my/notes/new");
    // The shared thing ties this change to the creation of the note, although the two go to
    // different addresses. Without it, the outbox couldn't know that the change depends on that
    // note.
    request->PutJson(Repeat::KeptWord, Words(words), request->WithNothing(nullptr), {.thing = "note new"});
  };
  const auto refused = [this] {
    // The change must not be sent at all, since its note was never made. The 404 would only be
    // used if it were, and its message would then replace the expected "none left".
    EXPECT_EQ(Answer("http://game/api/my/notes/new", 404, ServerError(1304, "no such note")), "nothing");
    const auto first = outbox->FirstRefused();
    return first ? first->body + ": " + first->refusal : "";
  };
  const auto note = std::make_shared<Probe>("/my/notes");
  // The id given here is the name under which the note will exist, so /my/notes/new can be used
  // before the server has replied.
  note->PostJson(Repeat::KeptWord, Words("OLD"), note->WithNothing(nullptr),
                 {.id = "new", .thing = "note new"});
  change("NEW");
  Frames();
  Answer(kNotes, 403, ServerError(1055, "none left"));
  EXPECT_EQ(refused(), "NEW: none left");
  // Written after the refusal, these words replace NEW as the refused text but keep the reason
  // given for the creation.
  change("NEWER");
  EXPECT_EQ(refused(), "NEWER: none left");
}

TEST_F(Outbox, APurchaseThatTheServiceFailsAtHoldsUpNoOther) {
  constexpr char kShop[] = "http://game/api/my/shop";
  for (const char* what : {"map", "boat"}) {
    const auto request = std::make_shared<Probe>("/my/shop");
    request->PostJson(Repeat::KeptDeed, Words(what), request->WithNothing(nullptr), {.thing = "purse"});
    Frames();
    // Only the map gets the error. The boat, asked for in the next round, stays open and is sent
    // first while the map pauses, even though both share the thing "purse". Deeds don't queue
    // behind each other as words do.
    if (plugin.Waiting(kShop).body == "map") Answer(kShop, 500);
  }
  EXPECT_EQ(Answer(kShop, 200), "boat");
  EXPECT_EQ(Answer(kShop, 200), "map");
}

// The player checks in several times during a long outage. The server accepts one check-in a day, and counts
// the days on which they were made.
TEST_F(Outbox, WhatCostsNothingIsDoneOnceADay) {
  constexpr char kCheckin[] = "http://game/api/my/spots/checkin";
  constexpr std::int64_t kEvening = 1'700'060'300'000, kMinute = 60'000;  // 23:58:20 in Japan
  place.time = kEvening - 7 * kMinute;  // the player's last position is seven minutes old
  // The taps come at 23:58:20, 23:59:20 and 00:00:20 in Japan. The second falls on the same day as
  // the first and joins it, and the third starts a new day, so two requests remain.
  for (const std::int64_t time : {kEvening, kEvening + kMinute, kEvening + 2 * kMinute}) {
    clock.SetUnixTimeMillisecond(time);
    const auto wait = std::make_shared<Wait>();
    const Wait::Scope scope(wait);
    const auto request = std::make_shared<Probe>("/my/spots/checkin");
    request->PutJson(Repeat::KeptDeed, Words("shrine"), request->WithNothing(nullptr));
    Frames();
    wait->isLeft = true;
  }
  Restart();
  for (const std::int64_t time : {kEvening, kEvening + 2 * kMinute}) {
    // Five failures put long pauses between the tap and the reply that counts. The headers must
    // still tell the time of the tap and the older time of the position, not the time of sending.
    for (int i = 0; i < 5; ++i) Answer(kCheckin, 500);
    ASSERT_TRUE(IsSent(kCheckin));
    const auto& headers = plugin.Waiting(kCheckin).headers;
    EXPECT_EQ(headers.at("x-location-time"), std::to_string(place.time));
    EXPECT_NEAR(std::stod(headers.at("x-qmr-asked")), time, 1000) << "when it was tapped";
    EXPECT_EQ(Answer(kCheckin, 200), "shrine");
  }
  EXPECT_EQ(Answer(kCheckin, 200), "nothing");
}

TEST_F(Outbox, WhatHasNoRoomOnTheDiskIsWrittenOnceThereIsSome) {
  const ExpectError expected("can't save");
  // Without a minimum pause between tries, a few frames are enough for the next attempt at the
  // disk.
  engine::FullFolders::tryEvery = std::chrono::milliseconds(0);
  const auto folder = services.folders.state / "changes-aoi";
  // A plain file with the folder's name makes every save into that folder fail, as a disk without
  // room would.
  engine::WriteFile(folder, "in the way");
  Write("/my/notes/7", "words");
  Frames();
  EXPECT_EQ(engine::FullFolders::First()->path, folder) << "the player reads it";
  std::filesystem::remove(folder);
  for (int second = 0; second < 3; ++second) engine.Step(1);
  EXPECT_EQ(engine::FullFolders::First(), std::nullopt);
  // Only what is on the disk outlasts a restart, so this shows that the words were saved later,
  // and not merely kept in memory.
  Restart();
  EXPECT_EQ(Answer(kNote, 200), "words");
}

TEST_F(Outbox, TheFullDiskOfTheServerIsTold) {
  engine::FullFolders::tryEvery = std::chrono::milliseconds(0);
  const auto folder = services.folders.state / "server";
  engine::WriteFile(folder, "in the way");
  Write("/my/notes/7", "words");
  Frames();
  // The message of the reply holds the server's folder, which the client then reports like a full
  // folder of its own.
  Answer(kNote, 507, ServerError(1500, folder));
  EXPECT_EQ(engine::FullFolders::First()->path, folder);
  std::filesystem::remove(folder);
  std::filesystem::create_directory(folder);
  // No frame has run since the folder was put back, so First itself must find that the trouble is
  // over.
  EXPECT_EQ(engine::FullFolders::First(), std::nullopt);
  EXPECT_EQ(Answer(kNote, 200), "words");
}

// When the callback for the reply fails, the server has already made the change.
TEST_F(Outbox, ACallbackThatFailsDoesntSendTheChangeAgain) {
  const auto request = std::make_shared<Probe>("/my/notes/7");
  request->PutJson(Repeat::KeptWord, Words("words"),
                   request->WithNothing([] { throw std::runtime_error("broken"); }));
  Frames();
  Answer(kNote, 200);
  EXPECT_EQ(Answer(kNote, 200), "nothing");
}

// A note refers to its picture, and a change refers to its new note. These names must survive restarts.
TEST_F(Outbox, WhatIsMadeHasOneNameFromTheBeginning) {
  constexpr char kPictures[] = "http://game/api/my/notes/images", kNotes[] = "http://game/api/my/notes",
                 kNew[] = "http://game/api/my/notes/new";
  // The zero byte and the byte above 127 would not survive storage as plain text. The length is
  // given because the string would otherwise end at the zero.
  const std::string bytes("\x89PNG\n\0\n", 7);
  const auto pictures = std::make_shared<Probe>("/my/notes/images");
  // All three changes share the thing "note new", so they go out in the order in which they were
  // made: the picture, the note that refers to it, then the change to that note.
  pictures->PostForm(Repeat::KeptWord, {{"image", bytes, "a.png", "image/png"}},
                     pictures->WithNothing(nullptr), {.id = "cat", .thing = "note new"});
  const auto notes = std::make_shared<Probe>("/my/notes");
  notes->PostJson(Repeat::KeptWord, Words("with cat"), notes->WithNothing(nullptr),
                  {.id = "new", .thing = "note new"});
  const auto change = std::make_shared<Probe>("/my/notes/new");
  change->PutJson(Repeat::KeptWord, Words("without"), change->WithNothing(nullptr), {.thing = "note new"});
  Restart();
  EXPECT_EQ(plugin.Waiting(kPictures).form.at(0).data, bytes);
  EXPECT_EQ(plugin.Waiting(kPictures).headers.at("x-qmr-request-id"), "cat");
  Answer(kPictures, 200);
  // The note has now been through two restarts, one before and one after the picture was answered,
  // and must keep its id through both.
  Restart();
  ASSERT_TRUE(IsSent(kNotes));
  EXPECT_EQ(plugin.Waiting(kNotes).headers.at("x-qmr-request-id"), "new");
  EXPECT_EQ(Answer(kNotes, 200), "with cat");
  EXPECT_EQ(Answer(kNew, 200), "without");
}

// A player who writes two notes with the same words wants both.
TEST_F(Outbox, EqualWordsAboutTwoThingsAreSentTwice) {
  constexpr char kNotes[] = "http://game/api/my/notes";
  for (const char* note : {"a", "b"}) {
    const auto wait = std::make_shared<Wait>();
    const Wait::Scope scope(wait);
    const auto notes = std::make_shared<Probe>("/my/notes");
    // Address and words are equal here, so only the id and the thing keep the second note from
    // joining the first, as equal words about one note would.
    notes->PostJson(Repeat::KeptWord, Words("words"),
                    notes->WithNothing([this, note] { done.push_back(note); }),
                    {.id = note, .thing = std::string("note ") + note});
    Frames();
    wait->isLeft = true;
  }
  // Ends when no further request comes within the time that Answer allows, so a third sending
  // would show up in `done`.
  while (Answer(kNotes, 200) != "nothing") {
  }
  EXPECT_THAT(done, testing::UnorderedElementsAre("a", "b"));
}

// Until the server has answered, the player's text is always in the draft or in the outbox. After that, it is
// in neither.
TEST_F(Outbox, ADraftGoesWhenItsWordsAreOnTheDiskOrAnswered) {
  const ExpectError expected("can't save");
  engine::FullFolders::tryEvery = std::chrono::milliseconds(0);
  const auto draft = services.folders.state / "a.draft", folder = services.folders.state / "changes-aoi";
  // Does what an editor does: it leaves the text in a draft file and then hands over the same
  // words. The draft is named relative to the state folder, and the outbox removes it.
  const auto save = [&](const std::string& words) {
    engine::WriteFile(draft, words);
    const auto request = std::make_shared<Probe>("/my/notes/7");
    request->PutJson(Repeat::KeptWord, Words(words), request->WithNothing(nullptr), {.draft = "a.draft"});
    Frames();
  };
  const auto isThere = [&] { return std::filesystem::exists(draft); };

  save("written");
  EXPECT_FALSE(isThere());
  // Puts the draft back although its change is already saved. Resume must remove it, or the player
  // would find a text that has long been handed over.
  engine::WriteFile(draft, "the game was killed before it had gone");
  Restart();
  EXPECT_FALSE(isThere());
  Answer(kNote, 200);

  // From here on the outbox can't save, so a change is only in memory and its draft must stay
  // until the reply.
  std::filesystem::remove_all(folder);
  engine::WriteFile(folder, "in the way");
  save("answered");
  EXPECT_TRUE(isThere());
  Answer(kNote, 200);
  EXPECT_FALSE(isThere());

  // The restart loses a change that was never saved. The draft is then the only copy of the text.
  save("never sent");
  Restart();
  EXPECT_TRUE(isThere());
  EXPECT_EQ(Answer(kNote, 200), "nothing");

  // Once the save succeeds, the draft goes at that moment, before the server has replied.
  save("written in the end");
  std::filesystem::remove(folder);
  for (int second = 0; second < 3; ++second) engine.Step(1);
  EXPECT_FALSE(isThere());
  EXPECT_EQ(Answer(kNote, 200), "written in the end");
}

// On a nearly full disk, a small change may still be saved. It must not use the file of another change that
// is about to be removed.
TEST_F(Outbox, EachHasItsOwnFileOnANearlyFullDisk) {
  const ExpectError expected("can't save");
  engine::FullFolders::tryEvery = std::chrono::milliseconds(0);
  constexpr char kPictures[] = "http://game/api/my/notes/images";
  // The 5000 letters don't fit under the limit of 4000, so the first note has no file yet, while
  // the picture and the small note have room.
  auto disk = std::make_unique<FullDisk>(4000);
  Write("/my/notes/7", std::string(5000, 'x'));
  const auto pictures = std::make_shared<Probe>("/my/notes/images");
  pictures->PostForm(Repeat::KeptWord, {{"image", "bytes", "a.png", "image/png"}},
                     pictures->WithNothing(nullptr), {.id = "cat"});
  Frames();
  // The reply makes the picture's file ready for removal just before the small note is written. If
  // the note took over that file, the removal would delete it as well.
  Answer(kPictures, 200, R"({"data":{"imageId":"cat"}})");
  Write("/my/notes/8", "small");
  Frames();
  // With room again, the steps let pending saves and removals happen. The restart then shows
  // whether the small note is still on the disk.
  disk.reset();
  for (int second = 0; second < 3; ++second) engine.Step(1);
  Restart();
  EXPECT_EQ(Answer("http://game/api/my/notes/8", 200), "small");
}

// Each notice names the change that it is about, even if several changes use the same address.
TEST_F(Outbox, EveryOutcomeIsToldButThatOfOvertakenWords) {
  struct Change {
    Repeat repeat;
    const char *thing, *words;
  };
  // The two deeds have no thing and both stand. Ren overtakes Aoi under "name", and the coat
  // belongs to another thing. Five refusals therefore give four notices, with none for Aoi.
  const Change kChanges[] = {{Repeat::KeptDeed, "", "shrine"},
                             {Repeat::KeptDeed, "", "bridge"},
                             {Repeat::KeptWord, "name", "Aoi"},
                             {Repeat::KeptWord, "name", "Ren"},
                             {Repeat::KeptWord, "costume", "coat"}};
  for (const Change& change : kChanges) {
    const auto wait = std::make_shared<Wait>();
    wait->notice = {"DONE", "REFUSED", change.words};
    const Wait::Scope scope(wait);
    const auto request = std::make_shared<Probe>("/my/player");
    request->PutJson(change.repeat, Words(change.words), request->WithNothing(nullptr),
                     {.thing = change.thing});
    wait->isLeft = true;
  }
  Frames();
  for (int i = 0; i < 5; ++i) Answer(kName, 400, ServerError(1000));
  EXPECT_THAT(
      news, testing::UnorderedElementsAre("REFUSED shrine", "REFUSED bridge", "REFUSED Ren", "REFUSED coat"));
}

}  // namespace
