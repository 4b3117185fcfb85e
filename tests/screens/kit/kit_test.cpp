#include <fmt/format.h>

#include "app/flow/sequence_manager.h"
#include "field/world/map.h"
#include "screens/kit/screen_template.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/state/game/add_game.h"
#include "tests/ui/dialogs/dialog_world.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/dialogs/message_box.h"

namespace screens {
namespace {

using app::SequenceManager;
using testing::ElementsAre;
using testing::IsEmpty;

struct Map {
  static constexpr char kName[] = "Map";
  int bought = 0, scrolled = 0;
};
struct Shop {
  static constexpr char kName[] = "Shop";
};

// Two screens: a map, and a shop that opens over it.
class KitTest : public ui::DialogWorld {
 protected:
  class TestScreen : public ScreenWith<Map> {
   public:
    using ScreenWith::ScreenWith;
    void Bootstrap(std::any& parameters, bool forward) override {
      ScreenWith::Bootstrap(parameters, forward);
      if (!forward)
        world->calls.push_back(fmt::format("bought {}, scrolled {}", visit.bought, visit.scrolled));
      visit.scrolled = 7;
    }
    bool IsReady() override { return world->ready; }
    void SetUp() override { world->shown = *this; }
    void ShowState() override { ++world->timesDrawn; }
    KitTest* world = nullptr;
  };

  KitTest() {
    flow.changeScene = [](const std::string&) -> engine::Steps { co_return; };
    for (const char* name : {Map::kName, Shop::kName}) {
      AddScreen<TestScreen>(game, map, {.name = name}, {.titleId = "SYSTEM_DIALOG_INFORMATION"},
                            [this](TestScreen& screen, engine::Object&) { screen.world = this; });
    }
    flow.RequestChange(Map(), false, false);
    Frames(30);
    objects = engine.objectCount();
  }
  void EnterShop(int frames = 30) {
    flow.RequestChange(Shop(), true, false);
    Frames(frames);
  }
  // Returns to the map as the game does when it restarts.
  void Reset() {
    backKey.Clear();
    flow.ClearRequest();
    flow.RequestChange(Map(), false, true);
  }
  static engine::Button& BackButton() {
    return *ui::UIRoot::FindRoot("Root Main")->GetInChildren<engine::Button>();
  }
  static bool TakesTouches(const Screen& screen) { return screen.m_View->m_CanvasGroup->takesHits(); }
  // Expects that only the map is open, and that nothing remains of the other screen.
  void ExpectMap() {
    Frames(60);
    EXPECT_EQ(flow.sequenceName(), "Map");
    EXPECT_EQ(engine.objectCount(), objects);
    EXPECT_FALSE(backKey.isLocked());
    EXPECT_TRUE(TakesTouches(*shown));
    EXPECT_FALSE(flow.Back());
  }

  FakeSource tables;
  state::Game& game = AddGame({tables, tables, nullptr});
  static inline const field::Map map;  // empty, as the screens only need a reference
  SequenceManager& flow = engine::Object::Create("flow").Add<SequenceManager>();
  bool ready = true;
  engine::Ref<Screen> shown;
  std::size_t objects = 0;
  int timesDrawn = 0;
};

TEST_F(KitTest, EveryWayBackEndsWhereItBegan) {
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"button", [] { BackButton().Click(); }},
      {"back key", [&] { backKey.PressBackKey(); }},
      {"both", [&] { BackButton().Click(), backKey.PressBackKey(), BackButton().Click(); }},
      {"button below a message",
       [&] {
         ui::MessageBox::Show("a", "b");
         shown->OnClickBack();
         for (auto* window : Windows()) Destroy(*window);
       }},
      {"reset", [&] { Reset(); }},
      {"lost request",
       [&] {
         (void)shown->Request();
         backKey.PressBackKey();
       }},
  };
  for (const auto& [name, leave] : ways) {
    SCOPED_TRACE(name);
    EnterShop();
    EXPECT_EQ(flow.sequenceName(), "Shop");
    EXPECT_TRUE(TakesTouches(*shown));
    leave();
    ExpectMap();
  }
}

TEST_F(KitTest, AScreenIsThereBeforeAnybodyWaitsForIt) {
  ui::Fade& fade = *ui::Fade::instance();
  flow.fade = {.Hold = [&] { return fade.Hold(); },
               .Out = [&] { fade.Out(); },
               .In = [&] { fade.In(); },
               .isPlaying = [&] { return fade.isPlaying(); }};
  for (const char* to : {Shop::kName, Map::kName}) {
    const double begin = engine.clock().realtime;
    const auto passed = [&](float cover) {
      while (flow.sequenceName() != to || fade.m_Image->colour().a > cover) Frames(1);
      return engine.clock().realtime - begin;
    };
    if (to == Shop::kName) {
      flow.RequestChange(Shop(), true, false);
    } else {
      BackButton().Click();
    }
    EXPECT_LT(passed(.99f), .15) << to;
    EXPECT_LT(passed(0), .4) << to;
    Frames(10);
  }
}

