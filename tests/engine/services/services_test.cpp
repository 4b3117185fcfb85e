#include "engine/services/services.h"
#include "engine/files/files.h"
#include "engine/services/instance.h"

#include <gmock/gmock.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <nlohmann/json.hpp>
#include <set>
#include <thread>

#include "engine/scene/engine.h"
#include "engine/scene/event.h"
#include "tests/engine/services/phone.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/support/log_guard.h"
#include "tests/support/patience.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class ServicesTest : public testing::Test {
 protected:
  ServicesTest() {
    // Only programs that the test creates can be found.
    std::filesystem::create_directories(folder / "bin");
    oldPath = getenv("PATH");
    setenv("PATH", (folder / "bin").c_str(), 1);
  }
  ~ServicesTest() override { setenv("PATH", oldPath.c_str(), 1); }

  std::unique_ptr<Services> Make() {
    Services::Options options;
    options.dataDir = folder / "data";
    auto services = std::make_unique<Services>(engine, std::move(options));
    const auto offer = [](const std::string& id) -> std::optional<StoreProduct> {
      if (id == "unknown") return std::nullopt;
      return StoreProduct{id, "80 stones", "", 160, "JPY", "¥160", "", ""};
    };
    const auto ask = [this](const StoreProduct&, const auto& onAnswer) { onAnswer(payment); };
    services->store =
        std::make_shared<Store>(Store::Shop{offer, ask}, services->folders.state / "purchases.json");
    return services;
  }
  void Program(const std::string& name, const std::string& script) {
    WriteFile(folder / "bin/" / name, "#!/bin/sh\n" + script);
    chmod((folder / "bin" / name).c_str(), 0700);
  }
  template <class F>
  void RunUntil(F done) {  // takes real time, because other programs have to run
    for (int i = 0; i < 1000 && !done(); ++i) {
      usleep(5000);
      engine.Step(1 / 30.f);
    }
    EXPECT_TRUE(done());
  }

  TempFolder folder;
  std::string oldPath;
  Store::Payment payment = Store::Payment::Paid;  // how the next purchase ends
  Engine engine;
};

TEST_F(ServicesTest, WebAddressesReachTheBrowserAsOneArgumentAndNothingElseDoes) {
  Program("xdg-open", "printf '%s|' \"$#\" \"$@\" > " + (folder / "seen.part").string() + "\n/bin/mv " +
                          (folder / "seen.part").string() + " " + (folder / "seen").string() + "\n");
  const auto services = Make();
  for (const char* url :
       {"file:///etc/passwd", "javascript:alert(1)", "--help", "", "https://a b", "http://a\nb"}) {
    EXPECT_FALSE(services->device->OpenAddress(url)) << url;
  }
  const std::string url = "https://example.jp/?a=1&b=$(touch${IFS}x);`id`'";
  EXPECT_TRUE(services->device->OpenAddress(url));
  RunUntil([&] { return std::filesystem::exists(folder / "seen"); });
  EXPECT_EQ(ReadFile(folder / "seen"), "1|" + url + "|");
  std::string told;
  services->device->onNoBrowser = [&](const std::string& page) { told = page; };
  Program("xdg-open", "exit 4");  // xdg-open fails, as it does for root
  EXPECT_TRUE(services->device->OpenAddress(url));
  RunUntil([&] { return !told.empty(); });
  EXPECT_EQ(std::exchange(told, ""), url);
  std::filesystem::remove(folder / "bin/xdg-open");
  EXPECT_FALSE(services->device->OpenAddress(url));
  EXPECT_EQ(told, url);
}

