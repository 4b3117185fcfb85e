#include <fmt/format.h>
#include <gmock/gmock.h>

#include "tests/network/request/offline.h"

namespace {

using framework::Transfer;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kUrl[] = "http://game/api/my/x";
constexpr int kNoAnswer = 0;

struct FailingClient : OfflineClient {
  // Answers the waiting request, if there is one, and lets the longest pause between attempts pass.
  void Answer(int status, const std::string& body = "") {
    if (status == kNoAnswer) {
      engine.Step(30);
    } else {
      plugin.Answer(kUrl, status, body);
    }
    Frames();
    engine.Step(100);
    Frames();
  }
  bool WaitForAttempt() {
    constexpr float kLongestPause = 360, kStep = 10;
    for (float passed = 0; passed < kLongestPause; passed += kStep) {
      if (!plugin.TakeSent().empty()) return true;
      engine.Step(kStep);
    }
    return false;
  }
  // Gives the same answer to all attempts until a dialog opens, or until it is clear that none will.
  std::string Outcome(int status, const std::string& body) {
    constexpr std::size_t kMany = 20;
    Frames();
    std::size_t attempts = 0;
    while (dialogs.empty() && attempts < kMany && WaitForAttempt()) {
      ++attempts;
      Answer(status, body);
    }
    if (dialogs.empty()) return attempts == kMany ? "repeated" : "dropped";
    constexpr const char* kTypes[] = {
        "",           "Error",          "Retry",         "Warning", "Ban", "Maintenance",
        "AppVersion", "RefreshSession", "ServerUpgraded"};
    const GameClient::OpenDialog& dialog = dialogs.front();
    return fmt::format("{} x, {} {} {}", attempts, kTypes[static_cast<int>(dialog.type)], dialog.message,
                       dialog.code);
  }
};

enum class Kind { Get, Post, Put, Delete };
using network::Repeat;
using network::Wait;

void Ask(Probe& request, Kind kind, std::function<void()> then = nullptr) {
  const auto onSuccess = request.WithNothing(std::move(then));
  switch (kind) {
    case Kind::Get:
      return request.GetJson(onSuccess);
    case Kind::Post:
      return request.PostJson(Repeat::ById, {}, onSuccess);
    case Kind::Put:
      return request.PutJson(Repeat::Harmless, {}, onSuccess);
    case Kind::Delete:
      return request.DeleteJson(Repeat::ById, onSuccess);
  }
}

// A dialog only opens if the server refuses something for which the player waits, or if the whole session is
// affected.
TEST(FailurePolicy, DecidesByStatusVerbAndWhetherThePlayerWaits) {
  constexpr char kAgain[] = "repeated";
  struct Case {
    Kind kind;
    int status;
    std::string waitedFor, byItself;
    std::string body = "";
  };
  const Case cases[] = {
      {Kind::Get, 404, kAgain, kAgain, ServerError(1300)},
      {Kind::Get, 302, kAgain, kAgain},
      {Kind::Get, kNoAnswer, kAgain, kAgain},
      {Kind::Post, Transfer::kNeverConnected, kAgain, kAgain},
      {Kind::Delete, Transfer::kConnectionBroken, kAgain, kAgain},
      {Kind::Post, kNoAnswer, kAgain, kAgain},
      {Kind::Put, 503, kAgain, kAgain},
      {Kind::Post, 400, kAgain, kAgain, "<html>"},
      {Kind::Delete, 429, kAgain, kAgain, ServerError(1000)},
      {Kind::Post, 400, "1 x, Error ERROR_POST_PUT_DELETE 1000", kAgain, ServerError(1000)},
      {Kind::Put, 404, "1 x, Error ERROR_POST_PUT_DELETE 1300", kAgain, ServerError(1300)},
      {Kind::Get, 400, "1 x, Maintenance later ", "1 x, Maintenance later ", ServerError(1800, "later")},
      {Kind::Put, 403, "1 x, Ban bye ", "1 x, Ban bye ", ServerError(2000, "bye")},
      {Kind::Post, 403, "1 x, Ban frozen ", "1 x, Ban frozen ", ServerError(2001, "frozen")},
      {Kind::Get, 403, "1 x, Warning don't ", "1 x, Warning don't ", ServerError(2002, "don't")},
      {Kind::Get, 410, "1 x, ServerUpgraded SYSTEM_ENDPOINT_UPGRADED ",
       "1 x, ServerUpgraded SYSTEM_ENDPOINT_UPGRADED ", ServerError(1500)},
      {Kind::Get, 401, "1 x, RefreshSession ERROR_UNAUTHORIZED_PLAYER_SESSION_REVOKED ",
       "1 x, RefreshSession ERROR_UNAUTHORIZED_PLAYER_SESSION_REVOKED ", ServerError(1101)},
  };
  for (const Case& c : cases) {
    for (const bool isWaitedFor : {true, false}) {
      SCOPED_TRACE(fmt::format("verb {}, status {}, {}", static_cast<int>(c.kind), c.status, isWaitedFor));
      FailingClient client;
      const auto wait = isWaitedFor ? std::make_shared<Wait>() : nullptr;
      {
        const Wait::Scope scope(wait);
        Ask(*std::make_shared<Probe>(), c.kind);
      }
      EXPECT_EQ(network::Exchange::IsAnyWaitedFor(), isWaitedFor);
      EXPECT_EQ(client.Outcome(c.status, c.body), isWaitedFor ? c.waitedFor : c.byItself);
    }
  }
}

TEST(FailurePolicy, AttemptsComeQuicklyWhileThePlayerWaits) {
  FailingClient client;
  const auto wait = std::make_shared<Wait>();
  bool isDone = false;
  {
    const Wait::Scope scope(wait);
    Ask(*std::make_shared<Probe>(), Kind::Put, [&] { isDone = true; });
  }
  const auto fail = [&] {  // returns the seconds until the next attempt
    client.plugin.Answer(kUrl, 500, "");
    client.Frames();
    int seconds = 0;
    for (; client.plugin.TakeSent().empty(); ++seconds) client.engine.Step(1);
    return seconds;
  };
  client.Frames();
  client.plugin.TakeSent();
  for (int i = 0; i < 8; ++i) EXPECT_LE(fail(), 8);
  wait->isLeft = true;
  EXPECT_GT(fail(), 100);
  client.plugin.Answer(kUrl, 200, "{}");
  client.Frames();
  EXPECT_TRUE(isDone);
}

// A refused change must not be repeated, as it might succeed when the player has long given it up.
TEST(FailurePolicy, ARefusedChangeEndsAlsoForThePlayerWhoHasLeftTheWait) {
  FailingClient client;
  const auto wait = std::make_shared<Wait>();
  wait->notice = {"DONE", "REFUSED", "subject"};
  std::string news;
  const auto listener = Wait::onNews.Add(
      [&](const std::string& text, const std::string& subject) { news += text + " " + subject; });
  {
    const Wait::Scope scope(wait);
    Ask(*std::make_shared<Probe>(), Kind::Post);
  }
  client.Frames();
  wait->isLeft = true;
  EXPECT_EQ(client.Outcome(400, ServerError(1000)), "dropped");
  EXPECT_EQ(news, "REFUSED subject");
  Wait::onNews.Remove(listener);
}

TEST(FailurePolicy, WhoeverAsksAgainForWhatWasLeftBeginsWithAllAttempts) {
  FailingClient client;
  std::weak_ptr<Probe> last;
  int done = 0;
  for (int round = 0; round < 4; ++round) {
    const auto request = std::make_shared<Probe>();
    last = request;
    const auto wait = std::make_shared<network::Wait>();
    {
      const network::Wait::Scope scope(wait);
      request->GetJson(request->WithNothing([&] { ++done; }));
    }
    client.Frames();
    client.Answer(500);
    client.plugin.Answer(kUrl, 500, "");
    client.Frames();
    EXPECT_THAT(client.dialogs, IsEmpty()) << "round " << round;
    wait->isLeft = true;  // the player leaves during the pause before the next attempt
  }
  EXPECT_FALSE(last.expired()) << "what reads the answer may be a part of it";
  client.engine.Step(100);
  client.Frames();
  client.Answer(200, "{}");
  EXPECT_EQ(done, 1) << "it was one request all the time";
}

// When a change is repeated, the server replies with the state after the first attempt.
TEST(FailurePolicy, TheAnswerToARepeatedChangeIsOldThoughThePlayerHasAskedAnew) {
  FailingClient client;
  int old = 0;
  const auto listener = network::Exchange::onOldReply.Add([&] { ++old; });
  const auto ask = [] {
    const auto wait = std::make_shared<Wait>();
    const Wait::Scope scope(wait);
    Ask(*std::make_shared<Probe>(), Kind::Put);
    return wait;
  };
  const auto left = ask();
  client.Frames();
  client.Answer(500);  // the second attempt is on its way
  left->isLeft = true;
  ask();
  client.Answer(200, "{}");
  EXPECT_EQ(old, 1);
  ask();
  client.Frames();
  client.Answer(200, "{}");
  EXPECT_EQ(old, 1) << "this one is new";
  network::Exchange::onOldReply.Remove(listener);
}

TEST(FailurePolicy, AServiceMayClaimAnError) {
  FailingClient client;
  std::vector<std::string> told;
  const auto request = std::make_shared<Probe>();
  const auto send = [&] {
    const Wait::Scope scope(std::make_shared<Wait>());
    request->PostJson(Repeat::ById, {}, request->WithNothing(nullptr),
                      {.onFailure = [&](const network::ErrorInfo& e) {
                        told.push_back(e.code);
                        return e.Is(400, "1007");
                      }});
    client.Frames();
  };
  send();
  client.Answer(400, ServerError(1007));
  EXPECT_THAT(told, ElementsAre("1007"));
  EXPECT_THAT(client.dialogs, IsEmpty());

  send();
  client.Answer(400, ServerError(1008));
  client.Press(GameClient::Type::Error);
  EXPECT_THAT(told, ElementsAre("1007", "1008", "1008")) << "told once more when the dialog closes";
  EXPECT_EQ(client.resets, 1);

  send();
  client.Answer(503, ServerError(1800));
  EXPECT_EQ(told.size(), 3u) << "a state of the session is no service's business before its dialog closes";
}

TEST(FailurePolicy, RetriesInWavesThatGrow) {
  constexpr float kBase[] = {5, 10, 20, 40, 80, 160, 300, 300};
  for (int count = 0; count < 8; ++count) {
    for (int i = 0; i < 100; ++i) {
      const float seconds = network::BaseRequest::CalcBackoff(count);
      EXPECT_GE(seconds, kBase[count] * 0.7f);
      EXPECT_LE(seconds, kBase[count] * 1.2f);
    }
  }
}

TEST(FailurePolicy, ARevokedSessionForgetsThePlayerWhenItsDialogCloses) {
  FailingClient client;
  client.user.playerId = "p";
  client.user.SetSecretKey("s");
  const auto request = std::make_shared<Probe>();
  request->GetJson(request->WithNothing(nullptr));
  client.Outcome(401, ServerError(1101));
  EXPECT_EQ(client.user.playerId, "p");
  client.Press(GameClient::Type::RefreshSession);
  EXPECT_EQ(client.user.playerId + client.user.secretKey(), "");
  EXPECT_EQ(client.user.lostPlayerId, "p") << "so that the title can tell";
  EXPECT_EQ(client.resets, 1);
}

}  // namespace
