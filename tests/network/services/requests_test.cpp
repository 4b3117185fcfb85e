/*
 * Checks the exact requests that the services build, and how they treat replies which the test
 * writes itself. No server runs here: the client hands requests to a plugin, the test takes the
 * sent addresses from it and answers by hand. Frames must pass after sending and after answering,
 * because the client does its work in them.
 */
#include <gmock/gmock.h>

#include "network/services/blocks.h"
#include "network/services/debug.h"
#include "network/services/inbox.h"
#include "network/services/inventory.h"
#include "network/services/notes.h"
#include "network/services/players.h"
#include "network/services/spots.h"
#include "tests/network/request/offline.h"

namespace {

using namespace network::services;
using namespace network::services;
using std::make_shared;
using testing::ElementsAre;

// Tests details of requests that the local server doesn't know or doesn't check.
TEST(Requests, AsTheServerReadsThem) {
  OfflineClient game;
  // Filled so that both kinds of fields show: _workId must appear in the address, and _viewName
  // must be null in the body although it has a value here.
  network::records::Notes::NoteEdit edit;
  edit.title = "t";
  edit._workId = "abc";
  edit._viewName = "stays";
  // Each case pairs a call with the method, address and body it must produce. Some arguments leave
  // no trace: fromMaster is missing when false, and the rally id 1 is dropped when only visible
  // rallies are asked for. Special characters in a value are escaped, so "x&y=1 #" stays a single
  // parameter.
  const struct {
    std::function<void()> send;
    const char *method, *url, *body;
  } cases[] = {
      {[] { make_shared<network::services::Block::States>()->Get({"a", "b"}, true, nullptr); }, "GET",
       "/my/states/?blockIds[]=a&blockIds[]=b&fromMaster=true", ""},
      {[] { make_shared<network::services::Block::States>()->Get({"a"}, false, nullptr); }, "GET",
       "/my/states/?blockIds[]=a", ""},
      {[] {
         make_shared<network::services::Block::StatesVisit>()->Put(
             {{"a"}, network::records::Block::UseRangePaintType::Wow}, nullptr);
       },
       "PUT", "/my/states/visit", R"({"blockIds":["a"],"useWowType":"Wow"})"},
      {[] { make_shared<MyStampRallies>()->Get(true, {1}, nullptr); }, "GET",
       "/my/stampRallies/?_filter=visible", ""},
      {[] { make_shared<MyPlayerPredecessorMigrate>()->Get("x&y=1 #", nullptr); }, "GET",
       "/my/player/orvelMigrate/?playerId=x%26y%3D1%20%23", ""},
      {[] { make_shared<MyPresentBoxes>()->GetPaging(MyPresentBoxes::Sort::Walk_stone, nullptr, 99, 0); },
       "GET", "/my/presentBoxes/?_sort=walk_stone&_limit=99&_offset=0", ""},
      {[] { make_shared<MyBadge>()->BadgeCountGet(MyBadge::Filter::All, nullptr); }, "GET",
       "/my/badge/badgeCount/?filters[]=present_box&filters[]=achievement_unlock", ""},
      {[] { make_shared<MyInventory>()->SellPost({{5, 2}}, nullptr); }, "POST", "/my/inventory/sell",
       R"([{"id":5,"count":2}])"},
      {[] { make_shared<MyInventory>()->ExpandPost({3, true}, nullptr); }, "POST", "/my/inventory/expand",
       R"({"id":3,"isAlternate":true})"},
      {[&] { make_shared<MyNotes>()->Put(edit, nullptr); }, "PUT", "/my/notes/abc",
       R"({"title":"t","description":"","imageId":"","userDate":0,"_workId":null,"_viewName":null,"_imageUrl":null})"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.url);
    c.send();
    game.Frames();
    const std::string url = std::string("http://game/api") + c.url;
    // Exactly one request may have been sent. ElementsAre also fails if an earlier case left
    // something behind.
    ASSERT_THAT(game.plugin.TakeSent(), ElementsAre(url));
    EXPECT_STREQ(NameOf(game.plugin.Waiting(url).method), c.method);
    EXPECT_EQ(game.plugin.Waiting(url).body.value_or(""), c.body);
    // Completes the request, so that the next case starts with none waiting.
    game.plugin.Answer(url, 200, R"({"data":{"values":[]}})");
    game.Frames();
  }
}

// A successful reply may still carry no data. The callback must then not run at all, and the
// player sees no dialog.
TEST(Requests, ASpeedWithoutDataIsNotPassedOn) {
  OfflineClient game;
  make_shared<MySpeeds>()->Post([](const auto&) { ADD_FAILURE(); });
  game.Frames();
  game.plugin.Answer("http://game/api/my/speeds", 200, R"({"meta":{"status":200},"data":null})");
  game.Frames();
  EXPECT_TRUE(game.dialogs.empty());
}

// The list is fetched in pages of 30, and the next page is requested only after the previous one
// has arrived. With a total of 65 the offsets are 0, 30 and 60, and 60 + 30 reaches the total, so
// the third page is the last. Each reply holds just one message, which shows that the end follows
// from the offset and not from the number received.
TEST(Requests, EveryPageInItsTurn) {
  OfflineClient game;
  std::vector<std::pair<std::size_t, bool>> pages;
  make_shared<MyMessageBoxes>()->Get(
      [&](const auto& page, bool last) { pages.emplace_back(page.size(), last); });
  for (const int offset : {0, 30, 60}) {
    game.Frames();
    const std::string url = "http://game/api/my/messageBoxes/?_limit=30&_offset=" + std::to_string(offset);
    ASSERT_THAT(game.plugin.TakeSent(), ElementsAre(url));
    if (offset == 30) {  // the list continues after a failed page
      game.plugin.Answer(url, 500);
      // Waits for the repeated request. The condition itself takes it from the plugin's list,
      // after which the same address can be answered again.
      game.RunUntil([&] { return !game.plugin.TakeSent().empty(); });
    }
    game.plugin.Answer(url, 200, R"({"data":{"values":[{"id":"m"}],"totalCount":65}})");
  }
  game.Frames();
  EXPECT_THAT(pages, ElementsAre(std::pair(1, false), std::pair(1, false), std::pair(1, true)));
  EXPECT_THAT(game.plugin.TakeSent(), testing::IsEmpty());
}

TEST(Requests, DevelopersAskWithoutASession) {
  OfflineClient game;
  // With a session set, the missing header below is due to this request and not to an empty user.
  game.user.uuid = "session";
  make_shared<network::services::Debug::DebugAppResource>()->Get(nullptr);
  game.Frames();
  const auto sent = game.plugin.TakeSent();
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_THAT(sent[0], testing::EndsWith("/api/management/appResource/get"));
  EXPECT_FALSE(game.plugin.Waiting(sent[0]).headers.contains("X-UUID"));
}

}  // namespace
