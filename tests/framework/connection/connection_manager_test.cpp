#include "framework/connection/connection_manager.h"

#include <gmock/gmock.h>

#include "engine/files/full_folders.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/framework/http/fake_plugin.h"
#include "tests/support/full_disk.h"
#include "tests/support/log_guard.h"

namespace {

using namespace framework;
using testing::ElementsAre;
using testing::IsEmpty;
using Request = ConnectionManager::Request;

const char* NameOf(const Connector* connector) {
  constexpr const char* kNames[] = {"finished", "network", "timeout", "fatal"};
  return connector != nullptr ? kNames[static_cast<int>(connector->error())] : "never started";
}

struct ConnectionManagerTest : testing::Test {
  ConnectionManagerTest() { Frame(); }
  void Frame(float seconds = 1 / 32.f) { engine.Step(seconds); }

  // Returns a request that records its URL and its result when it ends.
  Request Telling(const std::string& url) {
    const auto tell = [this, url](Connector* connector) { told.push_back(url + " " + NameOf(connector)); };
    return {.url = url, .onFinish = tell, .onError = tell};
  }
  std::vector<std::string> Told() { return std::exchange(told, {}); }

  engine::Engine engine;
  FakePlugin& plugin = FakePlugin::Install();
  ConnectionManager& manager = engine::Object::Create("connection").Add<ConnectionManager>();
  std::vector<std::string> told;
};

TEST_F(ConnectionManagerTest, TheMainQueueSendsOneAfterTheOther) {
  manager.Send(Telling("1"));
  manager.Send(Telling("2"));
  EXPECT_EQ(manager.CurrentRequestCount(), 2u);
  Frame();
  Frame();
  EXPECT_THAT(plugin.TakeSent(), ElementsAre("1"));
  plugin.Answer("1", 500);
  Frame();
  EXPECT_THAT(Told(), ElementsAre("1 finished"));
  EXPECT_THAT(plugin.TakeSent(), IsEmpty());
  Frame();
  EXPECT_THAT(plugin.TakeSent(), ElementsAre("2"));
}

TEST_F(ConnectionManagerTest, ALaneCarriesFourAtOnce) {
  for (const char* url : {"1", "2", "3", "4", "5"}) manager.Send(Telling(url), Parallels::P0);
  manager.Send(Telling("other lane"), Parallels::P1);
  Frame();
  EXPECT_THAT(plugin.TakeSent(), ElementsAre("1", "2", "3", "4", "other lane"));
  plugin.Answer("3");
  Frame();
  EXPECT_THAT(Told(), ElementsAre("3 finished"));
  Frame();
  EXPECT_THAT(plugin.TakeSent(), ElementsAre("5"));
}

TEST_F(ConnectionManagerTest, AForceRequestHoldsBackAllButImmediateOnes) {
  manager.Send(Telling("in flight"));
  Frame();
  plugin.TakeSent();
  manager.Send(Telling("force"), Parallels::Force);
  manager.Send(Telling("main"));
  manager.Send(Telling("lane"), Parallels::P1);
  manager.ScheduleRetry([&] { told.push_back("retry"); }, 0);
  Frame();
  EXPECT_THAT(plugin.TakeSent(), ElementsAre("force"));

  manager.Send(Telling("immediate"), Parallels::Immediate);
  plugin.Answer("in flight");
  Frame();
  EXPECT_THAT(plugin.TakeSent(), ElementsAre("immediate"));
  EXPECT_THAT(Told(), ElementsAre("in flight finished"));

  plugin.Answer("force");
  Frame();
  EXPECT_THAT(Told(), ElementsAre("force finished"));
  EXPECT_THAT(plugin.TakeSent(), IsEmpty());
  Frame();
  EXPECT_THAT(plugin.TakeSent(), ElementsAre("lane", "main"));
  EXPECT_THAT(Told(), ElementsAre("retry"));
}

TEST_F(ConnectionManagerTest, ImmediateRequestsAllStartInTheNextFrame) {
  for (int i = 0; i < 20; ++i) manager.Send(Telling(std::to_string(i)), Parallels::Immediate);
  Frame();
  EXPECT_EQ(plugin.TakeSent().size(), 20u);
  for (int i = 0; i < 20; ++i) plugin.Answer(std::to_string(i));
  Frame();
  EXPECT_EQ(Told().size(), 10u);
  Frame();
  EXPECT_EQ(Told().size(), 10u);
}

TEST_F(ConnectionManagerTest, ARequestTimesOutOnceAndItsLateReplyChangesNothing) {
  manager.Send(Telling("slow"));
  Request file = Telling("file");
  file.path = "/nowhere";
  file.timeout = 120;
  manager.Send(file, Parallels::P0);
  Request patient = Telling("patient");
  patient.timeout = 0;
  patient.path = "/nowhere";
  manager.Send(patient, Parallels::P0);
  Frame();
  Frame(29.96875);
  EXPECT_THAT(Told(), IsEmpty());
  Frame();
  EXPECT_THAT(Told(), ElementsAre("slow timeout"));
  plugin.Answer("slow");
  manager.Send(Telling("next"));
  Frame();
  Frame(89);
  EXPECT_THAT(Told(), ElementsAre("next timeout"));
  Frame(1);
  EXPECT_THAT(Told(), ElementsAre("file timeout"));
  Frame(10000);
  EXPECT_THAT(Told(), IsEmpty());
  EXPECT_EQ(plugin.held(), 1) << "the patient one";
}

TEST_F(ConnectionManagerTest, FailuresOfTheNetworkAndOfThePluginReachTheRequest) {
  manager.Send(Telling("1"));
  Frame();
  plugin.Answer("1", framework::Transfer::kConnectionBroken);
  Frame();
  EXPECT_THAT(Told(), ElementsAre("1 network"));

  ExpectError refused("the request is refused");
  plugin.refusing = true;
  manager.Send(Telling("2"));
  Frame();
  Frame(30);
  EXPECT_THAT(Told(), ElementsAre("2 timeout"));
}

TEST_F(ConnectionManagerTest, AFinishCallbackThatThrowsTurnsIntoAFatalError) {
  ExpectError expected("no reply data");
  Request request = Telling("1");
  request.onFinish = [](Connector*) { throw std::runtime_error("no reply data"); };
  manager.Send(request);
  manager.Send(Telling("2"));
  Frame();
  plugin.Answer("1");
  Frame();
  EXPECT_THAT(Told(), ElementsAre("1 fatal"));
  Frame();
  EXPECT_THAT(plugin.TakeSent(), ElementsAre("1", "2"));
}

// The session may close in any state of its requests, and other code may still add requests to it.
TEST_F(ConnectionManagerTest, AClosedSessionSendsNothingAndAnswersNobody) {
  const auto fill = [&](const std::string& name) {
    for (const auto lane : {Parallels::None, Parallels::Immediate, Parallels::P0, Parallels::P1}) {
      for (int i = 0; i < 6; ++i) manager.Send(Telling(name), lane);
    }
    manager.Send(Telling(name), Parallels::Force);
    manager.ScheduleRetry([&, name] { told.push_back(name + " retried"); }, 0);
  };
  fill("in flight");
  Frame();
  fill("waiting");
  const auto closed = manager.session();
  manager.Close();
  fill("late");
  EXPECT_EQ(plugin.held(), 0);
  EXPECT_FALSE(plugin.TakeSent().empty());
  Frame();
  Frame(60);
  manager.Open();
  Request old = Telling("old");
  old.session = closed;
  manager.Send(old);
  old.session = ConnectionManager::Session::None;
  manager.Send(old);
  manager.Send(Telling("new"));
  Frame(60);
  EXPECT_THAT(Told(), IsEmpty());
  EXPECT_THAT(plugin.TakeSent(), ElementsAre("new"));
  EXPECT_EQ(plugin.held(), 1);
}

// A reply may restart the game, which ends the session. The request's own callback still reads the reply.
TEST_F(ConnectionManagerTest, ASessionMayEndWithinACallback) {
  const ExpectError expected("after the end");
  Request last = Telling("last");
  last.onFinish = [&](Connector* connector) {
    manager.Close();
    told.push_back("last " + std::to_string(connector->status()));
    throw std::runtime_error("after the end");
  };
  manager.Send(last, Parallels::Immediate);
  manager.Send(Telling("other"), Parallels::Immediate);
  Frame();
  plugin.Answer("last", 401);
  Frame();
  EXPECT_THAT(Told(), ElementsAre("last 401"));
}

TEST_F(ConnectionManagerTest, AFileWaitsUntilTheDiskHasRoom) {
  const engine::TempFolder folder;
  engine::FullFolders::tryEvery = {};
  const auto load = [&](const std::string& name) {
    Request file = Telling(name);
    file.path = folder / name;
    manager.Send(file, Parallels::P0);
  };
  const auto frames = [&] {
    for (int i = 0; i < 100; ++i) Frame();
    return plugin.TakeSent();
  };
  {
    const FullDisk full(4);
    load("first");
    EXPECT_THAT(frames(), ElementsAre("first"));
    plugin.Answer("first", framework::Transfer::kDiskFull);
    Frame();
    load("second");
    manager.Send(Telling("reply"));
    EXPECT_THAT(frames(), ElementsAre("reply")) << "what isn't stored needs no room";
    EXPECT_THAT(Told(), IsEmpty());
  }
  EXPECT_THAT(frames(), ElementsAre("first", "second"));
  plugin.Answer("first");
  Frame();
  EXPECT_THAT(Told(), ElementsAre("first finished"));
}

TEST_F(ConnectionManagerTest, RequestsCarryMethodBodyAndHeaders) {
  const auto make = [](const std::string& cookie) {
    return Headers{{"Accept-Language", "ja"}, {"Content-Type", "application/json"}, {"Cookie", cookie}};
  };
  Request request{
      .url = "full", .headers = make, .sendHeaders = {{"Content-Type", "text/plain"}}, .cookie = "c"};
  request.body = "body";
  request.method = Method::Put;
  manager.Send(request, Parallels::Immediate);
  request.url = "no factory";
  request.headers = nullptr;
  request.method = Method::Post;
  manager.Send(request, Parallels::Immediate);
  request.url = "no result";
  request.headers = [](const std::string&) { return std::nullopt; };
  request.body = "";
  request.method = Method::Delete;
  manager.Send(request, Parallels::Immediate);
  Frame();

  const FakePlugin::Request& full = plugin.Waiting("full");
  EXPECT_EQ(full.method, Method::Put);
  EXPECT_EQ(full.body, "body");
  EXPECT_EQ(full.headers,
            (Headers{{"Accept-Language", "ja"}, {"Content-Type", "text/plain"}, {"Cookie", "c"}}));
  EXPECT_EQ(plugin.Waiting("no factory").method, Method::Post);
  EXPECT_THAT(plugin.Waiting("no factory").headers, IsEmpty());
  EXPECT_EQ(plugin.Waiting("no result").method, Method::Delete);
  EXPECT_EQ(plugin.Waiting("no result").body, std::nullopt);
  EXPECT_THAT(plugin.Waiting("no result").headers, IsEmpty());
}

TEST_F(ConnectionManagerTest, ARequestWhoseHeadersFailIsToldSo) {
  ExpectError expected("can't sign");
  Request request = Telling("1");
  request.headers = [](const std::string&) -> std::optional<Headers> {
    throw std::runtime_error("can't sign");
  };
  manager.Send(request);
  Frame();
  EXPECT_THAT(Told(), ElementsAre("1 never started"));
}

TEST_F(ConnectionManagerTest, RetriesRunOnceWhenDue) {
  manager.ScheduleRetry(
      [&] {
        told.push_back("retry");
        manager.ScheduleRetry([&] { told.push_back("second"); }, 0);
      },
      3.5f);
  Frame(3);
  EXPECT_THAT(Told(), IsEmpty());
  Frame(0.5);
  EXPECT_THAT(Told(), ElementsAre("retry"));
  Frame();
  EXPECT_THAT(Told(), ElementsAre("second"));
}

// If one request fails while others succeed, there is no outage, and the failed one waits for its whole
// pause.
TEST_F(ConnectionManagerTest, TheFirstAnswerAfterAnOutageEndsAllPauses) {
  constexpr int kBroken = framework::Transfer::kConnectionBroken;
  const struct {
    std::vector<int> answers;
    bool isOver;
  } cases[] = {{{kBroken, kBroken}, false},           {{kBroken, kBroken, 200}, true},
               {{503, kBroken, 500, 404}, true},      {{kBroken, 200}, false},
               {{kBroken, 200, kBroken, 200}, false}, {{200, 200}, false}};
  for (const auto& c : cases) {
    int retries = 0;
    for (int i = 0; i < 3; ++i) manager.ScheduleRetry([&] { ++retries; }, 300);
    for (const int answer : c.answers) {
      manager.Send({.url = "x"});
      Frame();
      plugin.Answer("x", answer);
      Frame();
    }
    Frame();
    EXPECT_EQ(retries, c.isOver ? 3 : 0) << &c - cases;
    manager.Close();
    manager.Open();
  }
}

TEST_F(ConnectionManagerTest, ListenersHearOfMainAndForceRequestsOnly) {
  const auto id =
      ConnectionManager::AddListenerOfConnection([&](bool on) { told.push_back(on ? "on" : "off"); });
  manager.Send({.url = "lane"}, Parallels::P0);
  EXPECT_THAT(Told(), IsEmpty());
  manager.Send({.url = "main"});
  EXPECT_THAT(Told(), ElementsAre("on"));
  Frame();
  plugin.Answer("lane");
  Frame();
  EXPECT_THAT(Told(), ElementsAre("off"));
  ConnectionManager::RemoveListenerOfConnection(id);
  manager.Send({.url = "main"});
  EXPECT_THAT(Told(), IsEmpty());

  engine::DestroyNow(manager.object());
  EXPECT_EQ(ConnectionManager::AddListenerOfConnection([](bool) {}), 0u);
}

}  // namespace
