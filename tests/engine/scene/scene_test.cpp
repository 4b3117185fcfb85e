#include <gmock/gmock.h>

#include "engine/scene/catalogue.h"
#include "engine/scene/event.h"
#include "tests/support/log_guard.h"

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr float kFrame = 1 / 30.f;
std::vector<std::string> story;

struct Teller : Component {
  explicit Teller(std::string name = "it") : who(std::move(name)) {}
  void Tell(const std::string& what) { story.push_back(who + " " + what); }
  void OnCreate() override { Tell("create"); }
  void OnEnable() override { Tell("enable"); }
  void OnStart() override { Tell("start"); }
  void OnDisable() override { Tell("disable"); }
  void OnDestroy() override { Tell("destroy"); }
  std::string who;
};

struct Updater : Component {
  explicit Updater(std::function<void(Updater&)> f) : update(std::move(f)) {}
  void OnUpdate() override { update(*this); }
  std::function<void(Updater&)> update;
};

class SceneTest : public testing::Test {
 protected:
  void SetUp() override { story.clear(); }
  std::vector<std::string> Told() { return std::exchange(story, {}); }
  Engine engine;
};

TEST_F(SceneTest, ATemplateWakesWholeAndParentsFirst) {
  Object& made = Instantiate("window", nullptr, [](Object& o) {
    o.Add<Teller>("window");
    Object& hidden = Object::Create("hidden", &o);
    hidden.Add<Teller>("hidden");
    hidden.SetActive(false);
    Object::Create("button", &o).Add<Teller>("button");
    EXPECT_THAT(story, ElementsAre()) << "nothing wakes before the tree is whole";
  });
  EXPECT_THAT(Told(), ElementsAre("window create", "hidden create", "button create", "window enable",
                                  "button enable"));
  engine.Step(kFrame);
  EXPECT_THAT(Told(), ElementsAre("window start", "button start"));

  made.Find("hidden")->SetActive(true);
  EXPECT_THAT(Told(), ElementsAre("hidden enable"));
  made.SetActive(false);
  made.SetActive(true);
  engine.Step(kFrame);
  EXPECT_THAT(Told(), ElementsAre("window disable", "hidden disable", "button disable", "window enable",
                                  "hidden enable", "button enable", "hidden start"))
      << "start comes once";
}

TEST_F(SceneTest, AnUnwiredPartIsNamedAndNothingIsLeftBehind) {
  struct Window : Component {
    Wired<Object> m_TextTitle{"m_TextTitle"};
    Wired<Object> m_Body{"m_Body"};
  };
  const auto build = [](bool whole) {
    return [whole](Object& o) {
      Window& w = o.Add<Window>();
      w.m_Body = o;
      if (whole) w.m_TextTitle = Object::Create("title", &o);
    };
  };
  try {
    Instantiate("window", nullptr, build(false));
    FAIL() << "an unwired template was made";
  } catch (const UnwiredPart& e) {
    EXPECT_THAT(e.what(), testing::HasSubstr("Window has no m_TextTitle"));
  }
  EXPECT_EQ(engine.objectCount(), 0u);
  EXPECT_EQ(Instantiate("window", nullptr, build(true)).Get<Window>()->m_TextTitle->name, "title");
}

TEST_F(SceneTest, DestructionCompletesWithinTheFrameWithItsCascade) {
  struct Cascade : Teller {
    using Teller::Teller;
    void OnDestroy() override {
      Teller::OnDestroy();
      if (other) Destroy(*other);
      EXPECT_TRUE(self) << "usable until its hook has run";
    }
    Ref<Object> other;
    Ref<Object> self;
  };
  Object& parent = Object::Create("parent");
  Object& child = Object::Create("child", &parent);
  Object& other = Object::Create("other");
  other.Add<Teller>("other");
  auto& cascade = child.Add<Cascade>("child");
  cascade.self = child;
  cascade.other = other;
  const Ref<Object> childRef = child, otherRef = other;
  const Ref<Component> componentRef = cascade;
  int updatesAfter = 0;
  child.Add<Updater>([&](Updater&) { ++updatesAfter; });
  Told();

  Destroy(child);
  Destroy(child);
  EXPECT_TRUE(parent.children().empty()) << "detached at once";
  EXPECT_TRUE(childRef);
  engine.Step(kFrame);
  EXPECT_EQ(updatesAfter, 0);
  EXPECT_THAT(Told(),
              ElementsAre("other start", "child disable", "child destroy", "other disable", "other destroy"));
  EXPECT_FALSE(childRef);
  EXPECT_FALSE(otherRef);
  EXPECT_THROW(componentRef->Name(), NullReference);
}

TEST_F(SceneTest, AnObjectIsEmptiedAlsoWhileItIsBeingDestroyed) {
  Object& parent = Object::Create("parent");
  const Ref<Object> child = Object::Create("child", &parent);
  Object::Create("other", &parent);
  DestroyChildren(parent);
  EXPECT_TRUE(parent.children().empty());
  const Ref<Object> late = Object::Create("late", &parent);
  Destroy(parent);
  DestroyChildren(parent);
  engine.Step(kFrame);
  EXPECT_FALSE(child || late);
}

// When the engine shuts down, a component may destroy other objects, as a screen does with its view.
TEST(Engine, AtItsEndTheFirstObjectOutlivesWhatOthersDestroy) {
  struct Screen : Component {
    void OnDestroy() override { Destroy(*view); }
    Ref<Object> view;
  };
  story.clear();
  {
    Engine engine;
    Object::Create("first").Add<Teller>("first");
    Object& layer = Object::Create("layer");
    Screen& screen = Object::Create("screen").Add<Screen>();
    screen.view = Object::Create("view", &layer);
    screen.view->Add<Teller>("view");
    story.clear();
  }
  EXPECT_THAT(story, ElementsAre("view disable", "view destroy", "first disable", "first destroy"));
}

