#include "screens/home/view/view_parts.h"
#include "state/game/player_work.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/state_colour.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;
using state::PlayerWork;

namespace {

constexpr float kStep = 88;  // distance between the buttons of a column
constexpr glm::vec2 kCaption(84, 24);

struct Look {
  MenuGroup group;
  const char *name, *textId;
  theme::Icon icon;
  bool (PlayerWork::*isOpen)() const;
  bool isBelow;  // true: in the lower left corner, near the thumb; false: in the upper right one
  int place;     // place in the column
};

Text& AddCaption(Object& parent, const char* name) {
  Text& text = theme::AddText(parent, name, "", theme::kLeastSize);
  text.SetLeastFontSize(12);
  text.rect().Fill(4, 0, 4, 0);
  return text;
}

// A round button with its name below.
struct Feature {
  Button& button;
  Object& caption;
  Text& name;
};
Feature AddFeature(HomeView& view, const Look& look) {
  Object& group = AddGroup(view, look.group, look.name);
  const float height = look.isBelow ? kBottom + kCaption.y + kRound / 2 + look.place * kStep
                                    : -kEdge - kRound / 2 - look.place * kStep;
  RectOf(group).Place(look.isBelow ? glm::vec2(0) : glm::vec2(1), {look.isBelow ? kColumn : -kColumn, height},
                      glm::vec2(kRound));
  Button& button = theme::AddIconButton(group, "Button", look.icon, kRound);
  Image& caption = theme::AddArea(button.object(), "Caption", kCaption, theme::kGlass, kCaption.y / 2);
  caption.rect().Place({.5f, 0}, {0, -8}, kCaption);
  caption.SetTakesHits(false);
  Text& name = AddCaption(caption.object(), "Name");
  name.object().Add<ui::Localize>(look.textId);
  view.m_Features.push_back({button.object(), look.isOpen});
  view.m_FeatureGroups |= MenuSetOf(look.group);
  return {button, caption.object(), name};
}

// Adds a ring along the edge of the button, and a text in place of its name.
Countdown& AddCountdown(const Feature& feature, const Countdown::Words& words, bool runsOut) {
  Image& ring = theme::AddShape(feature.button.object(), "Ring", glm::vec2(kRound),
                                theme::RoundedLine(kRound / 2, 5), Colour(1));
  ring.object().Add<ui::ImageFillAmountColor>().m_ColorSettings = {
      {0, runsOut ? theme::kAccent : theme::kPrimary}, {.15f, theme::kPrimary}};
  ring.SetType(Image::Type::Filled);
  ring.SetFillWay(Image::FillWay::Radial);
  ring.SetTakesHits(false);
  feature.caption.SetAsLastSibling();
  auto& countdown = feature.button.object().Add<Countdown>();
  countdown.m_ImageTime = ring;
  countdown.m_TextTime = AddCaption(feature.caption, "TextTime");
  countdown.m_Otherwise = feature.name.object();
  countdown.m_Words = words;
  countdown.m_RunsOut = runsOut;
  return countdown;
}

// Adds a tick to a button, which shows that its function is on.
Image& AddOnMark(Object& button) {
  constexpr float kSize = 22;
  Image& mark = theme::AddArea(button, "On", glm::vec2(kSize), theme::kPrimary, kSize / 2);
  mark.rect().Place({1, 1}, {-6, -6}, glm::vec2(kSize));
  mark.SetTakesHits(false);
  theme::AddIcon(mark.object(), theme::Icon::Check, theme::kOnColour, 16);
  return mark;
}

}  // namespace

// Adds the buttons in the order in which ranks unlock them, so that none of them ever moves.
void AddFeatures(HomeView& view) {
  using Icon = theme::Icon;
  using Events = HomeView::Events;
  const Feature note =
      AddFeature(view, {MenuGroup::Note, "Note", "HOME_NOTE", Icon::Note, &PlayerWork::noteEnabled, true, 0});
  Bind(view, note.button, &Events::onClickNote);

  const Feature paint = AddFeature(view, {MenuGroup::RangePaint, "RangePaint", "HOME_RANGE_PAINT",
                                          Icon::Brush, &PlayerWork::rangePaintEnabled, true, 1});
  view.m_RangePaint = AddCountdown(
      paint, {.second = "WOW_WAIT_SECOND", .minute = "WOW_WAIT_MINUTE", .hour = "WOW_WAIT_HOUR"}, false);
  Bind(view, paint.button, &Events::onClickRangePaint);

  const Feature circle =
      AddFeature(view, {MenuGroup::CircleExpansion, "CircleExpansion", "HOME_CIRCLE_EXPANSION", Icon::Widen,
                        &PlayerWork::circleExpansionEnabled, true, 2});
  view.m_CircleExpansion = AddCountdown(circle,
                                        {.second = "CIRCLE_EXPANSION_REMAINING_SECOND",
                                         .minute = "CIRCLE_EXPANSION_REMAINING_MINUTE",
                                         .hour = "CIRCLE_EXPANSION_REMAINING_HOUR"},
                                        true);
  Bind(view, circle.button, &Events::onClickCircleExpansion);

  const Feature flag = AddFeature(view, {MenuGroup::Flag, "Flag", "HOME_FLAG", Icon::Flag,
                                         &PlayerWork::convenientFunctionEnabled, false, 1});
  Bind(view, flag.button, &Events::onClickFlag);
  view.m_FlagOn = AddOnMark(flag.button.object());

  const Feature background =
      AddFeature(view, {MenuGroup::Background, "Background", "HOME_BACKGROUND", Icon::Phone,
                        &PlayerWork::convenientFunctionEnabled, false, 2});
  Bind(view, background.button, &Events::onClickBackground);
  view.m_BackgroundOn = AddOnMark(background.button.object());
}

void AddAutoPaint(HomeView& view, Object& group) {
  constexpr glm::vec2 kSize(260, 30);
  Image& paper = theme::AddArea(group, "AutoPaint", kSize, theme::kGlass, kSize.y / 2);
  paper.rect().Place({.5f, 0}, {0, kBottom + 83}, kSize);
  paper.SetTakesHits(false);
  auto& countdown = paper.object().Add<Countdown>();
  countdown.m_TextTime = theme::AddText(paper.object(), "TextTime", "", 17);
  countdown.m_TextTime->rect().Fill();
  countdown.m_Words = {.second = "AUTO_PAINT_REMAINING_SECOND",
                       .minute = "AUTO_PAINT_REMAINING_MINUTE",
                       .hour = "AUTO_PAINT_REMAINING_HOUR"};
  view.m_AutoPaint = countdown;
}

}  // namespace screens
