/*
 * Tests when the connecting icon is visible. It shows while a Waiting object is active or a
 * connection is busy, unless it has been switched off by hand. The fixture supplies an empty
 * prefab and its own root object, and the icon becomes the root's first child.
 */
#include "app/system_ui/system_ui.h"

#include <gtest/gtest.h>

#include "app/resources/resource_loader.h"
#include "engine/canvas/canvas.h"
#include "ui/roots/waiting.h"

namespace app {
namespace {

using engine::Object;

struct SystemUITest : testing::Test {
  SystemUITest() {
    root.Add<engine::Canvas>();
    auto& catalogue = engine::Catalogue::Current();
    catalogue.AddTemplate("Prefabs/UI/Icon", [](Object&) {});
    ui.m_ConnectingIconPrefab = catalogue.Load<engine::Template>("Prefabs/UI/Icon");
    ui.m_FindRoot = [this] { return &root; };
    // The icon is created during this step, so the prefab and the root have to be set before it.
    engine.Step(0);
  }
  bool icon() const { return root.children()[0]->activeSelf(); }

  engine::Engine engine;
  Object& root = Object::Create("Root System");
  framework::ConnectionManager& connections =
      Object::Create("connections").Add<framework::ConnectionManager>();
  ResourceLoader& resources = Object::Create("resources").Add<ResourceLoader>();
  SystemUI& ui = Object::Create("ui").Add<SystemUI>();
};

TEST_F(SystemUITest, SignShowsWhileAnybodyWaitsOrConnects) {
  // Steps first, as a change in who is waiting shows only after a frame.
  const auto isShown = [this] { return engine.Step(0), icon(); };
  EXPECT_FALSE(isShown());
  ui::Waiting waiting(nullptr);
  EXPECT_TRUE(isShown());
  ui.SetVisibleConnectingIcon(false);
  EXPECT_FALSE(isShown());
  ui.SetVisibleConnectingIcon(true);
  waiting.End();
  EXPECT_FALSE(isShown());
  for (int i = 0; i < 2; ++i) connections.Send({.url = "http://127.0.0.1:1/"});
  // Read without a step: sending shows the icon at once, and ClearAll() hides it just as directly.
  EXPECT_TRUE(icon());
  ui.ClearAll();
  EXPECT_FALSE(icon());
}

}  // namespace
}  // namespace app