TEST_F(SceneTest, ADisabledComponentGetsNoFurtherCallInTheFrame) {
  Updater* second = nullptr;
  int calls = 0;
  Object& o = Object::Create("o");
  o.Add<Updater>([&](Updater&) { second->SetEnabled(false); });
  second = &o.Add<Updater>([&](Updater&) { ++calls; });
  engine.Step(kFrame);
  EXPECT_EQ(calls, 0);
}

TEST_F(SceneTest, AFailingUpdateIsLoggedWithItsClassAndStopsNobody) {
  ExpectError expected("Updater.OnUpdate: boom");
  int calls = 0;
  Object& o = Object::Create("o");
  o.Add<Updater>([](Updater&) { throw std::runtime_error("boom"); });
  o.Add<Updater>([&](Updater&) { ++calls; });
  for (int i = 0; i < 50; ++i) engine.Step(kFrame);
  EXPECT_EQ(calls, 50);
  EXPECT_EQ(expected.seen, 2) << "logged at the first and the tenth time";
}

struct Late : Component {
  void OnLateUpdate() override { story.push_back("late"); }
};
struct Observer : Component {
  void OnLateUpdate() override { story.push_back("observer"); }
};

TEST_F(SceneTest, TheFrameRunsInItsOrder) {
  engine.SetOrder(kHookLateUpdate, {typeid(Observer)});
  Object& o = Object::Create("o");
  o.Add<Late>();
  o.Add<Observer>();
  struct Newcomer : Component {
    void OnStart() override { story.push_back("newcomer"); }
  };
  struct All : Component {
    void OnFixedUpdate() override { story.push_back("fixed"); }
    void OnUpdate() override { story.push_back("update"); }
    void OnAnimate() override { story.push_back("animate"); }
    Steps Work() {
      co_await NextFrame{};
      story.push_back("routine");
      Object::Create("newcomer").Add<Newcomer>();
      co_await EndOfFrame{};
      story.push_back("end of frame");
    }
    void OnStart() override { story.push_back("start"); }
  };
  All& all = o.Add<All>();
  all.Run(all.Work());
  const auto draw = engine.At(Moment::Draw, [] { story.push_back("draw"); });
  const auto input = engine.At(Moment::Input, [] { story.push_back("input"); });
  engine.Post([] { story.push_back("answer"); });
  engine.Step(engine.clock().fixedDelta);
  EXPECT_THAT(Told(), ElementsAre("input", "answer", "start", "fixed", "update", "routine", "animate",
                                  "observer", "late", "newcomer", "draw", "end of frame"));
}

TEST_F(SceneTest, ASceneChangeKeepsOnlyWhatIsKeptAlive) {
  Catalogue::Current().AddTemplate("Scenes/Town", [](Object& o) { o.Add<Teller>("town"); });
  Object& kept = Instantiate("boot", nullptr, [](Object& o) { Object::Create("manager", &o); });
  Object& manager = *kept.Find("manager");
  manager.KeepAlive();
  const Ref<Object> boot = kept;

  ASSERT_TRUE(engine.LoadScene("Town"));
  EXPECT_FALSE(boot);
  EXPECT_EQ(engine.activeScene(), "Town");
  EXPECT_EQ(engine.Find("manager"), &manager);
  ASSERT_TRUE(engine.LoadScene("Town"));
  EXPECT_THAT(Told(), ElementsAre("town create", "town enable", "town disable", "town destroy", "town create",
                                  "town enable"));
  ExpectError expected("no scene Nowhere");
  EXPECT_FALSE(engine.LoadScene("Nowhere"));
  EXPECT_EQ(engine.activeScene(), "Town");
}

TEST_F(SceneTest, PlacesFollowTheirParentsAndMovingKeepsLocalValues) {
  Object& parent = Object::Create("parent");
  Object& child = Object::Create("child", &parent);
  parent.SetLocalPosition({10, 0, 0});
  parent.SetLocalRotation(glm::angleAxis(glm::half_pi<float>(), glm::vec3(0, 1, 0)));
  parent.SetLocalScale(glm::vec3(2));
  child.SetLocalPosition({0, 0, 1});
  const auto near = [](glm::vec3 a, glm::vec3 b) { return glm::length(a - b) < 1e-5f; };
  EXPECT_TRUE(near(child.position(), {12, 0, 0})) << "a positive turn takes north to east";
  child.SetPosition({10, 0, 4});
  EXPECT_TRUE(near(child.position(), {10, 0, 4}));
  const glm::vec3 local = child.localPosition();
  child.SetParent(nullptr);
  EXPECT_EQ(child.localPosition(), local);
  EXPECT_THROW(parent.SetParent(&Object::Create("below", &parent)), std::logic_error);
}

TEST(Events, RaisingWalksTheListenersAsTheyWere) {
  Event<int> event;
  std::vector<std::string> heard;
  event.AddFixed([&](int n) { heard.push_back("fixed " + std::to_string(n)); });
  for (const char* name : {"a", "b"}) {
    event.Add([&, name](int) {
      heard.push_back(name);
      event.RemoveAll();
    });
  }
  event.Raise(1);
  event.Raise(2);
  EXPECT_THAT(heard, ElementsAre("fixed 1", "a", "b", "fixed 2"));
}

}  // namespace