TEST_F(ServicesTest, SignInKeepsOneAccount) {
  std::vector<SignInResult> results;
  const auto attempt = [&](Services& services, bool silent, const char* last = "") {
    services.signIn->Begin(last, silent, [&](const SignInResult& r) { results.push_back(r); });
    const std::size_t before = results.size();
    engine.Step(0);
    EXPECT_EQ(results.size(), before + 1);
    return results.back();
  };
  std::string id;
  {
    const auto services = Make();
    EXPECT_EQ(attempt(*services, true).outcome, SignInResult::Error);
    id = attempt(*services, false).accountId;
    EXPECT_EQ(id.size(), 32u);
    EXPECT_NE(results.back().idToken, "");
  }
  EXPECT_EQ(attempt(*Make(), true).accountId, id);
  std::filesystem::remove_all(folder / "data/protected");
  for (const char* last : {id.c_str(), ""}) EXPECT_EQ(attempt(*Make(), true, last).accountId, id);
}

TEST_F(ServicesTest, WhatKilledSavesLeftIsCleared) {
  std::vector<std::filesystem::path> left;
  for (const char* file :
       {"settings/preferences.json", "data/protected/secrets.json", "state/purchases.json"}) {
    left.push_back(folder / "data" / (std::string(file) + ".17-1.part"));
    ASSERT_TRUE(WriteFile(left.back(), "old secrets"));
  }
  const auto services = Make();
  for (const auto& file : left) EXPECT_FALSE(std::filesystem::exists(file)) << file;
}

TEST_F(ServicesTest, PaidPurchaseIsReportedUntilItIsConfirmed) {
  std::vector<std::string> seen, receipts;
  const Store::Listener listener{
      [&](bool ready) { seen.push_back(ready ? "ready" : "closed"); },
      [&](const StoreProduct& p) {
        seen.push_back("paid " + p.id);
        receipts.push_back(p.receipt);
      },
      [&](const StoreProduct& p) {
        seen.push_back("failed " + p.id + " " + std::to_string(Services::Current().store->lastErrorCode()));
      }};
  const auto now = [&] {
    engine.Step(0);
    return std::exchange(seen, {});
  };
  const std::vector<std::string> ids{"stones80", "stones260", "unknown"};
  {
    const auto services = Make();
    services->store->Initialize(ids, listener);
    EXPECT_TRUE(seen.empty());
    EXPECT_THAT(now(), ElementsAre("ready"));
    EXPECT_EQ(services->store->Find("unknown"), nullptr);
    EXPECT_EQ(services->store->Find("stones80")->priceText, "¥160");

    for (const auto& [end, code] :
         {std::pair(Store::Payment::Cancelled, "10"), std::pair(Store::Payment::Refused, "1")}) {
      payment = end;
      services->store->Purchase("stones80", "aoi");
      EXPECT_THAT(now(), ElementsAre("failed stones80 " + std::string(code)));
    }
    payment = Store::Payment::Paid;
    services->store->Purchase("stones80", "aoi");
    EXPECT_THAT(now(), ElementsAre("paid stones80"));
    services->store->Purchase("stones80", "aoi");  // the first purchase is still open
    EXPECT_THAT(now(), ElementsAre("failed stones80 5"));
    services->store->Purchase("stones260", "aoi");
    services->store->Release();  // unfinished: Release comes before the purchase is reported
    EXPECT_TRUE(now().empty());
  }
  const auto services = Make();
  services->store->Initialize(ids, listener);
  EXPECT_THAT(now(), ElementsAre("ready", "paid stones80", "paid stones260"));
  EXPECT_EQ(receipts[0], receipts[1]);
  EXPECT_NE(receipts[1], receipts[2]);
  EXPECT_THAT(receipts[2], testing::HasSubstr("aoi"));
  services->store->Confirm("stones80");
  services->store->Initialize(ids, listener);
  EXPECT_THAT(now(), ElementsAre("ready", "paid stones260"));
  services->store->Confirm("stones260");

  // While a payment waits for approval, another one is made just after the change of a second.
  payment = Store::Payment::Waiting;
  services->store->Purchase("stones80", "aoi");
  EXPECT_THAT(now(), ElementsAre("failed stones80 4"));
  for (const auto second = std::time(nullptr); std::time(nullptr) == second;) usleep(1000);
  payment = Store::Payment::Paid;
  services->store->Purchase("stones260", "aoi");
  EXPECT_THAT(now(), ElementsAre("paid stones260"));
  EXPECT_TRUE(now().empty());
}

