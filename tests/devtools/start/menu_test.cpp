/*
 * Works the debug menu as a person would, over a whole game that has reached its map. A test opens
 * a page with the key, uses an entry by its name and closes the menu, then runs frames until the
 * game shows the effect. The menu's key toggles, so each helper that opens the menu counts on
 * finding it closed. What the game believes is also compared with the server's records where an
 * entry changes the player.
 */
#include "devtools/start/start.h"

#include <set>

#include "devtools/menu/debug_menu.h"
#include "devtools/walk/map_walk.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/toggle.h"
#include "framework/maths/map_math.h"
#include "network/services/blocks.h"
#include "state/game/session/wallet.h"
#include "tests/wiring/on_the_map.h"

namespace devtools {
namespace {

using state::GameWork;

struct MenuTest : wiring::OnTheMap {
  // The base class has brought the game to the map by now, and the menu's instance is there only
  // after Start.
  MenuTest() { Start(*game.renderer, *game.state, *game.map, true); }

  static DebugMenu& menu() { return *DebugMenu::instance(); }
  void Press(engine::Key key) {
    // Both events are queued before a frame runs; the ten frames then let the menu react.
    game.input.Inject(engine::KeyEvent{key, true});
    game.input.Inject(engine::KeyEvent{key, false});
    Run(10);
  }
  void Run(int frames) {
    for (int i = 0; i < frames; ++i) game.engine.Step(WholeGame::kFrame);
  }
  static engine::Object& Entry(const Page& page, const std::string& name) {
    for (const auto& row : page.m_Column->children()) {
      if (row->name == name) return *row;
    }
    // Throwing names the missing entry and ends the test, so callers may use the result unchecked.
    throw std::runtime_error("no entry " + name);
  }
  // Tries whichever control the entry has and leaves switches and sliders as they were. An entry
  // without a control, such as a plain text, is passed over.
  void Use(engine::Object& entry) {
    if (auto* control = entry.GetInChildren<ui::Switch>()) {
      // Flipping twice brings the switch back to its first state.
      for (int i = 0; i < 2; ++i) {
        control->Set(!control->isOn());
        Run(3);
      }
    } else if (auto* slider = entry.GetInChildren<engine::Slider>()) {
      const float value = slider->value();
      // Visits both ends and returns to the value that was read before the first move.
      for (const float place : {slider->minimum(), slider->maximum(), value}) slider->Set(place);
    } else if (auto* button = entry.Get<engine::Button>()) {
      button->Click();
      Run(10);
    }
  }
  void Open(const Page& page) {
    Press(DebugMenu::kKey);
    // Turns the pages until the wanted one is visible, and gives up after the last, so that the
    // check below fails instead of looping forever.
    for (int i = 0; i < std::ssize(menu().pages()) && !page.object().activeInHierarchy(); ++i)
      menu().ShowPage(i);
    EXPECT_TRUE(page.object().activeInHierarchy());
  }
  void GoBackFrom(const std::string& screen) {
    game.RunUntil([&] { return game.IsOpen(screen); });
    GoBack();
  }
  void Click(const std::string& page, const std::string& entry) {
    Open(menu().page(page));
    Use(Entry(menu().page(page), entry));
    menu().Close();
  }
};

TEST_F(MenuTest, EveryEntryCanBeTriedOverTheRunningGame) {
  // These lead on to the map by themselves, so there is no screen to go back from.
  const std::set<std::string> leadToTheMap{"Home",     "Loading", "PlayerCreation",
                                           "Prologue", "Startup", "Title"};
  for (const auto& page : menu().pages()) {
    const auto& entries = page->m_Column->children();
    // Goes by index and asks for the size each time, because using an entry can add rows to the
    // page, as the list of canvases does.
    for (std::size_t i = 0; i < entries.size(); ++i) {
      SCOPED_TRACE(page->object().name + ": " + entries[i]->name);
      if (entries[i]->name == "SpotDetail") {
        Click("Places", "Sapporo");  // Sapporo is a place that has spots
        FindSpot();
      }
      Open(*page);
      Use(*entries[i]);
      menu().Close();
      const bool isScreen = page->object().name == "Viewers" || page->object().name == "Screens";
      if (isScreen && !leadToTheMap.contains(entries[i]->name)) GoBackFrom(entries[i]->name);
      RunUntilMap();
    }
  }
}

TEST_F(MenuTest, GiftsAreReal) {
  const GameWork& state = game.state->work;
  const auto stones = state.wallet().walkStone();
  Click("Gifts", "1,000 walk stones");
  // The comma runs Press at each check and then tests the stones, so the game is pressed onwards
  // while the gift is on its way.
  game.RunUntil([&] { return game.Press(), state.wallet().walkStone() >= stones + 1000; });
  const int rank = state.playerWork()->rank();
  Click("Gifts", "The next rank");
  game.RunUntil([&] { return game.Press(), state.playerWork()->rank() > rank; });
  // Only looks at the server's player: the gift must have been booked there and not just shown in
  // the game.
  ChangeOnServer([&](server::Call& call) {
    EXPECT_EQ(call.player().experience, state.playerWork()->rankExp());
    EXPECT_GE(call.player().free_stones, stones + 1000);
  });
}

TEST_F(MenuTest, OpensAlsoWhileATextIsWritten) {
  game.input.StartWriting({}, 20);
  Press(DebugMenu::kKey);
  EXPECT_TRUE(menu().isOpen());
  Press(DebugMenu::kKey);
  EXPECT_FALSE(menu().isOpen());
}

TEST_F(MenuTest, ACanvasThatIsOffStaysInTheList) {
  const Page& page = menu().page("Canvases");
  // Finds the switch anew at each use, so nothing is held across the click that lists the canvases
  // again.
  const auto control = [&] { return Entry(page, "Root Main").GetInChildren<ui::Switch>(true); };
  Click("Canvases", "Look at those of now");
  control()->Set(false);
  Click("Canvases", "Look again");
  EXPECT_FALSE(control()->isOn());
  control()->Set(true);
  EXPECT_TRUE(ui::UIRoot::FindRoot("Root Main")->Get<engine::Canvas>()->enabled());
}

TEST_F(MenuTest, ACanvasTellsWhatItDrawsAndHowDeep) {
  const Page& page = menu().page("Canvases");
  Click("Canvases", "Look at those of now");
  Click("Canvases", "What is on Raycast Guard");
  EXPECT_THAT(page.m_Column->GetInChildren<engine::Text>(true)->text(), testing::StartsWith("All"));
  const auto texts = page.m_Column->GetAllInChildren<engine::Text>(true);
  // The first number isn't fixed by the test, but the zero and the name after it are.
  EXPECT_THAT(texts.back()->text(), testing::MatchesRegex("Raycast Guard\n[0-9]+, 0: Cover"));
}

TEST_F(MenuTest, ARandomBlockCanBeMadeToFail) {
  using RandomBlock = network::services::Block::StatesRandom;
  const Page& page = menu().page("Experiments");
  // Turned on here, the switch must spoil one request and then turn itself off, which is read
  // after the page is opened again.
  auto& control = *Entry(page, "The next random block fails").GetInChildren<ui::Switch>(true);
  control.Set(true);
  bool failed = false;
  std::make_shared<RandomBlock>()->Put(nullptr, [&](RandomBlock::FailureReason) { failed = true; });
  game.RunUntil([&] { return failed; });
  Open(page);
  EXPECT_FALSE(control.isOn());
}

TEST_F(MenuTest, StartsAnewAsSomebodyElseElsewhere) {
  const auto player = [this] { return game.state->work.playerWork()->uniqId; };
  const auto choose = [&](const char* entry) {
    Entry(menu().page("Restart"), entry).GetInChildren<engine::Toggle>(true)->Set(true);
  };
  const auto startAnew = [this] {
    Click("Restart", "Start the game anew");
    // Waits for the old map to go first; otherwise the wait for the map could end at once on the
    // one still open.
    game.RunUntil([&] { return !game.IsOpen("Home"); });
    RunUntilMap();
  };
  const std::string first = player();
  // Both choices only take effect at the restart, so they are made before it.
  choose("A new guest, who isn't this machine's account");
  choose("Stand still at Sapporo");
  startAnew();
  EXPECT_NE(player(), first);
  const engine::GeoPoint kSapporo{43.0609, 141.3564};
  const auto place = wiring::LocationOfPlayer(*game.map).position;
  // Ends the test if there is no position, as the next check dereferences it.
  ASSERT_TRUE(place);
  EXPECT_LT(framework::MapMath::CalculateDistanceHubeny(*place, kSapporo), 1);

  choose("This machine's account");
  choose("Where the device says");
  startAnew();
  // Playing as a guest must leave the machine's own account in place, so its player comes back.
  EXPECT_EQ(player(), first);
}

TEST_F(MenuTest, APlaceIsReachedAtOnceAndTheMapGoesOnThere) {
  Click("Places", "Sapporo");
  const engine::GeoPoint kSapporo{43.0609, 141.3564};
  game.RunUntil([&] {
    game.Press();
    // The position may be empty while the map moves, hence the check before the distance.
    const auto position = wiring::LocationOfPlayer(*game.map).position;
    return position && framework::MapMath::CalculateDistanceHubeny(*position, kSapporo) < 1;
  });
  FindSpot();  // succeeds once the town around the new place has loaded
}

}  // namespace
}  // namespace devtools
