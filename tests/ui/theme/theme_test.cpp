#include <cmath>
#include <fstream>
#include <map>

#include "engine/canvas/input_field.h"
#include "engine/render/picture.h"
#include "engine/scene/maths.h"
#include "tests/engine/canvas/drawn_ui.h"
#include "ui/theme/night.h"
#include "ui/theme/parts.h"

using namespace engine;
using namespace ui;

namespace {

// Returns the contrast of two colours as people see it, from 1 to 21.
float Contrast(const Colour& a, const Colour& b) {
  const auto light = [](const Colour& c) {
    const auto linear = [](float v) {
      return v <= .04045f ? v / 12.92f : std::pow((v + .055f) / 1.055f, 2.4f);
    };
    return .2126f * linear(c.r) + .7152f * linear(c.g) + .0722f * linear(c.b) + .05f;
  };
  return std::max(light(a), light(b)) / std::min(light(a), light(b));
}

// The words must be readable in sunlight, too.
TEST(Theme, WordsStandOutFromWhatIsBehindThem) {
  using namespace ui::theme;
  std::map<std::string, Colour> words = {{"ink", kInk},
                                         {"soft ink", kInkSoft},
                                         {"primary", kPrimary},
                                         {"accent", kAccentInk},
                                         {"danger", kDanger}};
  for (const char* ground : {"primary", "accent", "danger"}) {
    EXPECT_GE(Contrast(kOnColour, words[ground]), 4.5f) << "white on " << ground;
  }
  // This table has the colours that texts choose by name.
  std::ifstream table("assets/masterdata/TextColorDefine.tsv");
  for (std::string name, colour; table >> name;) {
    if (name == "white" || name == "id" || name.starts_with('#')) {
      std::getline(table, colour);
    } else if (table >> colour) {
      words[name] = ParseColour("#" + colour).value();
    }
  }
  EXPECT_GT(words.size(), 10u);
  const Colour overNight = Lerp(Rgb(0x000000), Colour(glm::vec3(kGlass), 1), kGlass.a);
  for (const auto& [name, colour] : words) {
    for (const Colour& paper : {kPaper, kPaperDeep, kPrimaryPale, overNight}) {
      EXPECT_GE(Contrast(colour, paper), 4.5f) << name;
    }
  }
}

// Checks the contrast by day, by night, and at every moment of dusk, while paper and ink swap their
// brightness.
TEST(Theme, WordsCanAlwaysBeRead) {
  using namespace ui::theme;
  using enum Graphic::Role;
  for (int percent = 0; percent <= 100; ++percent) {
    const auto now = [share = percent * .01f](Graphic::Role role, const Colour& byDay) {
      return ByNight(role, byDay, share);
    };
    for (const Colour& paper : {kPaper, kPaperDeep, kPrimaryPale, kOnColour}) {
      for (const Colour& ink : {kInk, kInkSoft, kPrimary, kAccentInk, kDanger}) {
        EXPECT_GE(Contrast(now(Ink, ink), now(Ground, paper)), 4.5f) << percent;
      }
    }
    EXPECT_GE(Contrast(now(Ink, kInk), now(Ground, InputField().selectionColour)), 4.5f) << percent;
    for (const Colour& ground : {kPrimary, kInkSoft, kAccentInk, kDanger}) {
      EXPECT_GE(Contrast(now(Ink, kOnColour), now(Ground, ground)), 4.5f) << percent;
    }
  }
}

TEST(Theme, WordsOfADisabledButtonCanBeRead) {
  using enum ui::theme::ButtonStyle;
  const glm::ivec2 size(200, 68);
  for (const float night : {0, 1}) {
    const Recolouring recolouring{ui::theme::ByNight, night};
    for (const auto style : {Primary, Secondary, Danger}) {
      DrawnUi screen(size, ui::theme::ByNight(Graphic::Role::Ground, ui::theme::kPaper, night));
      Object& canvas = Object::Create("Canvas");
      canvas.Add<Canvas>().SetReferenceSize(size);
      canvas.Add<CanvasGroup>().recolouring = &recolouring;
      ui::theme::AddButton(canvas, "Button", "歩く", style).button.SetInteractable(false);
      screen.engine.Step(1);  // until it has faded

      const auto picture = screen.Draw();
      const auto at = [&](int x) {
        const std::uint8_t* p = &picture->pixels[(size.y / 2 * size.x + x) * 4];
        return Colour(p[0], p[1], p[2], 255) / 255.f;
      };
      float most = 0;
      for (int x = 50; x < 150; ++x) most = std::max(most, Contrast(at(x), at(50)));
      EXPECT_GE(most, 3) << static_cast<int>(style) << (night > 0 ? " by night" : "");
    }
  }
}

void BuildSample(Object& canvas) {
  using namespace ui::theme;
  AddShade(canvas);
  Rect& panel = AddPanel(canvas, "Panel", {kPanelWidth, 560});
  Object& o = panel.object();
  AddTitle(o, "Title", "きょうのさんぽ").rect().Place({.5f, 1}, {0, -52}, {400, 44});
  Text& text = AddText(
      o, "Text",
      "ブロックを<color=#B34615>12個</color>塗りました。\nとなりの町まで、あと少しです。もう少し歩いて"
      "みませんか？",
      kTextSize, kInk, TextAnchor::UpperLeft);
  text.rect().Place({.5f, 1}, {0, -160}, {kPanelWidth - 2 * kMargin, 130});
  AddText(o, "Small", "みどり町　68%", kSmallSize, kInkSoft, TextAnchor::MiddleLeft)
      .rect()
      .Place({.5f, 1}, {0, -252}, {kPanelWidth - 2 * kMargin, 30});
  Slider& bar = AddProgressBar(o, "Bar", kPanelWidth - 2 * kMargin);
  RectOf(bar.object()).Place({.5f, 1}, {0, -284}, {kPanelWidth - 2 * kMargin, 16});
  bar.Set(.68f);
  for (int i = 0; i <= static_cast<int>(Icon::Top); ++i) {
    AddIcon(o, static_cast<Icon>(i), i % 2 ? kInk : kPrimary, 36)
        .rect()
        .Place({0, 1}, {40 + i % 10 * 44, -328 - i / 10 * 42}, {36, 36});
  }
  AddButton(o, "Later", "あとで").rect.Place({.5f, 0}, {-108, 56}, {200, kButtonHeight});
  AddButton(o, "Go", "歩く", ButtonStyle::Primary).rect.Place({.5f, 0}, {108, 56}, {200, kButtonHeight});
  RectOf(AddIconButton(canvas, "Close", Icon::Close).object()).Place({1, 1}, {-50, -50}, {60, 60});
  AddToggle(canvas, "Toggle").SetSilently(true);
  RectOf(*canvas.Find("Toggle")).Place({0, 1}, {60, -50}, {44, 44});
  FindRect(AddSwitchFace(canvas, true))->Place({0, 1}, {140, -50}, {72, 40});
  FindRect(AddSwitchFace(canvas, false))->Place({0, 1}, {230, -50}, {72, 40});
}

TEST(Theme, PanelIsPaperOverAShadedMap) {
  const glm::ivec2 size(540, 960);
  const Colour map = ui::theme::Rgb(0xA9CF9A);
  DrawnUi screen(size, map);
  Object& canvas = Object::Create("Canvas");
  canvas.Add<Canvas>().SetReferenceSize(size);
  BuildSample(canvas);
  screen.engine.Step(kFrame);

  const auto picture = screen.Draw();
  const auto at = [&](int x, int y) {
    const std::uint8_t* p = &picture->pixels[(y * size.x + x) * 4];
    return Colour(p[0], p[1], p[2], 255) / 255.f;
  };
  const auto brightness = [&](int x, int y) { return at(x, y).r + at(x, y).g + at(x, y).b; };
  EXPECT_LT(glm::distance(at(40, 480), ui::theme::kPaper), .01f);
  EXPECT_GT(glm::distance(at(33, 201), ui::theme::kPaper), .5f) << "round corners";
  EXPECT_LT(brightness(28, 480), brightness(10, 480)) << "the shadow ends";
  EXPECT_LT(brightness(5, 480), map.r + map.g + map.b) << "the map is shaded";
  EXPECT_LT(glm::distance(at(300, 704), ui::theme::kPrimary), .01f);
}

}  // namespace
