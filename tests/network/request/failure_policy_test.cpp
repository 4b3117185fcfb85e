#include <fmt/format.h>
#include <gmock/gmock.h>

#include "tests/network/request/offline.h"

namespace {

using framework::Transfer;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kUrl[] = "http://game/api/my/x";
constexpr int kNoAnswer = 0;

std::string ServerError(int code, const std::string& message = "") {
  return fmt::format(R"({{"meta":{{"errorCode":{},"errorMessage":""}},"data":{{"message":"{}"}}}})", code,
                     message);
}

struct FailingClient : OfflineClient {
  // Ends the request that waits, if any, and lets the time of the longest back-off pass.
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
  // Answers all attempts alike until there is a dialog, and says what that took.
  std::string Outcome(int status, const std::string& body) {
    Frames();
    std::size_t attempts = 0;
    while (dialogs.empty() && !plugin.TakeSent().empty()) {
      ++attempts;
      Answer(status, body);
    }
    if (dialogs.size() != 1) return fmt::format("{} dialogs", dialogs.size());
    constexpr const char* kTypes[] = {
        "",           "Error",          "Retry",         "Warning", "Ban", "Maintenance",
        "AppVersion", "RefleshSession", "ServerUpgraded"};
    const GameClient::OpenDialog& dialog = dialogs.front();
    return fmt::format("{} x, {} {} {}", attempts, kTypes[static_cast<int>(dialog.type)], dialog.message,
                       dialog.code);
  }
};

enum class Kind { Get, Post, Put, Delete };
using network::Repeat;

TEST(FailurePolicy, DecidesByStatusVerbAndWhetherARepetitionDoesHarm) {
  struct Case {
    Kind kind;
    int status;
    std::string outcome;
    Repeat repeat = Repeat::Never;  // GETs are harmless
    std::string body = "";
  };
  const Case cases[] = {
      {Kind::Get, 404, "6 x, Retry ERROR_GET 10404"},
      {Kind::Get, 404, "6 x, Retry ERROR_GET 1300", Repeat::Never, ServerError(1300)},
      {Kind::Get, Transfer::kConnectionBroken, "6 x, Retry ERROR_GET_11003 11004"},
      {Kind::Get, kNoAnswer, "6 x, Retry ERROR_GET_11003 11003"},
      {Kind::Get, 302, "6 x, Retry ERROR_GET 10302"},
      {Kind::Post, 503, "1 x, Error ERROR_POST_PUT_DELETE 10503"},
      {Kind::Post, Transfer::kNeverConnected, "6 x, Retry ERROR_GET_11003 11004", Repeat::ById},
      {Kind::Post, Transfer::kNeverConnected, "1 x, Error ERROR_POST_PUT_DELETE_11003 11004"},
      {Kind::Post, Transfer::kConnectionBroken, "1 x, Error ERROR_POST_PUT_DELETE_11003 11004"},
      {Kind::Post, kNoAnswer, "1 x, Error ERROR_POST_PUT_DELETE_11003 11003"},
      {Kind::Delete, Transfer::kConnectionBroken, "1 x, Error ERROR_POST_PUT_DELETE_11003 11004"},
      {Kind::Put, 503, "6 x, Error ERROR_POST_PUT_DELETE 10503", Repeat::ById},
      {Kind::Put, 503, "1 x, Error ERROR_POST_PUT_DELETE 10503", Repeat::Never},
      {Kind::Put, 400, "1 x, Error ERROR_POST_PUT_DELETE 10400", Repeat::ById},
      {Kind::Put, Transfer::kConnectionBroken, "6 x, Retry ERROR_GET_11003 11004", Repeat::ById},
      {Kind::Put, kNoAnswer, "6 x, Retry ERROR_POST_PUT_DELETE_11003 11003", Repeat::ById},
      {Kind::Post, 503, "6 x, Error ERROR_POST_PUT_DELETE 10503", Repeat::Harmless},
      {Kind::Post, 400, "1 x, Error ERROR_POST_PUT_DELETE 10400", Repeat::Harmless},
      {Kind::Post, kNoAnswer, "6 x, Retry ERROR_POST_PUT_DELETE_11003 11003", Repeat::Harmless},
      // States of the whole session, whatever was asked and however it was answered.
      {Kind::Get, 400, "1 x, Maintenance later ", Repeat::Never, ServerError(1800, "later")},
      {Kind::Put, 403, "1 x, Ban bye ", Repeat::ById, ServerError(2000, "bye")},
      {Kind::Post, 403, "1 x, Ban frozen ", Repeat::Never, ServerError(2001, "frozen")},
      {Kind::Get, 403, "1 x, Warning don't ", Repeat::Never, ServerError(2002, "don't")},
      {Kind::Get, 410, "1 x, ServerUpgraded SYSTEM_ENDPOINT_UPGRADED ", Repeat::Never, ServerError(1500)},
      {Kind::Get, 401, "1 x, RefleshSession ERROR_UNAUTHORIZED_PLAYER_SESSION_REVOKED ", Repeat::Never,
       ServerError(1101)},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(fmt::format("verb {}, status {}, repeat {}", static_cast<int>(c.kind), c.status,
                             static_cast<int>(c.repeat)));
    FailingClient client;
    const auto request = std::make_shared<Probe>();
    const auto onSuccess = request->WithNothing([] { ADD_FAILURE(); });
    switch (c.kind) {
      case Kind::Get:
        request->GetJson(onSuccess);
        break;
      case Kind::Post:
        request->PostJson(c.repeat, {}, onSuccess);
        break;
      case Kind::Put:
        request->PutJson(c.repeat, {}, onSuccess);
        break;
      case Kind::Delete:
        request->DeleteJson(c.repeat, onSuccess);
        break;
    }
    EXPECT_EQ(client.Outcome(c.status, c.body), c.outcome);
  }
}

TEST(FailurePolicy, AfterTheRetryDialogEveryFailureAsksAgain) {
  FailingClient client;
  const auto request = std::make_shared<Probe>();
  bool done = false;
  request->GetJson(request->WithNothing([&] { done = true; }));
  EXPECT_EQ(client.Outcome(500, ""), "6 x, Retry ERROR_GET 10500");
  client.Press(GameClient::Type::Retry);
  EXPECT_EQ(client.Outcome(500, ""), "1 x, Retry ERROR_GET 10500");
  client.Press(GameClient::Type::Retry);
  client.Frames();
  client.Answer(200, "{}");
  EXPECT_TRUE(done);
  EXPECT_EQ(client.resets, 0);
}

TEST(FailurePolicy, WhatThePlayerDoesntWaitForAsksNothing) {
  for (const int status : {500, static_cast<int>(Transfer::kConnectionBroken)}) {
    FailingClient client;
    const auto answer = [&](int status) {
      while (client.plugin.TakeSent().empty()) client.engine.Step(10);
      client.plugin.Answer(kUrl, status, "{}");
      client.Frames();
    };
    const auto request = std::make_shared<Probe>();
    int done = 0;
    request->PutJson(Repeat::ById, {}, request->WithNothing([&] { ++done; }), {.patient = true});
    for (int i = 0; i < 20; ++i) answer(status);
    EXPECT_THAT(client.dialogs, IsEmpty()) << status;
    answer(200);
    EXPECT_EQ(done, 1) << status;
  }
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
    wait->isLeft = true;  // while it waits for its next attempt
    Probe::KeepTrying();
  }
  EXPECT_FALSE(last.expired()) << "what reads the answer may be a part of it";
  client.engine.Step(100);
  client.Frames();
  client.Answer(200, "{}");
  EXPECT_EQ(done, 1) << "it was one request all the time";
}

TEST(FailurePolicy, AServiceMayClaimAnError) {
  FailingClient client;
  std::vector<std::string> told;
  const auto request = std::make_shared<Probe>();
  const auto send = [&] {
    request->PostJson(Repeat::Never, {}, request->WithNothing(nullptr),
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

TEST(FailurePolicy, ACallbackThatThrowsIsAFailureOfItsOwn) {
  FailingClient client;
  const auto request = std::make_shared<Probe>();
  request->PostJson(Repeat::Never, {},
                    request->WithNothing([] { throw std::runtime_error("no such block"); }));
  EXPECT_EQ(client.Outcome(200, "{}"), "1 x, Error ERROR_POST_PUT_DELETE_11003 11002");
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
  client.Press(GameClient::Type::RefleshSession);
  EXPECT_EQ(client.user.playerId + client.user.secretKey(), "");
  EXPECT_EQ(client.user.lostPlayerId, "p") << "so that the title can tell";
  EXPECT_EQ(client.resets, 1);
}

}  // namespace
