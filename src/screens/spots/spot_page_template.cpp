#include "app/boot/busy_sign.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/layout_group.h"
#include "screens/kit/sheet.h"
#include "screens/spots/spot_page.h"
#include "ui/lists/scroll_column.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/tweens/tweens.h"

namespace App::Sequence::SpotDetail {

using namespace engine;
namespace Theme = UI::Theme;

namespace {

constexpr float kSheetShare = .68f;  // of the room; above it, the spot itself is seen
constexpr float kWidth = kSheetPartWidth;
constexpr float kDeskHeight = 140;  // of what stays below the column

Object& AddGroup(Object& column, const char* name, float spacing) {
  Object& group = Object::Create(name, &column);
  RectOf(group).SetSizeDelta({kWidth, 0});
  group.Add<VerticalGroup>().Set({.spacing = spacing, .controls = {true, true}});
  return group;
}

// The mark of the day, which comes down on the picture from above.
void AddPostmark(SpotPage& page, Object& photo) {
  constexpr float kSize = 116, kFall = .28f;
  Object& mark = Theme::AddPostmark(photo, Theme::Icon::Stamp, kSize);
  RectOf(mark).Place({1, 0}, {-78, 72}, glm::vec2(kSize));
  mark.Add<CanvasGroup>();
  auto& fall = mark.Add<UI::TweenScale>();
  fall.m_Start = glm::vec3(3);
  fall.m_End = glm::vec3(1);
  auto& fade = mark.Add<UI::TweenCanvasGroup>();
  fade.m_Start = 0;
  fade.m_End = 1;
  for (UI::TweenAnimation* tween :
       {static_cast<UI::TweenAnimation*>(&fall), static_cast<UI::TweenAnimation*>(&fade)}) {
    tween->m_ReflectValueWithStart = false;
    tween->m_AnimationTime = tween->m_OneMotionTime = kFall;
    tween->m_AnimationCurve = Curve({{0, 0, 0, 0}, {1, 1, 2.5f, 0}});
    page.m_PostmarkTweens.emplace_back(*tween);
  }
  mark.SetActive(false);
  page.m_Postmark = mark;
}

void AddPhoto(SpotPage& page, Object& column) {
  constexpr float kHeight = 248, kRim = 8;
  Object& part = AddSheetPart(column, "Photo", kHeight);
  Theme::AddCard(part, "Card", {}).Fill();
  Image& frame = Theme::AddArea(part, "Frame", {}, Theme::kPaperDeep);
  frame.rect().Fill(kRim, kRim, kRim, kRim);
  page.m_Placeholder = Theme::AddIcon(frame.object(), Theme::Icon::Place, Theme::kLine, 120).object();
  Object& photo = Object::Create("ImagePhoto", &frame.object());
  page.m_ImagePhoto = photo.Add<RawImage>();
  page.m_ImagePhoto->SetTakesHits(false);
  photo.SetActive(false);
  Object& busy = Object::Create("ConnectingIcon", &frame.object());
  BuildBusySign(busy);
  page.m_ConnectingIcon = busy;
  AddPostmark(page, part);
}

Text& AddFact(Object& column, Theme::Icon icon, const char* name) {
  constexpr float kIcon = 26;
  Object& line = AddSheetPart(column, name, 30);
  Theme::AddIcon(line, icon, Theme::kPrimary, kIcon).rect().Place({0, .5f}, {kIcon / 2, 0}, glm::vec2(kIcon));
  Text& text = Theme::AddText(line, "Text", "", Theme::kSmallSize, Theme::kInk, TextAnchor::MiddleLeft);
  text.rect().Fill(kIcon + 10, 0, 0, 0);
  return text;
}

// What stays in sight: whether one can check in, and the button for it.
void AddDesk(SpotPage& page, Object& sheet) {
  Image& line = Theme::AddArea(sheet, "Line", {}, Theme::kLine, 0);
  line.rect().SetAnchors({0, 0}, {1, 0});
  line.rect().SetSizeDelta({0, 2});
  line.rect().SetAnchoredPosition(glm::vec2(0, kDeskHeight));
  page.m_TextState = Theme::AddText(sheet, "TextState", "", Theme::kSmallSize, Theme::kInkSoft);
  page.m_TextState->rect().Place({.5f, 0}, {0, kDeskHeight - 26}, {kWidth, 32});
  const auto button = Theme::AddButton(sheet, "ButtonCheckin", "", Theme::ButtonStyle::Primary);
  button.rect.Place({.5f, 0}, {0, 54}, {kWidth, Theme::kButtonHeight});
  page.m_ButtonCheckin = button.button;
  page.m_TextButton = button.label;
}

}  // namespace

SpotPage& AddSpotPage(Object& room) {
  Object& sheet = AddSheet(room, kSheetShare);
  SpotPage& page = sheet.Add<SpotPage>();

  Object& view = Object::Create("View", &sheet);
  RectOf(view).Fill(0, kDeskHeight, 0, Theme::kRadius / 2);
  Object& column = UI::AddScrollColumn(view);
  LayoutGroup::Settings settings = column.Get<VerticalGroup>()->settings();
  settings.spacing = Theme::kGap;
  column.Get<VerticalGroup>()->Set(settings);
  AddPhoto(page, column);
  page.m_Story = AddGroup(column, "Story", Theme::kGap);
  Object& stamps = AddGroup(column, "Stamps", 10);
  Object& title = AddSheetPart(stamps, "Title", 26);
  Text& words = Theme::AddText(title, "Text", "", Theme::kSmallSize, Theme::kInkSoft, TextAnchor::MiddleLeft);
  words.rect().Fill();
  words.object().Add<UI::Localize>("SPOT_STAMPS");
  page.m_Stamps = AddSheetPart(stamps, "Row", 44);
  Object& facts = AddGroup(column, "Facts", 6);
  page.m_TextHours = AddFact(facts, Theme::Icon::Clock, "Hours");
  page.m_TextVisits = AddFact(facts, Theme::Icon::Heart, "Visits");
  AddDesk(page, sheet);
  return page;
}

}  // namespace App::Sequence::SpotDetail