// With the clock set back, the purchase seems to lie in the future.
TEST_F(ServicesTest, PaidPurchaseIsReportedThoughTheClockWasSetBack) {
  const auto services = Make();
  std::vector<std::string> seen;
  const Store::Listener listener{[](bool) {}, [&](const auto&) { seen.push_back("paid"); },
                                 [&](const auto&) { seen.push_back("waits"); }};
  services->store->Initialize({"stones80"}, listener);
  services->store->Purchase("stones80", "aoi");
  engine.Step(0);
  const auto file = services->folders.state / "purchases.json";
  auto purchases = nlohmann::json::parse(ReadFile(file).value());
  purchases[0]["paidAt"] = purchases[0]["paidAt"].get<std::int64_t>() + 3600;
  WriteFile(file, purchases.dump());
  services->store->Initialize({"stones80"}, listener);
  engine.Step(0);
  EXPECT_THAT(seen, ElementsAre("paid", "paid"));
}

TEST_F(ServicesTest, PurchaseThatCantBeKeptIsNotPaid) {
  const auto services = Make();
  std::filesystem::create_directories(folder / "data/state/purchases.json/in the way");
  std::vector<std::string> seen;
  services->store->Initialize({"stones80"}, {[](bool) {}, [&](const auto&) { seen.push_back("paid"); },
                                             [&](const auto&) { seen.push_back("failed"); }});
  ExpectError expected("can't save");
  services->store->Purchase("stones80", "aoi");
  engine.Step(0);
  EXPECT_THAT(seen, ElementsAre("failed"));
}

TEST_F(ServicesTest, ALinkComesOnceAsReceivedAndResolved) {
  const auto services = Make();
  services->messaging->Open("https://walk.example/app/launch?from=a");
  std::vector<std::string> seen;
  const Messaging::Listener listener{[&](const std::string& token) { seen.push_back(token); },
                                     {},
                                     [&](const std::string& url) { seen.push_back("received " + url); },
                                     [&](const std::string& url) { seen.push_back("resolved " + url); }};
  services->messaging->Start(listener);
  engine.Step(0);
  ASSERT_EQ(seen.size(), 3u);
  EXPECT_EQ(seen[1], "received https://walk.example/app/launch?from=a");
  EXPECT_EQ(seen[2], "resolved https://walk.example/app/launch?from=a");
  services->messaging->Start(listener);
  engine.Step(0);
  ASSERT_EQ(seen.size(), 4u);
  EXPECT_EQ(seen[3], seen[0]);  // a new listener gets the same token again
  services->messaging->Open("");
  services->messaging->Open("b");
  engine.Step(0);
  ASSERT_EQ(seen.size(), 6u);
  EXPECT_EQ(seen[5], "resolved b");
}

TEST_F(ServicesTest, ASecondGameHandsItsLinkToTheFirst) {
  const auto first = std::make_unique<Instance>(folder.path);
  EXPECT_TRUE(first->isFirst());
  EXPECT_EQ(first->TakeLink(), std::nullopt);
  const Instance second(folder.path);
  EXPECT_FALSE(second.isFirst());
  second.HandOver("https://walk.example/app/pos?lat=1&lng=2");
  EXPECT_EQ(first->TakeLink(), "https://walk.example/app/pos?lat=1&lng=2");
  EXPECT_EQ(first->TakeLink(), std::nullopt);
  EXPECT_TRUE(Instance(folder / "no/such/folder").isFirst()) << "it can't know";
}

