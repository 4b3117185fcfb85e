#include "ui/roots/back_key.h"

#include <gmock/gmock.h>

#include "engine/canvas/canvas.h"
#include "engine/input/input.h"
#include "engine/scene/engine.h"
#include "tests/support/log_guard.h"

namespace ui {
namespace {

struct BackKeyTest : testing::Test {
  bool Push(engine::Object& owner, bool irregular = false) {
    return key.Push(&owner, [this, name = owner.name] { pressed += name; }, irregular);
  }
  std::string Press() {
    pressed.clear();
    return key.PressBackKey() ? pressed : "nobody";
  }

  engine::Engine engine;
  engine::Input input{engine};
  BackKey& key = engine::Object::Create("key").Add<BackKey>();
  engine::Object& a = engine::Object::Create("a");
  engine::Object& b = engine::Object::Create("b");
  engine::Object& panel = engine::Object::Create("panel");
  std::string pressed;
};

TEST_F(BackKeyTest, TopmostEntryAnswersUntilItsOwnerTakesItOff) {
  EXPECT_EQ(Press(), "nobody");
  EXPECT_TRUE(Push(a));
  EXPECT_FALSE(Push(a));
  EXPECT_TRUE(Push(b));
  EXPECT_TRUE(Push(a));
  EXPECT_EQ(Press(), "a");
  EXPECT_EQ(Press(), "a");
  EXPECT_FALSE(key.Pop(&b));
  EXPECT_TRUE(key.Pop(&a));
  EXPECT_EQ(Press(), "b");
}

TEST_F(BackKeyTest, IrregularEntriesAnswerDespiteLocks) {
  Push(a);
  Push(panel, true);
  key.Lock();
  EXPECT_EQ(Press(), "panel");
  EXPECT_FALSE(key.Pop(&panel));  // irregular entries need the second argument
  EXPECT_TRUE(key.Pop(&panel, true));
  EXPECT_EQ(Press(), "nobody");
  key.Unlock();
  key.Unlock();  // once too often, which has no effect
  EXPECT_EQ(Press(), "a");
}

// A window may open while screens change, before the page behind it does.
TEST_F(BackKeyTest, WhatIsDrawnInFrontAnswersFirst) {
  a.Add<engine::Canvas>().order = 1;
  b.Add<engine::Canvas>().order = 2;
  Push(b);
  Push(a, true);
  EXPECT_EQ(Press(), "b");
  EXPECT_TRUE(key.Pop(&b));
  EXPECT_EQ(Press(), "a");
}

TEST_F(BackKeyTest, EntryOfAScreenIsUsedOnceAndOutlivesItsObject) {
  std::string back;
  key.PushBySequence(&a, std::string("home"), [&](const std::any& parameters) {
    back = std::any_cast<std::string>(parameters);
    Push(b);  // the previous screen adds its own entry
  });
  engine::Destroy(a);
  engine.Step(0);
  Push(panel);  // a panel is open over the screen
  EXPECT_TRUE(key.GetPopSequenceParameters().has_value());
  key.Lock();
  EXPECT_TRUE(key.PopBySequence());
  key.Unlock();
  EXPECT_EQ(back, "home");
  EXPECT_FALSE(key.GetPopSequenceParameters().has_value());
  EXPECT_EQ(Press(), "b");
}

TEST_F(BackKeyTest, WindowDestroyedBelowAnotherLeavesNoEntry) {
  Push(a);
  Push(b);
  Push(panel);
  engine::Destroy(b);
  engine.Step(0);
  EXPECT_TRUE(key.Pop(&panel));
  EXPECT_EQ(Press(), "a");
}

TEST_F(BackKeyTest, VoidedLocksStayVoid) {
  auto window = BackKey::Hold(), other = BackKey::Hold();
  window = nullptr;
  EXPECT_TRUE(key.isLocked());
  key.LockClear();
  EXPECT_FALSE(key.isLocked());
  const auto later = BackKey::Hold();
  other = nullptr;
  EXPECT_TRUE(key.isLocked());
}

TEST_F(BackKeyTest, FailingActionCountsAsAnswered) {
  ExpectError expected("broken");
  key.Push(&a, [] { throw std::runtime_error("broken"); });
  EXPECT_TRUE(key.PressBackKey());
}

}  // namespace
}  // namespace ui
