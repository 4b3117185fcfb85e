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
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kSheetShare = .72f;  // share of the room; the spot is visible above it
constexpr float kWidth = kSheetPartWidth;
constexpr float kDeskHeight = 140;  // height of the part below the column, which doesn't scroll

// Adds the postmark for the day's check-in, which falls onto the picture.
void AddPostmark(SpotPage& page, Object& photo) {
  constexpr float kSize = 116, kFall = .28f;
  Object& mark = theme::AddPostmark(photo, theme::Icon::Stamp, kSize);
  RectOf(mark).Place({1, 0}, {-78, 72}, glm::vec2(kSize));
  mark.Add<CanvasGroup>();
  auto& fall = mark.Add<ui::TweenScale>();
  fall.m_Start = glm::vec3(3);
  fall.m_End = glm::vec3(1);
  auto& fade = mark.Add<ui::TweenCanvasGroup>();
  fade.m_Start = 0;
  fade.m_End = 1;
  for (ui::TweenAnimation* tween :
       {static_cast<ui::TweenAnimation*>(&fall), static_cast<ui::TweenAnimation*>(&fade)}) {
    tween->m_ShowsStart = false;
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
  theme::AddCard(part, "Card", {}).Fill();
  Image& frame = theme::AddArea(part, "Frame", {}, theme::kPaperDeep);
  frame.rect().Fill(kRim, kRim, kRim, kRim);
  Image& placeholder = theme::AddIcon(frame.object(), theme::Icon::Place, theme::kLine, 120);
  placeholder.role = engine::Graphic::Role::Ground;  // as faint by night
  page.m_Placeholder = placeholder.object();
  Object& photo = Object::Create("ImagePhoto", &frame.object());
  page.m_ImagePhoto = photo.Add<RawImage>();
  page.m_ImagePhoto->SetTakesHits(false);
  photo.SetActive(false);
  Object& busy = Object::Create("ConnectingIcon", &frame.object());
  app::BuildBusySign(busy);
  page.m_ConnectingIcon = busy;
  AddPostmark(page, part);
}

Text& AddFact(Object& column, theme::Icon icon, const char* name) {
  constexpr float kIcon = 26;
  Object& line = AddSheetPart(column, name, 30);
  theme::AddIcon(line, icon, theme::kPrimary, kIcon).rect().Place({0, .5f}, {kIcon / 2, 0}, glm::vec2(kIcon));
  Text& text = theme::AddText(line, "Text", "", theme::kSmallSize, theme::kInk, TextAnchor::MiddleLeft);
  text.rect().Fill(kIcon + 10, 0, 0, 0);
  return text;
}

// Adds the part that is always visible: whether the player can check in, and the button for it.
void AddDesk(SpotPage& page, Object& sheet) {
  Image& line = theme::AddArea(sheet, "Line", {}, theme::kLine, 0);
  line.rect().SetAnchors({0, 0}, {1, 0});
  line.rect().SetSizeDelta({0, 2});
  line.rect().SetAnchoredPosition(glm::vec2(0, kDeskHeight));
  page.m_TextState = theme::AddText(sheet, "TextState", "", theme::kSmallSize, theme::kInkSoft);
  page.m_TextState->rect().Place({.5f, 0}, {0, kDeskHeight - 26}, {kWidth, 32});
  const auto button = theme::AddButton(sheet, "ButtonCheckin", "", theme::ButtonStyle::Primary);
  button.rect.Place({.5f, 0}, {0, 54}, {kWidth, theme::kButtonHeight});
  button.button.object().Add<ui::ButtonClickSound>();
  page.m_ButtonCheckin = button.button;
  page.m_TextButton = button.label;
}

}  // namespace

SpotPage& AddSpotPage(Object& room, const state::GameWork& work) {
  Object& sheet = AddSheet(room, kSheetShare);
  RectOf(sheet).Fill();
  SpotPage& page = sheet.Add<SpotPage>(work);

  Object& view = Object::Create("View", &sheet);
  RectOf(view).Fill(0, kDeskHeight, 0, theme::kRadius / 2);
  Object& column = ui::AddScrollColumn(view);
  LayoutGroup::Settings settings = column.Get<VerticalGroup>()->settings();
  settings.spacing = 12;
  column.Get<VerticalGroup>()->Set(settings);
  AddPhoto(page, AddSheetGroup(column, "Picture", 0));
  page.m_Story = AddSheetGroup(column, "Story", theme::kGap);
  Object& facts = AddSheetGroup(column, "Facts", 6);
  page.m_TextHours = AddFact(facts, theme::Icon::Clock, "Hours");
  page.m_TextVisits = AddFact(facts, theme::Icon::Heart, "Visits");
  Object& stamps = AddSheetGroup(column, "Stamps", 10);
  Object& title = AddSheetPart(stamps, "Title", 26);
  Text& words = theme::AddText(title, "Text", "", theme::kSmallSize, theme::kInkSoft, TextAnchor::MiddleLeft);
  words.rect().Fill();
  words.object().Add<ui::Localize>("SPOT_STAMPS");
  page.m_Stamps = AddSheetPart(stamps, "Row", 44);
  AddDesk(page, sheet);
  return page;
}

}  // namespace screens
