#include "engine/canvas/image.h"
#include "engine/render/texture.h"
#include "tests/engine/canvas/drawn_ui.h"
#include "ui/roots/fade.h"
#include "ui/roots/layers.h"
#include "ui/roots/ui_root.h"

using namespace engine;

namespace {

TEST(FadePicture, TheLastPictureGoesOverIntoTheNextOne) {
  DrawnUi screen({60, 40}, {0, 0, .4f, 1});
  ui::CreateLayers();
  auto& sheet = Object::Create("sheet", ui::UIRoot::FindRoot("Root Main")).Add<Graphic>();
  sheet.SetColour({1, .5f, 0, .5f});  // covers the upper half
  sheet.rect().SetAnchors({0, .5f}, {1, 1});
  sheet.rect().SetSizeDelta({0, 0});
  auto& window = Object::Create("window", ui::UIRoot::FindRoot("Root System")).Add<Graphic>();
  window.SetColour({0, 0, 0, .5f});
  window.rect().SetSizeDelta({300, 300});
  const auto see = [&] { return screen.Draw()->pixels; };
  const auto before = see();

  ui::Fade& fade = *ui::Fade::instance();
  fade.Run(fade.Hold());
  screen.engine.Step(kFrame);
  sheet.SetColour({0, 1, 0, 1});
  sheet.rect().Fill();
  EXPECT_EQ(see(), before);

  Destroy(window.object());
  fade.In();
  const auto green = [&] { return int(see()[1]); };
  int last = before[1];
  for (int frame = 0; frame < 4; ++frame) {
    const int now = green();
    EXPECT_GT(now, last);
    last = now;
  }
  EXPECT_EQ(green(), 255);
  EXPECT_FALSE(fade.isPlaying());
}

}  // namespace