// A file manager may start the program once for each selected file.
TEST_F(ServicesTest, SeveralGamesAtOnceHandOverTheLinksOfAll) {
  const Instance first(folder.path);
  const std::set<std::string> links{"file:a", "file:b", "file:c", "file:d"};
  std::vector<std::jthread> others;
  for (const std::string& link : links) others.emplace_back([&] { Instance(folder.path).HandOver(link); });
  std::set<std::string> taken;
  for (Patience patience; taken.size() < links.size() && !patience.isOver();) {
    if (const auto link = first.TakeLink()) taken.insert(*link);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  EXPECT_EQ(taken, links);
}

TEST_F(ServicesTest, TheGameStartsWhereAnOldLinkCannotBeRemoved) {
  std::filesystem::create_directories(folder / "opened-with/locked");
  const Instance first(folder.path);
  EXPECT_TRUE(first.isFirst());
  EXPECT_EQ(first.TakeLink(), std::nullopt);
}

TEST_F(ServicesTest, EventsAndCrashesAreWrittenHere) {
  {
    const auto services = Make();
    bool available = false;
    services->analytics->Start([&](bool a) { available = a; });
    engine.Step(0);
    EXPECT_TRUE(available);
    services->analytics->LogEvent("qmr_checkin_spot",
                                  {{"spot_id", "s\n1"}, {"sum_checkin_count", std::int64_t{3}}});
    services->analytics->CatchExceptions();
    const ExpectError expected("ButtonShop: no shop here");
    for (int i = 0; i < 9; ++i) Try("ButtonShop", [] { throw std::runtime_error("no shop here"); });
  }
  const std::string events = ReadFile(folder / "data/state/events.log").value_or("");
  EXPECT_THAT(events, HasSubstr(R"({"event":"qmr_checkin_spot","spot_id":"s\n1","sum_checkin_count":3})"));

  const pid_t child = fork();
  if (child == 0) {
    const auto services = Make();
    services->analytics->CatchExceptions();
    close(STDERR_FILENO);
    const std::function<void()> fail = [] { throw std::runtime_error("no map left"); };
    [&]() noexcept { fail(); }();
  }
  int status = 0;
  waitpid(child, &status, 0);
  EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGABRT);
  const std::string exceptions = ReadFile(folder / "data/state/crashes.log").value_or("");
  EXPECT_THAT(exceptions, testing::AllOf(HasSubstr("no shop here"), HasSubstr("no map left")));
  EXPECT_EQ(std::ranges::count(exceptions, '\n'), 2) << "each is written once";
}

TEST_F(ServicesTest, HelpPagesOpenWithoutThePlayersDetailsInTheAddress) {
  const auto device = std::make_shared<Phone>();
  HelpDesk desk(device, folder.path);
  desk.ShowHelpCenter();  // the help desk has no address yet
  desk.SetUserLocale("ja");
  desk.Initialize("https://help.example/", "app", "client");
  desk.ShowArticle("12/../34?x");
  desk.ShowCategory(360001234567);
  desk.SetCustomFields({{"1001", "player-7"}, {"1002", "receipt"}});
  std::filesystem::path told;
  desk.onDetails = [&](const auto& file, const auto& then) { told = file, then(); };
  desk.ShowRequestForm({"タイトル", "prod"});
  EXPECT_THAT(device->opened, ElementsAre("https://help.example/ja/articles/12%2F..%2F34%3Fx",
                                          "https://help.example/ja/categories/360001234567",
                                          "https://help.example/ja/requests/new"));
  const std::string details = ReadFile(told).value_or("");
  EXPECT_THAT(details, HasSubstr("player-7"));
  EXPECT_THAT(details, HasSubstr("タイトル, prod"));
  EXPECT_EQ(device->copied, details);
}

TEST_F(ServicesTest, DeviceFactsFitIntoHeaders) {
  setenv("LC_ALL", "ja_JP.UTF-8", 1);
  const DeviceFacts facts = ReadDeviceFacts("1.2.3.45");
  EXPECT_EQ(facts.language, "ja");
  EXPECT_EQ(facts.version, "1.2.3.45");
  for (const std::string& text : {facts.model, facts.system}) {
    EXPECT_FALSE(text.empty());
    EXPECT_THAT(text, Not(HasSubstr("\n")));
  }
  setenv("LC_ALL", "C", 1);
  EXPECT_EQ(ReadDeviceFacts("").language, "en");
}

}  // namespace
}  // namespace engine
