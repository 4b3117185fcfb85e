/*
 * Checks how game objects, their components and their callbacks live and end. Time passes only in
 * engine.Step(), which also carries out destruction, runs due routines and delivers answers from
 * the background. The tests therefore alternate between a request and a step, and then look at
 * what was recorded. Several of them check the order of events, as callbacks that come too late or
 * on another thread are what these helpers have to prevent.
 */
#include <gmock/gmock.h>

#include "framework/objects/background.h"
#include "framework/objects/call.h"
#include "framework/objects/scene_search.h"
#include "framework/objects/singleton.h"
#include "framework/objects/state_machine.h"
#include "tests/support/log_guard.h"

using namespace framework;
using engine::Object;
using testing::ElementsAre;

namespace {

// Shared by all Managers, so a test that reads it has to clear it first.
std::vector<std::string> story;

class Manager : public SingletonBehaviour<Manager> {
 protected:
  // The instance has to be set before this hook runs and may be reset only after the one below.
  // Otherwise the story gets one of the other entries.
  void OnCreateSingleton() override { story.push_back(instance() == this ? "create" : "create too early"); }
  void OnDestroySingleton() override { story.push_back(instance() == this ? "destroy" : "destroy too late"); }
};

TEST(SingletonBehaviour, TheFirstStaysAndASecondGoesWithItsWholeObject) {
  engine::Engine engine;
  story.clear();
  Manager& first = Object::Create("first").Add<Manager>();
  // The reference turns false once the object is destroyed, so it can be checked without touching
  // the object.
  const engine::Ref<Object> second = Object::Create("second");
  second->Add<Manager>();
  engine.Step(.1f);
  EXPECT_FALSE(second);
  EXPECT_EQ(Manager::instance(), &first);
  Destroy(first.object());
  engine.Step(.1f);
  EXPECT_EQ(Manager::instance(), nullptr);
  const Manager& next = Object::Create("next").Add<Manager>();
  EXPECT_EQ(Manager::instance(), &next);
  // The second Manager left no entry, neither for a creation nor for an end. The one on "next" is
  // still alive here, so no last "destroy" follows.
  EXPECT_THAT(story, ElementsAre("create", "destroy", "create"));
}

TEST(StateMachine, LeavesBeforeItEntersAndClearsWhatTheStateWasGiven) {
  enum class State { A, B, Unknown };
  StateMachine<State> machine;
  std::vector<std::string> told;
  for (const auto& [key, name] : {std::pair{State::A, "A"}, {State::B, "B"}}) {
    machine.Add(
        key, [&told, name = name](const Parameters&) { told.push_back(std::string("enter ") + name); },
        [&told, name = name] { told.push_back(std::string("update ") + name); },
        [&told, name = name] { told.push_back(std::string("exit ") + name); });
  }
  // Without a state this does nothing, so the story starts with "enter A".
  machine.Update();
  const auto given = std::make_shared<std::map<std::string, std::any>>();
  (*given)["speed"] = 3;
  machine.SetState(State::A, given);
  machine.Update();
  EXPECT_EQ(given->size(), 1u);
  // Leaving A empties the very map that the caller handed over, as it is shared and not copied.
  // While A lasts, the map stays filled.
  machine.SetState(State::B);
  EXPECT_TRUE(given->empty());
  // The state is looked up before B is left: a failed change adds no "exit B" and keeps B current.
  EXPECT_THROW(machine.SetState(State::Unknown), std::out_of_range);
  EXPECT_EQ(machine.currentState(), State::B);
  EXPECT_THROW(machine.Add(State::A, nullptr), std::invalid_argument);
  // Leaves the current state, which gives the only "exit B". The update after it reaches no state.
  machine.Clear();
  machine.Update();
  EXPECT_THAT(told, ElementsAre("enter A", "update A", "exit A", "enter B", "exit B"));
}

TEST(SceneSearch, FindsByNameAndByPartOfAName) {
  engine::Engine engine;
  Object& root = Object::Create("Root");
  Object& icon = Object::Create("Root_Icon_Spot", &root);
  Object& inner = Object::Create("Icon", &icon);
  Object& second = Object::Create("__Icon", &root);
  EXPECT_EQ(FindRecursively(root, "Icon"), &inner);
  EXPECT_EQ(StartsWithRecursively(root, "Root_"), &icon);
  // The search goes down into each child before the next one: inner, two levels deep, is found
  // before second, a direct child.
  EXPECT_EQ(EndsWithRecursively(root, "Icon"), &inner);
  EXPECT_EQ(MatchRecursively(root, "Spot", {"_"}), &icon);
  // An empty part matches nothing, although "__Icon" split at "_" contains some.
  EXPECT_EQ(MatchRecursively(root, "", {"_"}), nullptr);
  std::vector<Object*> all;
  MatchesRecursively(root, all, "Icon", {"_"});
  // Matches come in the order of the search. The object inner isn't among them: it lies below
  // icon, which is a match itself.
  EXPECT_THAT(all, ElementsAre(&icon, &second));
}

TEST(Calls, AMissingCallbackIsHarmlessAndALateOneIsDroppedWithItsOwner) {
  EXPECT_EQ(CallOr(std::function<int(int)>(), 7, 1), 7);
  Call(std::function<void(int)>(), 1);
  engine::Engine engine;
  Manager& owner = Object::Create("owner").Add<Manager>();
  int calls = 0;
  const std::function<void(int)> late = WhileAlive(owner, [&](int n) { calls += n; });
  owner.Run(CallAfterSeconds(.3f, [&] { ++calls; }));
  late(1);
  engine.Step(.2f);
  EXPECT_EQ(calls, 1);
  Destroy(owner.object());
  // At 0.4 seconds the routine that was due at 0.3 still runs, which makes 2. Only then is the
  // owner gone, and the call below is dropped.
  engine.Step(.2f);
  late(1);
  EXPECT_EQ(calls, 2) << "the routine was due in the frame that destroyed its owner";
}

TEST(Background, WhatTheAnswerHoldsEndsWhereItBegan) {
  engine::Engine engine;
  const auto here = std::this_thread::get_id();
  std::thread::id worked, ended;
  int answer = 0;
  {
    // Owns nothing: the engine's address merely makes the pointer non-null, and the deleter notes
    // the thread on which the last copy ends. The enclosing block drops the local copy. If it
    // lived on, the loop after the block would never end.
    const std::shared_ptr<void> held(&engine, [&](void*) { ended = std::this_thread::get_id(); });
    Background::Run(
        [&] {
          worked = std::this_thread::get_id();
          return 7;
        },
        [&answer, held](int result) { answer = result; });
  }
  while (ended == std::thread::id()) engine.Step(.01f);
  EXPECT_EQ(answer, 7);
  EXPECT_EQ(ended, here);
  EXPECT_NE(worked, here);

  // Reset, or the second loop would end at once with the result of the first run.
  ended = {};
  ExpectError expected("no memory");
  Background::Run([]() -> int { throw std::runtime_error("no memory"); },
                  [&, held = std::shared_ptr<void>(&engine, [&](void*) {
                        ended = std::this_thread::get_id();
                      })](int result) { answer = result; });
  while (ended == std::thread::id()) engine.Step(.01f);
  // After a failure the callback gets a default value. The earlier 7 has to be replaced by 0, so
  // this also shows that the callback ran.
  EXPECT_EQ(answer, 0) << "whoever waits hears of a failure, too";
  EXPECT_EQ(ended, here);
}

TEST(Background, AGameThatIsTornDownHearsNothingMore) {
  engine::Engine engine;
  std::string told;
  const auto ask = [&](const char* name) {
    Background::Run([=] { return std::string(name); }, [&](const std::string& answer) { told += answer; });
  };
  ask("old ");
  // Cuts off the answers asked for so far. A request made afterwards is delivered as usual.
  Background::instance()->Detach();
  ask("new ");
  while (told.find("new") == told.npos) engine.Step(.01f);
  // Gives a late "old " some frames to turn up in.
  for (int frame = 0; frame < 10; ++frame) engine.Step(.01f);
  EXPECT_EQ(told, "new ");
}

}  // namespace
