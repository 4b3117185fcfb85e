#include "ui/productions/templates.h"

#include <glm/trigonometric.hpp>

#include "engine/canvas/canvas_group.h"
#include "engine/scene/catalogue.h"
#include "ui/productions/production.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"
#include "ui/timeline/timeline_file.h"
#include "ui/tweens/tween_group.h"
#include "ui/tweens/tweens.h"

namespace ui {

using namespace engine;
using theme::Icon;
using theme::Rgb;

namespace {

struct Look {
  Icon icon;
  Colour colour;
};

const Curve kOut({{0, 0, 0, 3}, {1, 1, 0, 0}});                // fast, then slower
const Curve kPop({{0, 0, 0, 4}, {.6f, 1.15f, 0, 0}, {1, 1}});  // overshoots a little, then returns

// Adds a motion that the timeline starts by its name. It plays the tweens of one layer below the target.
void AddMotion(Object& parent, const char* name, Object& target, std::uint32_t layer = 1) {
  auto& motion = Object::Create(name, &parent).Add<TweenGroup>();
  motion.m_Target = target;
  motion.m_Group = layer;
}
template <class Tween>
Tween& AddTween(Object& object, float seconds, const Curve& curve, std::uint32_t layer = 1) {
  auto& tween = object.Add<Tween>();
  tween.m_Group = layer;
  tween.m_AnimationTime = seconds;
  tween.m_AnimationCurve = curve;
  return tween;
}

void AddConfetti(Object& middle) {
  constexpr int kPieces = 26;
  constexpr std::uint32_t kEnd = 2;  // the layer of the tweens that shrink the pieces
  const Colour colours[] = {Rgb(0xFFD166), Rgb(0x7BE0A8), Rgb(0x7FD4F2), Rgb(0xFF9A76)};
  Object& confetti = Object::Create("Pieces", &middle);
  RectOf(confetti);
  for (int i = 0; i < kPieces; ++i) {
    // The pieces form two rings, staggered against each other.
    const float angle = glm::radians(360.f * i / kPieces), distance = i % 2 == 0 ? 170 : 245;
    const float size = i % 3 == 0 ? 18 : 12;
    Image& piece = theme::AddArea(confetti, "Piece", glm::vec2(size), colours[i % 4], size / 2);
    piece.role = Graphic::Role::Ink;  // as bright by night
    piece.SetTakesHits(false);
    auto& flight = AddTween<TweenTransition>(piece.object(), .9f, kOut);
    flight.m_Absolute = true;
    flight.m_End = {distance * glm::cos(angle), distance * glm::sin(angle), 0};
    AddTween<TweenScale>(piece.object(), .7f, Curve::Linear(0, 1, 1, 0), kEnd);
  }
  AddMotion(middle, "Confetti", confetti);
  AddMotion(middle, "ConfettiEnds", confetti, kEnd);
}

Text& AddWords(Object& words, const char* name, float size, float down) {
  Text& text = theme::AddText(words, name, "", size, theme::kOnColour);
  theme::Embolden(text);
  text.rect().SetSizeDelta({theme::kColumnWidth, size * 1.6f});
  text.rect().SetAnchoredPosition(glm::vec2(0, -down));
  AddTween<TweenScale>(text.object(), .4f, kPop);
  return text;
}

constexpr float kBadge = 190;

void Build(Production& production, const Look& look) {
  Object& object = production.object();
  RectOf(object).Fill();
  Image& shade = theme::AddShade(object);
  shade.object().Add<PointerTrigger>().Add(PointerTrigger::Click,
                                           [&production](auto&) { production.OnClickSkip(); });
  Object& middle = Object::Create("Middle", &object);
  RectOf(middle).Place({.5f, .8f}, {0, 0}, {0, 0});  // keeps the texts above the character, also from afar
  AddConfetti(middle);
  Image& badge = theme::AddArea(middle, "Paper", glm::vec2(kBadge), theme::kPaper, kBadge / 2);
  badge.SetTakesHits(false);
  AddTween<TweenScale>(badge.object(), .45f, kPop);
  AddMotion(middle, "Badge", badge.object());
  production.m_ImageIcon = theme::AddIcon(badge.object(), look.icon, look.colour, kBadge * .62f);
  Object& words = Object::Create("Lines", &middle);
  RectOf(words);
  production.m_TitleText = AddWords(words, "Title", 48, kBadge / 2 + 60);
  production.m_NameText = AddWords(words, "Name", 32, kBadge / 2 + 124);
  AddMotion(middle, "Words", words);

  auto& fade = AddFade(object);
  production.m_Tweener = fade;
  production.m_Tweeners = {Ref<TweenAnimation>(fade)};
  production.m_Timeline = AddTimeline(object, production.kind().name);
}

// Adds the new rank below the star.
void AddNumber(RankupProduction& production) {
  constexpr int kLetter = 176;  // size of the digits in pixels, two of which make a canvas unit
  constexpr float kStar = 44, kUp = 54, kDown = 18;
  static const theme::Numerals numerals = theme::DrawNumerals(theme::kAccent, Icon::Star, kLetter);
  Image& star = *production.m_ImageIcon;
  star.rect().SetSizeDelta(glm::vec2(kStar));
  star.rect().SetAnchoredPosition(glm::vec2(0, kUp));
  auto& number = Object::Create("Number", star.object().parent()).Add<NumbersImage>();
  number.SetNumberSprites({.digits = numerals.digits});
  number.m_Space = -theme::kNumeralRim;
  number.role = Graphic::Role::Ink;
  number.SetTakesHits(false);
  number.rect().SetAnchoredPosition(glm::vec2(0, -kDown));
  number.object().SetLocalScale(glm::vec3(.5f));
  production.m_Number = number;
}

// Adds the animal in front of the badge.
void AddMonster(StampRallyCompleteProduction& production) {
  GamePicture& picture = AddGamePicture(*production.m_ImageIcon->object().parent(), 150);
  picture.rect().SetAnchoredPosition(glm::vec2(104, -34));
  production.m_RawImageMonster = picture;
}

template <class Kind>
void Add(const Look& look) {
  Catalogue::Current().AddTemplate(std::string("Prefabs/UI/") + Kind::kKind.name, [look](Object& object) {
    Kind& production = object.Add<Kind>();
    Build(production, look);
    if constexpr (std::is_same_v<Kind, RankupProduction>) AddNumber(production);
    if constexpr (std::is_same_v<Kind, StampRallyCompleteProduction>) AddMonster(production);
  });
}

}  // namespace

void AddProductionTemplates() {
  Add<BlockBonusProduction>({Icon::Brush, theme::kPrimary});
  Add<RankupProduction>({Icon::Star, theme::kAccent});
  Add<PlaceLvupProduction>({Icon::Place, theme::kAccent});
  Add<StampRallyCompleteProduction>({Icon::Stamp, theme::kPrimary});
}

}  // namespace ui