TEST_F(KitTest, AResetInAnyFrameOfTheOpeningLeavesNothing) {
  for (int frames = 0; frames < 20; ++frames) {
    SCOPED_TRACE(frames);
    ready = frames % 2 == 0;
    EnterShop(frames);
    ready = true;
    Reset();
    ExpectMap();
  }
}

TEST_F(KitTest, AnAnswerReachesTheGameAndThenTheScreenThatAsked) {
  for (const bool stays : {true, false}) {
    calls.clear();
    EnterShop();
    std::function<void(int)> answer;
    {
      const auto request = shown->Request();
      answer = request.Answer([this](int value) { calls.push_back("game " + std::to_string(value)); },
                              [this](int) {
                                calls.push_back("screen");
                                shown->Back();
                              });
    }
    Frames(1);
    EXPECT_FALSE(TakesTouches(*shown));
    EXPECT_FALSE(backKey.PressBackKey());
    if (!stays) {
      Reset();
      Frames(60);
    }
    answer(7);
    EXPECT_EQ(calls,
              stays ? std::vector<std::string>({"game 7", "screen"}) : std::vector<std::string>({"game 7"}));
    ExpectMap();
  }
}

class Offer : public ui::Dialog {
 public:
  static constexpr ui::DialogKind kKind{.name = "Offer", .offers = true};
  Offer() : Dialog(kKind) {}
  static void Show() { Make<Offer>().Open(); }

 private:
  void OnBackKey() override {}
};

// A late reply may arrive when its screen is open again, with an offer that is no longer valid.
TEST_F(KitTest, ALateAnswerIsToldAndRenewsWhatIsOpen) {
  ui::AddDialog<Offer>({}, [](Offer&, ui::DialogFrame& f) { f.AddTitle("SYSTEM_BUTTON_OK"); });
  ui::Waiting::onNews.Add(flow, [&](const std::string& textId, const auto&) { calls.push_back(textId); });
  const struct {
    const char* name;
    bool isWrite, isRefused;
    std::vector<std::string> news;
  } cases[] = {{"a purchase", true, false, {"DONE"}},
               {"a refused purchase", true, true, {"REFUSED"}},
               {"a list", false, false, {}}};
  for (const auto& [name, isWrite, isRefused, news] : cases) {
    SCOPED_TRACE(name);
    EnterShop();
    std::function<void()> answer;
    {
      const auto request = shown->Request({.done = "DONE", .refused = "REFUSED"});
      network::Wait::Scope::Current()->hasWritten = isWrite;  // as a request that changes something does
      const auto then = [this] { calls.push_back("screen"); };
      answer = isRefused ? std::function<void()>(request.Refusal(then)) : request.Answer(then);
    }
    EXPECT_EQ(network::Wait::Scope::Current(), nullptr) << "what follows is asked for by nobody who waits";
    ui::Waiting::LeaveAll();
    EXPECT_FALSE(backKey.isLocked());
    shown->Back();
    Frames(60);
    EnterShop();
    Offer::Show();
    Frames(30);
    const int drawn = timesDrawn;
    calls.clear();
    answer();
    Frames(60);
    EXPECT_EQ(calls, news);
    EXPECT_GT(timesDrawn, drawn);
    EXPECT_EQ(Windows().size(), news.empty() ? 1 : 0);
    ui::Dialog::ClearAll();
    shown->Back();
    ExpectMap();
  }
}

TEST_F(KitTest, OnlyTheFirstDecisionCountsAndItsResultsReachTheScreenBelow) {
  EnterShop();
  shown->Back<Map>([](Map& map) { map.bought = 3; });
  shown->Back<Map>([](Map& map) { map.bought = 4; });
  shown->Visit(Shop());
  ExpectMap();
  EnterShop();
  shown->Back<Shop>([](Shop&) { ADD_FAILURE() << "it is another screen"; });
  ExpectMap();
  EXPECT_THAT(calls, ElementsAre("bought 3, scrolled 7", "bought 3, scrolled 7"));
}

TEST_F(KitTest, AScreenThatLeavesBeforeItIsReadyIsNeverSeen) {
  std::vector<std::string> revealed;
  flow.fade.In = [&] { revealed.push_back(flow.sequenceName()); };
  ready = false;
  EnterShop();
  flow.object().GetInChildren<Screen>()->Back();
  Frames(30);
  ready = true;
  ExpectMap();
  EXPECT_THAT(revealed, ElementsAre("Map"));
}

}  // namespace
}  // namespace screens
