#include "app/flow/sequence_manager.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <random>

#include "app/flow/scene_loader.h"
#include "engine/scene/catalogue.h"
#include "tests/app/flow/screens.h"
#include "tests/support/log_guard.h"

namespace app {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

struct SequenceManagerTest : testing::Test, Screens {};

TEST_F(SequenceManagerTest, ScreenLeftForAnotherComesBackAsItWas) {
  Enter("Home");
  EXPECT_THAT(TakeLog(), ElementsAre("Home Bootstrap", "Home Open"));
  Enter("Shop", true);
  EXPECT_THAT(TakeLog(), ElementsAre("Home Close", "Home Backup", "Shop Bootstrap", "Shop Open"));

  ASSERT_NE(flow.GetBackParameters(), nullptr);
  *flow.GetBackParameters() = std::string("something bought");
  input.Inject(engine::KeyEvent{engine::Key::Escape, true});
  Step();
  input.Inject(engine::KeyEvent{engine::Key::Escape, false});
  Settle();
  EXPECT_THAT(TakeLog(),
              ElementsAre("Shop Close", "Home Bootstrap back", "Home with something bought", "Home Open"));
  EXPECT_FALSE(flow.Back());
  EXPECT_EQ(flow.GetBackParameters(), nullptr);
}

// Pressing the back key during a change would remove the screen to which the change returns.
TEST_F(SequenceManagerTest, BackKeyIsNotHeardDuringAChange) {
  flow.changeScene = [](const std::string&) -> engine::Steps { co_await engine::Seconds{.2f}; };
  for (const char* name : {"Home", "Shop", "Spot"}) Enter(name, true);
  EXPECT_TRUE(backKey.PressBackKey());
  for (; flow.isChanging(); Step()) EXPECT_FALSE(backKey.PressBackKey());
  EXPECT_EQ(flow.sequenceName(), "Shop");
}

TEST_F(SequenceManagerTest, OnlyAnotherGroupComesOutOfTheCover) {
  SequenceSetting opening = SequenceSettingOf("Loading");
  opening.name = "Opening";
  opening.leftAs = FadeGroup::Map;
  AddSequence(opening);
  Enter("Opening");
  const std::pair<const char*, bool> kChanges[] = {{"Home", false}, {"Shop", false},   {"Opening", true},
                                                   {"Home", false}, {"Loading", true}, {"Home", true}};
  for (const auto& [screen, fades] : kChanges) {
    Enter(screen);
    EXPECT_EQ(flow.fades(), fades) << screen;
  }
}

TEST_F(SequenceManagerTest, RequestsWaitForTheRunningChange) {
  Request("A", false, false);
  Request("B", false, false);
  Request("C", false, false);
  flow.ClearRequest();
  Request("D", false, false);
  Settle();
  EXPECT_THAT(TakeLog(), ElementsAre("A Bootstrap", "A Open", "A Close", "D Bootstrap", "D Open"));
}

TEST_F(SequenceManagerTest, WhoeverDoesntWaitForAScreenIsBackOnTheOneBefore) {
  Add("Silent", FadeGroup::Map, [](auto, auto) {});
  notReady = {"Slow"};
  Add("Slow");
  Enter("Home");
  EXPECT_FALSE(flow.TurnBack());
  for (const char* name : {"Silent", "Slow"}) {
    TakeLog();
    Enter(name, true);
    EXPECT_TRUE(flow.TurnBack());
    EXPECT_FALSE(flow.TurnBack()) << "once is enough";
    Settle();
    EXPECT_EQ(flow.sequenceName(), "Home");
    EXPECT_THAT(TakeLog(), Contains("Home Open"));
    EXPECT_FALSE(backKey.isLocked());
  }
}

// The server call of a screen runs in parallel with the change. Its reply must reach only the screen that
// made the call.
TEST_F(SequenceManagerTest, ServerCallOfTheScreen) {
  std::map<std::string, std::pair<std::function<void()>, std::function<void()>>> calls;
  for (const std::string name : {"Quick", "Slow", "Other"}) {
    Add(name, FadeGroup::Map, [&, name](auto onSuccess, auto onFailure) {
      if (name == "Quick") onSuccess();
      calls[name] = {onSuccess, onFailure};
    });
  }
  Add("Offline");
  Enter("Offline");
  EXPECT_THAT(TakeLog(), ElementsAre("Offline Bootstrap", "Offline Open"));
  Enter("Quick");
  EXPECT_THAT(TakeLog(), ElementsAre("Offline Close", "Quick Bootstrap", "Quick answer", "Quick Open"));

  Enter("Slow");
  EXPECT_THAT(TakeLog(), ElementsAre("Quick Close", "Slow Bootstrap"));
  EXPECT_TRUE(backKey.isLocked());
  Request("Other", false, true);
  Settle();
  calls["Slow"].first();
  Step();
  EXPECT_THAT(TakeLog(), ElementsAre("Slow Close", "Other Bootstrap"));
  calls["Other"].second();
  Settle();
  EXPECT_THAT(TakeLog(), ElementsAre("Other no answer", "Other Open"));
}

TEST_F(SequenceManagerTest, ALateReplyHoldsOnlyWhoNeedsIt) {
  std::function<void()> reply;
  for (const bool waits : {true, false}) {
    const std::string name = waits ? "Waiting" : "Asking";
    Add(name, FadeGroup::Map, [&](auto onSuccess, auto) { reply = onSuccess; }, waits);
    Enter(name);
    EXPECT_EQ(log.back(), name + (waits ? " Bootstrap" : " Open"));
    TakeLog();
    reply();
    Settle();
    EXPECT_EQ(TakeLog().size(), waits ? 2 : 0);
    EXPECT_FALSE(backKey.isLocked());
  }
}

// After each kind of change, the back key works and only one screen exists.
TEST_F(SequenceManagerTest, EveryChangeEndsUnlocked) {
  const struct {
    const char* next;
    bool stack;
  } kCases[] = {{"Far", false}, {"Near", false}, {"Far", true}, {"Plain", true}};
  for (const auto& c : kCases) {
    SCOPED_TRACE(fmt::format("{} {}", c.next, c.stack));
    Enter("Start");
    const std::size_t before = count();
    backKey.Lock();  // a window locks the key, and closes with the screen before it can unlock it
    const auto held = ui::BackKey::Hold();
    Enter(c.next, c.stack);
    EXPECT_FALSE(backKey.isLocked());
    EXPECT_EQ(count(), before);
    EXPECT_EQ(flow.Back(), c.stack);
    Settle();
    EXPECT_FALSE(backKey.isLocked());
    backKey.Lock();
    EXPECT_TRUE(backKey.isLocked());  // a lock count below zero would make this fail
    backKey.Unlock();
  }
}

TEST_F(SequenceManagerTest, AnUnknownScreenClosesNothing) {
  Enter("Home");
  TakeLog();
  ExpectError expected("there is no screen Hoem");
  EXPECT_FALSE(Request("Hoem", true, true));
  Settle();
  EXPECT_EQ(flow.sequenceName(), "Home");
  EXPECT_THAT(TakeLog(), IsEmpty());
}

// A change may be replaced by another one in any of its frames. Nothing of the first one must remain.
TEST_F(SequenceManagerTest, OverwrittenInAnyFrame) {
  flow.changeScene = [](const std::string&) -> engine::Steps { co_await engine::Seconds{.2f}; };
  for (int frame = 0; frame < 25; ++frame) {
    SCOPED_TRACE(frame);
    Enter("Start");
    TakeLog();
    Request("Given up", frame % 2 == 0, false);
    Step(frame);
    Request("Loading", false, true);
    Settle();
    EXPECT_EQ(flow.sequenceName(), "Loading");
    EXPECT_EQ(log.back(), "Loading Open");
    EXPECT_EQ(count(), 1u);
    EXPECT_FALSE(backKey.isLocked());
    backKey.Clear();
  }
}

TEST_F(SequenceManagerTest, OverwrittenFromWithinACallOfTheScreen) {
  for (const std::string at : {"Home Bootstrap", "Home Open", "Home Close", "Home Backup"}) {
    SCOPED_TRACE(at);
    onNote = [&](const std::string& note) {
      if (note != at) return;
      onNote = nullptr;
      Request("Loading", false, true);
    };
    Enter("Home");
    Enter("Next", true);
    Settle();
    EXPECT_EQ(onNote, nullptr);
    EXPECT_EQ(count(), 1u);
    EXPECT_EQ(fadeFrames, 0);
    EXPECT_FALSE(backKey.isLocked());
    EXPECT_THAT(log, testing::Contains("Loading Open"));
    backKey.Clear();
    TakeLog();
  }
}

// A screen that never finishes loading must not trap the player: the back key works again, and the next
// requested screen takes its place.
TEST_F(SequenceManagerTest, ScreenThatNeverGetsReady) {
  Enter("Home");
  notReady = {"Stuck"};
  Enter("Stuck", true);
  EXPECT_TRUE(backKey.isLocked());
  {
    ExpectError expected("Stuck doesn't get ready");
    Step(61 * 30);
  }
  EXPECT_FALSE(backKey.isLocked());
  TakeLog();
  EXPECT_TRUE(backKey.PressBackKey());
  Settle();
  EXPECT_THAT(TakeLog(),
              ElementsAre("Stuck Close", "Home Bootstrap back", "Home with what Home left", "Home Open"));
}

// When the game is torn down, the replies that a change waits for never arrive.
TEST_F(SequenceManagerTest, AResetThatWaitsForTheRunningChangeIsNotHeldUp) {
  notReady = {"Stuck"};
  Add("Asking", FadeGroup::Map, [](auto, auto) {});
  for (const char* name : {"Stuck", "Asking"}) {
    Enter(name);
    flow.ClearRequest();
    Request("Loading", false, false);
    Settle();
    EXPECT_EQ(log.back(), "Loading Open");
    EXPECT_FALSE(backKey.isLocked());
  }
}

TEST_F(SequenceManagerTest, FailingScreenDoesNotStopTheFlow) {
  onNote = [](const std::string& note) {
    if (note.starts_with("Bad")) throw std::runtime_error(note);
  };
  ExpectError bootstrap("Bad Bootstrap"), open("Bad Open"), close("Bad Close"), backup("Bad Backup");
  Enter("Bad");
  Enter("Home", true);
  EXPECT_EQ(log.back(), "Home Open");
  EXPECT_EQ(count(), 1u);
  EXPECT_FALSE(backKey.isLocked());
}

TEST_F(SequenceManagerTest, SceneIsThereBeforeTheScreen) {
  engine::Catalogue::Current().AddTemplate("Scenes/Field", [](engine::Object&) {});
  engine::Object::Create("loader").Add<SceneLoader>().object().KeepAlive();
  flow.object().KeepAlive();
  backKey.object().KeepAlive();
  engine::Object::Create("old");
  flow.changeScene = [](const std::string&) -> engine::Steps {
    bool loaded = false;
    SceneLoader::instance()->Load("Field", false, [&] { loaded = true; });
    co_await engine::Until{[&] { return loaded; }};
  };
  flow.onPreCreate.Add([&](const std::string& name) { log.push_back(engine.activeScene() + " " + name); });
  Enter("Home");
  EXPECT_THAT(TakeLog(), ElementsAre("Field Home", "Home Bootstrap", "Home Open"));
  EXPECT_EQ(engine.Find("old"), nullptr);
}

TEST_F(SequenceManagerTest, AThousandChangesLeaveNothingBehind) {
  std::mt19937 random(7);
  const auto chance = [&](int percent) { return int(random() % 100) < percent; };
  const char* const kNames[] = {"Home", "Near", "Shop", "Spot"};
  Enter("Home");
  const std::size_t objects = engine.objectCount();
  for (int i = 0; i < 1000; ++i) {
    Request(kNames[random() % 4], chance(50), chance(20));
    if (chance(30)) backKey.PressBackKey();
    if (chance(10)) flow.Back();
    if (chance(3)) {
      backKey.Clear();
      flow.ClearRequest();
      Request("Home", false, true);
    }
    Step(random() % 12);
  }
  for (int i = 0; i < 1000 && flow.Back(); ++i) Settle();
  Step(30000);
  EXPECT_FALSE(backKey.isLocked());
  EXPECT_EQ(engine.objectCount(), objects);
  EXPECT_TRUE(log.back().ends_with(" Open"));
}

}  // namespace
}  // namespace app
