/*
 * Puts a paged list on a screen and plays its server by hand, so that a test decides when a reply
 * comes and what it says. A request for a page becomes a closure in Boxes::waiting; Answer runs
 * what has gathered there, the list fills its rows, and Seen reads their words back. The
 * constructor goes through the first round, so a test starts with a loaded box "a". From there the
 * tests change the counts or the question while a reply is still out.
 */
#include "screens/kit/server_list.h"

#include "app/flow/sequence_manager.h"
#include "field/world/map.h"
#include "screens/kit/screen_template.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/state/game/add_game.h"
#include "tests/ui/dialogs/dialog_world.h"
#include "ui/roots/waiting.h"

namespace screens {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Entry {
  std::string id;
};

// Two boxes on a server that is answered by the test.
struct Boxes : app::IPaging<std::vector<Entry>, int, char> {
  void GetPaging(int limit, int offset, OnFinish onFinish) override {
    // The box is fixed when the page is requested, but its count is read when the reply runs, so a
    // test can shrink a box in between.
    waiting.push_back([this, box = filter, limit, offset, onFinish] {
      std::vector<Entry> page;
      // A page beyond the end comes back empty, yet with the count: offset 80 and limit 20 in a
      // box of 2 give min(100, 2) = 2, and the loop doesn't start.
      for (int i = offset; i < std::min(offset + limit, counts[box]); ++i)
        page.push_back({box + std::to_string(i)});
      onFinish(&page, counts[box]);
    });
  }

  std::map<char, int> counts{{'a', 100}, {'b', 3}};
  std::vector<std::function<void()>> waiting;
};

struct Row : engine::Component {
  std::string words;
};

using List = ServerList<Entry, int, char>;
List::Question Box(char name) { return {.filter = name, .emptyTextId = "INBOX_NO_MESSAGES"}; }

struct ListScreen : Screen {
  using Screen::Screen;
  // The first request leaves here, and IsReady holds the screen back until its reply has been
  // handled.
  void Bootstrap(std::any&, bool) override { list.Begin(Box('a')); }
  bool IsReady() override { return list.isLoaded(); }
  void SetUp() override {
    list.Show<Row>([](Row& row, const Entry* entry) { row.words = entry != nullptr ? entry->id : "?"; },
                   nullptr);
  }
  engine::Wired<ui::ListView> view{"view"};
  std::shared_ptr<Boxes> boxes = std::make_shared<Boxes>();
  // Has to stand below view and boxes, as members are initialised in this order and the list is
  // given both.
  List list{*this, view, boxes};
};

class ServerListTest : public ui::DialogWorld {
 protected:
  ServerListTest() {
    flow.changeScene = [](const std::string&) -> engine::Steps { co_return; };
    AddScreen<ListScreen>(game, map, {.name = "List"}, {.titleId = "INBOX_TITLE"},
                          [this](ListScreen& made, engine::Object& room) {
                            made.view =
                                ui::AddList(room, {.rowHeight = 200, .emptyTextId = "INBOX_NO_MESSAGES"},
                                            [](engine::Object& row) { row.Add<Row>(); });
                            screen = made;
                          });
    flow.RequestChange(app::SequenceManager::Destination("List"), false, false);
    Frames(5);
    Answer();
  }
  void Answer() {
    // The queue is emptied before the replies run, because a reply can request again and would
    // then grow the vector under the loop. Such a request waits for the next Answer.
    for (const auto& answer : std::exchange(screen->boxes->waiting, {})) answer();
    Frames(30);
  }
  // Ends the wait, as a player does who has lost patience.
  void Leave() {
    ui::Waiting::LeaveAll();
    Frames();
  }
  std::vector<std::string> Seen() const {
    std::vector<std::string> words;
    for (auto* row : screen->view->object().GetAllInChildren<Row>()) words.push_back(row->words);
    std::ranges::sort(words);
    return words;
  }
  void ScrollTo(float place) {
    screen->view->m_ScrollRect->SetNormalizedPosition(place, 1);
    Frames(2);
  }

  FakeSource tables;
  state::Game& game = AddGame({tables, tables, nullptr});
  static inline const field::Map map;  // empty, as the screen only needs a reference
  app::SequenceManager& flow = engine::Object::Create("flow").Add<app::SequenceManager>();
  engine::Ref<ListScreen> screen;
};

// The count drops while the request is out, so the first reply brings no rows for the far end,
// just the new count of 2.
TEST_F(ServerListTest, OneThatHasShrunkMeanwhileLosesItsLastRowsAndNothingElse) {
  ScrollTo(0);
  EXPECT_THAT(Seen(), testing::Each("?")) << "their page is on its way";
  screen->boxes->counts['a'] = 2;
  Answer();
  Answer();  // the first reply had a new count, so the page was requested again
  EXPECT_THAT(Seen(), ElementsAre("a0", "a1"));
}

TEST_F(ServerListTest, AnAnswerBelongsToItsQuestionHoweverLateItComes) {
  auto& list = screen->list;
  list.Change(Box('b'));
  EXPECT_THAT(Seen(), testing::Contains("a0")) << "nothing flickers";
  Leave();
  EXPECT_THAT(Seen(), IsEmpty()) << "of the other box";
  EXPECT_EQ(screen->view->m_EmptyMessage->text().substr(0, 6), "まだ");
  // Takes the reply for b out of the queue, so that it can run after the question for a has been
  // asked.
  const auto late = std::exchange(screen->boxes->waiting, {});
  list.Change(Box('a'));
  Leave();
  for (const auto& answer : late) answer();
  Frames();
  EXPECT_THAT(Seen(), IsEmpty()) << "it was the answer for b";
  Answer();
  EXPECT_THAT(Seen(), testing::Contains("a0")) << "nobody waits, and yet it is shown";
}

}  // namespace
}  // namespace screens
