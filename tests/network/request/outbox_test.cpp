// What the player has paid for or written, until the server has answered it.
#include <gmock/gmock.h>

#include "tests/network/request/offline.h"

namespace {

using network::Repeat;
using network::RequestBody;
using network::Wait;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kNote[] = "http://game/api/my/notes/7", kName[] = "http://game/api/my/player";

RequestBody Words(const std::string& words) {
  RequestBody body;
  body.json = body.toSign = words;
  return body;
}

struct Outbox : OfflineClient, testing::Test {
  Outbox() {
    user.playerId = "aoi";
    user.SetSecretKey("secret");
    place = {{{35.5, 139.25}}, 1700000000123};
    listener = Wait::onNews.Add(
        [this](const auto& text, const auto& subject) { news.push_back(text + " " + subject); });
  }
  ~Outbox() override { Wait::onNews.Remove(listener); }

  // What a player has asked for, who doesn't wait for the answer.
  std::shared_ptr<Wait> Write(const std::string& path, const std::string& words) {
    const auto wait = std::make_shared<Wait>();
    wait->notice = {"DONE", "REFUSED", words};
    const Wait::Scope scope(wait);
    const auto request = std::make_shared<Probe>(path);
    request->PutJson(Repeat::Kept, Words(words),
                     request->WithNothing([this, words] { done.push_back(words); }));
    wait->isLeft = true;
    return wait;
  }
  // The server gets these words next, however long that takes, and answers so.
  std::string Answer(const std::string& url, int status, const std::string& body = "{}") {
    for (int second = 0; second < 400 && !plugin.IsWaiting(url); ++second) engine.Step(1);
    const std::string words = plugin.IsWaiting(url) ? plugin.Waiting(url).body.value_or("") : "nothing";
    if (plugin.IsWaiting(url)) plugin.Answer(url, status, body);
    Frames();
    return words;
  }
  // The game ends, and begins again.
  void Restart() {
    connections.Close();
    for (const std::string& url : plugin.TakeSent()) {
      if (plugin.IsWaiting(url)) plugin.Answer(url);  // to nobody
    }
    dialogs.clear();
    window.Create();
    connections.Open();
    network::ResumeChanges();
    Frames();
  }

  std::vector<std::string> done, news;
  std::uint64_t listener;
};

TEST_F(Outbox, ThePlayersLastWordStandsInTheEnd) {
  Write("/my/notes/7", "OLD");
  Frames();
  Answer(kNote, 500);
  const auto old = Write("/my/notes/7", "OLD");  // takes the first one up
  EXPECT_TRUE(old->hasWritten);
  Write("/my/notes/7", "NEW");
  EXPECT_FALSE(old->hasWritten) << "no notice tells of words that have been overtaken";
  Write("/my/player", "Aoi");
  Write("/my/notes/7", "OLD");
  EXPECT_EQ(Answer(kName, 200), "Aoi") << "another thing doesn't wait";
  EXPECT_EQ(Answer(kNote, 200), "OLD");
  EXPECT_EQ(Answer(kNote, 200), "NEW");
  EXPECT_EQ(Answer(kNote, 200), "OLD") << "again, after all";
  EXPECT_THAT(done, ElementsAre("Aoi", "OLD", "NEW", "OLD"));
}

// None of these answers says what became of the change.
TEST_F(Outbox, OnlyTheServiceItselfCanRefuseAChangeAlsoAfterARestart) {
  const std::pair<int, std::string> kNoAnswers[] = {{503, ServerError(1800)}, {410, ""},
                                                    {401, ServerError(1101)}, {429, ServerError(1000)},
                                                    {403, "<html>"},          {404, ServerError(1302)},
                                                    {400, ServerError(1001)}};
  Write("/my/notes/7", "words");
  Frames();
  const auto first = plugin.Waiting(kNote);
  for (const auto& [status, body] : kNoAnswers) {
    SCOPED_TRACE(status);
    place.position->latitude += 1;
    EXPECT_EQ(Answer(kNote, status, body), "words");
    Restart();
  }
  EXPECT_THAT(news, IsEmpty());
  auto last = plugin.Waiting(kNote);
  for (const char* header : {"x-qmr-request-id", "x-location"})
    EXPECT_EQ(last.headers[header], first.headers.at(header)) << "as it was asked for";
  Answer(kNote, 200);
  EXPECT_THAT(news, ElementsAre("DONE words"));
  Restart();
  EXPECT_EQ(Answer(kNote, 200), "nothing");

  Write("/my/notes/7", "more");
  Restart();
  Answer(kNote, 400, ServerError(1000));
  EXPECT_THAT(news, ElementsAre("DONE words", "REFUSED more"));
  Restart();
  EXPECT_EQ(Answer(kNote, 200), "nothing");
}

TEST_F(Outbox, BelongsToOnePlayer) {
  Write("/my/notes/7", "words");
  user.playerId = "ren";
  Restart();
  EXPECT_EQ(Answer(kNote, 200), "nothing");
  user.playerId = "aoi";
  Restart();
  EXPECT_EQ(Answer(kNote, 200), "words");
}

// A note names its picture before the server does, and so does who changes a new note.
TEST_F(Outbox, WhatIsMadeGetsItsNameFromTheServer) {
  constexpr char kPictures[] = "http://game/api/my/notes/images", kNotes[] = "http://game/api/my/notes";
  const std::string bytes("\x89PNG\n\0\n", 7);
  const auto pictures = std::make_shared<Probe>("/my/notes/images");
  pictures->PostForm(Repeat::Kept, {{"image", bytes, "a.png", "image/png"}}, pictures->WithNothing(nullptr),
                     {.id = "<picture>", .thing = "note <note>"});
  const auto notes = std::make_shared<Probe>("/my/notes");
  notes->PostJson(Repeat::Kept, Words("with <picture>"), notes->WithNothing(nullptr),
                  {.id = "<note>", .thing = "note <note>"});
  const auto change = std::make_shared<Probe>("/my/notes/<note>");
  change->PutJson(Repeat::Kept, Words("without"), change->WithNothing(nullptr), {.thing = "note <note>"});
  Restart();
  EXPECT_EQ(plugin.Waiting(kPictures).form.at(0).data, bytes);
  Answer(kPictures, 200, R"({"data":{"imageId":"5"}})");
  Restart();
  EXPECT_EQ(Answer(kNotes, 200, R"({"data":{"note":{"id":"7"}}})"), "with 5");
  EXPECT_EQ(Answer(kNote, 200), "without");
}

}  // namespace
