#include "ui/tweens/tweens.h"
#include "devtools/gallery/exhibits.h"
#include "devtools/gallery/stage.h"
#include "engine/canvas/canvas_group.h"
#include "engine/scene/catalogue.h"
#include "ui/roots/ui_root.h"
#include "ui/theme/parts.h"

namespace devtools {

using namespace engine;
using namespace ui;

namespace {

constexpr float kRow = 84, kCell = 78, kCaptionWidth = 130;
constexpr int kMoments = 5;

// Adds the moving object: a tile with an icon, in a cell that marks its place.
Object& AddTile(Object& page, glm::vec2 place) {
  Image& cell = theme::AddArea(page, "Cell", glm::vec2(kCell - 8), theme::kPaperDeep, 0);
  cell.rect().Place({0, 1}, place, cell.rect().size());
  Image& tile = theme::AddArea(cell.object(), "Tile", glm::vec2(40), theme::kPrimary);
  theme::AddIcon(tile.object(), theme::Icon::Walk, theme::kOnColour, 30);
  return tile.object();
}

struct Motion {
  const char* name;
  std::function<TweenAnimation&(Object& tile)> add;
};

template <class Tween, class Value>
std::function<TweenAnimation&(Object&)> Between(Value start, Value end) {
  return [=](Object& tile) -> TweenAnimation& {
    auto& tween = tile.Add<Tween>();
    tween.m_Start = start;
    tween.m_End = end;
    return tween;
  };
}

std::vector<Motion> Motions() {
  const glm::vec2 left(0, .5f), right(1, .5f);
  return {{"Alpha", Between<TweenAlpha>(1.f, .2f)},
          {"CanvasAlpha", Between<TweenCanvasAlpha>(.2f, 1.f)},
          {"Color", Between<TweenColor>(theme::kPrimary, theme::kAccent)},
          {"Scale", Between<TweenScale>(glm::vec3(.4f), glm::vec3(1.5f))},
          {"2DSize", Between<Tween2DSize>(glm::vec2(20, 60), glm::vec2(60, 20))},
          {"Rotation", Between<TweenRotation>(glm::vec3(0), glm::vec3(0, 0, -180))},
          {"Transition", Between<TweenTransition>(glm::vec3(0), glm::vec3(0, 16, 0))},
          {"PivotAnchor",
           Between<TweenPivotAnchor>(PivotAnchor{left, left, left}, PivotAnchor{right, right, right})},
          {"AlphaAnchor", Between<TweenAlphaAnchor>(AlphaAnchor{.3f, {.3f, .5f}, {.3f, .5f}},
                                                    AlphaAnchor{1, {.7f, .5f}, {.7f, .5f}})}};
}

// Shows each tween frozen at several moments.
void ShowMotions() {
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [](Object& page) {
    RectOf(page).Fill();
    page.Add<Image>().SetColour(theme::kPaper);
    float y = -kRow;
    for (const Motion& motion : Motions()) {
      theme::AddText(page, "Text", motion.name, theme::kSmallSize, theme::kInk, TextAnchor::MiddleLeft)
          .rect()
          .Place({0, 1}, {kCaptionWidth / 2 + 8, y}, {kCaptionWidth, kCell});
      for (int moment = 0; moment < kMoments; ++moment) {
        const float rate = moment / (kMoments - 1.f);
        TweenAnimation& tween = motion.add(AddTile(page, {kCaptionWidth + (moment + .5f) * kCell, y}));
        tween.m_AnimationCurve = Curve::Linear(0, rate, 1, rate);
        tween.m_BeginsByItself = true;
      }
      y -= kRow;
    }
  });
}

}  // namespace

Exhibit Tweens() { return {"Tweens", ShowMotions}; }

}  // namespace devtools
