#include "screens/kit/screen_template.h"
#include "screens/rallies/stamp_rally_spots_screen.h"
#include "state/game/game.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kHeadHeight = 132, kDeskHeight = theme::kButtonHeight + 2 * theme::kGap;

// Adds the card with the description of the rally and the player's progress.
void AddHead(StampRallySpotsScreen& screen, Object& room) {
  constexpr float kMark = 92, kBar = 260;
  Rect& card = theme::AddCard(room, "Head", {theme::kColumnWidth, kHeadHeight});
  card.Place({.5f, 1}, {0, -theme::kGap - kHeadHeight / 2}, {theme::kColumnWidth, kHeadHeight});
  Object& o = card.object();
  Text& words =
      theme::AddText(o, "TextDescription", "", theme::kSmallSize, theme::kInk, TextAnchor::MiddleLeft);
  words.rect().Fill(20, 50, 20 + kMark, 12);
  screen.m_TextDescription = words;
  Slider& bar = theme::AddProgressBar(o, "SliderRate", kBar);
  RectOf(bar.object()).Place({0, 0}, {20 + kBar / 2, 30}, {kBar, 16});
  screen.m_SliderRate = bar;
  Text& rate = theme::AddText(o, "TextRate", "", theme::kTextSize, theme::kInk, TextAnchor::MiddleLeft);
  rate.rect().Place({0, 0}, {20 + kBar + 64, 30}, {100, 40});
  theme::Embolden(rate);
  screen.m_TextRate = rate;
  Object& mark = theme::AddPostmark(o, theme::Icon::Check, kMark);
  RectOf(mark).Place({1, .5f}, {-kMark / 2 - 12, 8}, glm::vec2(kMark));
  screen.m_CompleteMark = mark;
}

void BuildItem(Object& row) {
  constexpr float kMap = 56, kStamp = 56, kStampPlace = 46;
  auto& item = row.Add<StampRallySpotItem>();
  const theme::ListRow parts = theme::AddListRow(row);
  item.m_Button = parts.button;
  item.m_TextTitle = parts.title;
  item.m_TextInfo = parts.detail;
  for (Text* text : {&parts.title, &parts.detail}) text->rect().SetOffsetMax({-kMap - 2 * theme::kGap, 0});
  parts.button.onClick.AddFixed([&item] { item.onClickItem(); });
  parts.picture.SetSprite(theme::Picture(theme::Icon::Stamp));
  parts.picture.SetColour(theme::kLine);
  parts.picture.role = engine::Graphic::Role::Ground;  // as faint by night
  item.m_Open = parts.picture.object();
  Object& mark = theme::AddPostmark(parts.button.object(), theme::Icon::Check, kStamp);
  RectOf(mark).Place({0, .5f}, {kStampPlace, 0}, glm::vec2(kStamp));
  item.m_CheckInFrame = mark;
  Button& map = theme::AddIconButton(parts.button.object(), "ButtonMap", theme::Icon::Place, kMap);
  RectOf(map.object()).Place({1, .5f}, {-theme::kGap - kMap / 2, 0}, glm::vec2(kMap));
  map.onClick.AddFixed([&item] { item.onClickMap(); });
  item.m_MapButton = map;
}

void Fill(StampRallySpotsScreen& screen, Object& room) {
  AddHead(screen, room);
  Object& listRoom = Object::Create("ListRoom", &room);
  RectOf(listRoom).Fill(0, kDeskHeight, 0, kHeadHeight + 2 * theme::kGap);
  screen.m_List = ui::AddList(listRoom, {.emptyTextId = "STAMPRALLY_SPOTS_EMPTY"}, BuildItem);

  constexpr float kHalf = (theme::kColumnWidth - theme::kGap) / 2;
  const auto sort = theme::AddButton(room, "ButtonSort", "");
  sort.rect.Place({.5f, 0}, {-(kHalf + theme::kGap) / 2, kDeskHeight / 2}, {kHalf, theme::kButtonHeight});
  sort.button.onClick.AddFixed([&screen] { screen.OnClickSort(); });
  sort.button.object().Add<ui::ButtonClickSound>();
  screen.m_TextSort = sort.label;
  const auto map = theme::AddButton(room, "ButtonMapOfAll", "", theme::ButtonStyle::Primary);
  map.rect.Place({.5f, 0}, {(kHalf + theme::kGap) / 2, kDeskHeight / 2}, {kHalf, theme::kButtonHeight});
  map.label.object().Add<ui::Localize>("STAMPRALLY_BUTTON_MAP");
  map.button.onClick.AddFixed([&screen] { screen.OnClickStampRallyMap(); });
  screen.m_ButtonMap = map.button;
}

}  // namespace

void AddStampRallySpotsScreen(state::Game& game, const field::Map& map) {
  AddScreen<StampRallySpotsScreen>(game, map, {.name = StampRallySpots::kName, .showsField = true},
                                   {.titleId = "STAMPRALLY_TITLE"}, Fill);
}

}  // namespace screens
