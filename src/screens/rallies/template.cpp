#include "screens/kit/screen_template.h"
#include "screens/rallies/stamp_rally_spots_screen.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"

namespace App::Sequence::StampRally {

using namespace engine;
namespace Theme = UI::Theme;

namespace {

constexpr float kHeadHeight = 132, kDeskHeight = Theme::kButtonHeight + 2 * Theme::kGap;

// What the rally asks for, and how far the player is.
void AddHead(StampRallySpotsScreen& screen, Object& room) {
  constexpr float kMark = 92, kBar = 260;
  Rect& card = Theme::AddCard(room, "Head", {Theme::kColumnWidth, kHeadHeight});
  card.Place({.5f, 1}, {0, -Theme::kGap - kHeadHeight / 2}, {Theme::kColumnWidth, kHeadHeight});
  Object& o = card.object();
  Text& words =
      Theme::AddText(o, "TextDescription", "", Theme::kSmallSize, Theme::kInk, TextAnchor::MiddleLeft);
  words.rect().Fill(20, 50, 20 + kMark, 12);
  screen.m_TextDescription = words;
  Slider& bar = Theme::AddProgressBar(o, "SliderRate", kBar);
  RectOf(bar.object()).Place({0, 0}, {20 + kBar / 2, 30}, {kBar, 16});
  screen.m_SliderRate = bar;
  Text& rate = Theme::AddText(o, "TextRate", "", Theme::kTextSize, Theme::kInk, TextAnchor::MiddleLeft);
  rate.rect().Place({0, 0}, {20 + kBar + 64, 30}, {100, 40});
  Theme::Embolden(rate);
  screen.m_TextRate = rate;
  Object& mark = Theme::AddPostmark(o, Theme::Icon::Check, kMark);
  RectOf(mark).Place({1, .5f}, {-kMark / 2 - 12, 8}, glm::vec2(kMark));
  screen.m_CompleteMark = mark;
}

void BuildItem(Object& row) {
  constexpr float kMap = 56, kStamp = 56, kStampPlace = 46;
  auto& item = row.Add<StampRallySpotItem>();
  const Theme::ListRow parts = Theme::AddListRow(row);
  item.m_Button = parts.button;
  item.m_TextTitle = parts.title;
  item.m_TextInfo = parts.detail;
  parts.title.rect().SetOffsetMax({-kMap - 2 * Theme::kGap, 0});
  parts.button.onClick.AddFixed([&item] { item.onClickItem(); });
  parts.picture.SetSprite(Theme::Picture(Theme::Icon::Stamp));
  parts.picture.SetColour(Theme::kLine);
  item.m_Open = parts.picture.object();
  Object& mark = Theme::AddPostmark(parts.button.object(), Theme::Icon::Check, kStamp);
  RectOf(mark).Place({0, .5f}, {kStampPlace, 0}, glm::vec2(kStamp));
  item.m_CheckInFrame = mark;
  Button& map = Theme::AddIconButton(parts.button.object(), "ButtonMap", Theme::Icon::Place, kMap);
  RectOf(map.object()).Place({1, .5f}, {-Theme::kGap - kMap / 2, 0}, glm::vec2(kMap));
  map.onClick.AddFixed([&item] { item.onClickMap(); });
  item.m_MapButton = map;
}

void Fill(StampRallySpotsScreen& screen, Object& room) {
  AddHead(screen, room);
  Object& listRoom = Object::Create("ListRoom", &room);
  RectOf(listRoom).Fill(0, kDeskHeight, 0, kHeadHeight + 2 * Theme::kGap);
  screen.m_List = UI::AddList(listRoom, {.emptyTextId = "STAMPRALLY_SPOTS_EMPTY"}, BuildItem);

  constexpr float kHalf = (Theme::kColumnWidth - Theme::kGap) / 2;
  const auto sort = Theme::AddButton(room, "ButtonSort", "");
  sort.rect.Place({.5f, 0}, {-(kHalf + Theme::kGap) / 2, kDeskHeight / 2}, {kHalf, Theme::kButtonHeight});
  sort.button.onClick.AddFixed([&screen] { screen.OnClickSort(); });
  screen.m_TextSort = sort.label;
  const auto map = Theme::AddButton(room, "ButtonMapOfAll", "", Theme::ButtonStyle::Primary);
  map.rect.Place({.5f, 0}, {(kHalf + Theme::kGap) / 2, kDeskHeight / 2}, {kHalf, Theme::kButtonHeight});
  map.label.object().Add<UI::Localize>("STAMPRALLY_BUTTON_MAP");
  map.button.onClick.AddFixed([&screen] { screen.OnClickStampRallyMap(); });
}

}  // namespace

void AddStampRallySpotsScreen() {
  AddScreen<StampRallySpotsScreen>({.name = "StampRallySpots", .showsField = true},
                                   {.titleId = "STAMPRALLY_TITLE"}, Fill);
}

}  // namespace App::Sequence::StampRally
