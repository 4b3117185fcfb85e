#include "ui/productions/templates.h"

#include <glm/trigonometric.hpp>

#include "engine/canvas/canvas_group.h"
#include "engine/scene/catalogue.h"
#include "ui/productions/production.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"
#include "ui/tweens/tweens.h"

namespace ui {

using namespace engine;
using theme::Icon;
using theme::Rgb;

namespace {

struct Look {
  Icon icon;
  Colour colour;
  float seconds;
};

const Curve kOut({{0, 0, 0, 3}, {1, 1, 0, 0}});                // fast, then slower
const Curve kPop({{0, 0, 0, 4}, {.6f, 1.15f, 0, 0}, {1, 1}});  // a little too far, and back

// Runs by itself as soon as the celebration is there.
template <class Tween>
Tween& AddMotion(Object& object, float delay, float seconds, const Curve& curve) {
  auto& tween = object.Add<Tween>();
  tween.m_AutoAnimation = true;
  tween.m_DelayTime = delay;
  tween.m_AnimationTime = seconds;
  tween.m_AnimationCurve = curve;
  return tween;
}

void AddConfetti(Object& middle) {
  constexpr int kPieces = 26;
  const Colour colours[] = {Rgb(0xFFD166), Rgb(0x7BE0A8), Rgb(0x7FD4F2), Rgb(0xFF9A76)};
  for (int i = 0; i < kPieces; ++i) {
    // Two rings, one turned against the other.
    const float angle = glm::radians(360.f * i / kPieces), distance = i % 2 == 0 ? 170 : 245;
    const float size = i % 3 == 0 ? 18 : 12;
    Image& piece = theme::AddArea(middle, "Piece", glm::vec2(size), colours[i % 4], size / 2);
    piece.SetTakesHits(false);
    auto& flight = AddMotion<TweenTransition>(piece.object(), .15f, .9f, kOut);
    flight.m_Absolute = true;
    flight.m_End = {distance * glm::cos(angle), distance * glm::sin(angle), 0};
    AddMotion<TweenScale>(piece.object(), 1.1f, .7f, Curve::Linear(0, 1, 1, 0));
  }
}

Text& AddWords(Object& middle, const char* name, float size, float down) {
  Text& text = theme::AddText(middle, name, "", size, theme::kOnColour);
  theme::Embolden(text);
  text.rect().SetSizeDelta({theme::kColumnWidth, size * 1.6f});
  text.rect().SetAnchoredPosition(glm::vec2(0, -down));
  AddMotion<TweenScale>(text.object(), .25f, .4f, kPop);
  return text;
}

void Build(Production& production, const Look& look) {
  constexpr float kBadge = 190;
  Object& object = production.object();
  RectOf(object).Fill();
  Image& shade = theme::AddShade(object);
  shade.object().Add<PointerTrigger>().Add(PointerTrigger::Click,
                                           [&production](auto&) { production.OnClickSkip(); });
  Object& middle = Object::Create("Middle", &object);
  RectOf(middle).Place({.5f, .62f}, {0, 0}, {0, 0});
  AddConfetti(middle);
  Image& badge = theme::AddArea(middle, "Badge", glm::vec2(kBadge), theme::kPaper, kBadge / 2);
  badge.SetTakesHits(false);
  AddMotion<TweenScale>(badge.object(), 0, .45f, kPop);
  production.m_ImageIcon = theme::AddIcon(badge.object(), look.icon, look.colour, kBadge * .62f);
  production.m_TitleText = AddWords(middle, "Title", 48, kBadge / 2 + 60);
  production.m_NameText = AddWords(middle, "Name", 32, kBadge / 2 + 124);
  production.m_AnimationTime = look.seconds;

  auto& fade = AddFade(object);
  production.m_Tweener = fade;
  production.m_TweenerArray = {Ref<TweenAnimation>(fade)};
}

template <class Kind>
void Add(const Look& look) {
  Catalogue::Current().AddTemplate(std::string("Prefabs/UI/") + Kind::kKind.name,
                                   [look](Object& object) { Build(object.Add<Kind>(), look); });
}

}  // namespace

void AddProductionTemplates() {
  Add<BlockBonusProduction>({Icon::Brush, theme::kPrimary, 3.2f});
  Add<RankupProduction>({Icon::Star, theme::kAccent, 2.8f});
  Add<PlaceLvupProduction>({Icon::Place, theme::kAccent, 2.8f});
  Add<StampRallyCompleteProduction>({Icon::Stamp, theme::kPrimary, 3.2f});
}

}  // namespace ui
