#include "engine/canvas/layout_group.h"
#include "save/settings.h"
#include "screens/kit/sheet.h"
#include "screens/status/status_page.h"
#include "state/game/game.h"
#include "ui/lists/scroll_column.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/tweens/tween_window.h"
#include "ui/tweens/tweens.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kSheetShare = .62f;  // share of the room; the character is above it
constexpr float kWidth = kSheetPartWidth, kSpacing = 12;

Text& AddWords(Object& parent, const char* textId, float size, const Colour& colour,
               TextAnchor anchor = TextAnchor::MiddleCenter) {
  Text& words = theme::AddText(parent, "Words", "", size, colour, anchor);
  words.object().Add<ui::Localize>(textId);
  return words;
}

// Adds the rank on the left, and beside it the name and the progress to the next rank.
void AddHead(StatusPage& page, Object& column) {
  constexpr float kHeight = 112, kMedal = 112, kLeft = kMedal + theme::kGap, kRoom = kWidth - kLeft;
  Object& head = AddSheetPart(column, "Head", kHeight);
  Image& medal = theme::AddArea(head, "Medal", {}, theme::kPrimary, kMedal / 2);
  medal.rect().Place({0, .5f}, {kMedal / 2, 0}, glm::vec2(kMedal));
  Image& ring = theme::AddShape(medal.object(), "Ring", {}, theme::RoundedLine(kMedal / 2 - 6, 2),
                                theme::Rgb(0xFFFFFF, .55f));
  ring.rect().Fill(6, 6, 6, 6);
  AddWords(medal.object(), "PLAYER_STATUS_RANK", 18, theme::kOnColour)
      .rect()
      .Place({.5f, 1}, {0, -32}, {kMedal - 28, 24});
  page.m_TextRank = theme::AddText(medal.object(), "TextRank", "", 46, theme::kOnColour);
  page.m_TextRank->rect().Place({.5f, .5f}, {0, -10}, {kMedal - 24, 60});
  theme::Embolden(*page.m_TextRank);

  constexpr float kName = 52, kPen = 28;
  InputField& name = theme::AddNameField(head, "InputFieldName");
  RectOf(name.object()).Place({0, 1}, {kLeft + kRoom / 2, -kName / 2}, {kRoom, kName});
  name.label->rect().Fill(0, 0, kPen + theme::kGap, 0);
  theme::Embolden(*name.label);
  theme::AddIcon(name.object(), theme::Icon::Pen, theme::kPrimary, kPen)
      .rect()
      .Place({1, .5f}, {-theme::kGap - kPen / 2, 0}, glm::vec2(kPen));
  page.m_InputFieldName = name;

  page.m_SliderRankExp = theme::AddProgressBar(head, "SliderRankExp", kRoom);
  RectOf(page.m_SliderRankExp->object()).Place({0, 1}, {kLeft + kRoom / 2, -kName - 24}, {kRoom, 16});
  const auto line = [&](const char* object, TextAnchor anchor) {
    Text& text = theme::AddText(head, object, "", 18, theme::kInkSoft, anchor);
    text.rect().Place({0, 0}, {kLeft + kRoom / 2, 13}, {kRoom, 26});
    return Ref<Text>(text);
  };
  page.m_TextNextRank = line("TextNextRank", TextAnchor::MiddleLeft).get();
  page.m_TextRemainingRankExp = line("TextRemainingRankExp", TextAnchor::MiddleRight).get();
}

// A value with its name. There are three in a row.
struct Fact {
  Text& value;
  Object& object;
};
Fact AddFact(Object& row, int place, theme::Icon icon, const char* textId,
             const Colour& colour = theme::kPrimary) {
  constexpr int kInRow = 3;
  constexpr float kSpace = 10, kFact = (kWidth - (kInRow - 1) * kSpace) / kInRow, kIcon = 24, kSide = 10;
  Image& area = theme::AddArea(row, textId, {});
  const float left = static_cast<float>(place) * (kFact + kSpace);
  area.rect().Place({0, .5f}, {left + kFact / 2, 0}, {kFact, RectOf(row).size().y});
  Text& value =
      theme::AddText(area.object(), "Value", "", theme::kSmallSize, theme::kInk, TextAnchor::MiddleLeft);
  value.rect().Place({.5f, 1}, {0, -28}, {kFact - 2 * kSide, 36});
  theme::Embolden(value);
  theme::AddIcon(area.object(), icon, colour, kIcon)
      .rect()
      .Place({0, 0}, {kSide + kIcon / 2, 22}, glm::vec2(kIcon));
  Text& words = AddWords(area.object(), textId, 16, theme::kInkSoft, TextAnchor::MiddleLeft);
  words.rect().SetAnchors({0, 0}, {1, 0});
  words.rect().SetOffsetMin({kSide + kIcon + 6, 10});
  words.rect().SetOffsetMax({-4, 34});
  return {value, area.object()};
}

void AddFacts(StatusPage& page, Object& column) {
  constexpr float kHeight = 84, kLine = 24;
  Object& day = AddSheetPart(column, "Day", kLine);
  page.m_TextDay = theme::AddText(day, "Text", "", 17, theme::kInkSoft, TextAnchor::MiddleLeft);
  page.m_TextDay->rect().Fill();
  Object& today = AddSheetPart(column, "Today", kHeight);
  page.m_TextDistanceToday = AddFact(today, 0, theme::Icon::Walk, "PLAYER_STATUS_DISTANCE_TODAY").value;
  page.m_TextPaintAreaToday = AddFact(today, 1, theme::Icon::Brush, "PLAYER_STATUS_AREA_TODAY").value;
  const Fact harvest = AddFact(today, 2, theme::Icon::Bag, "PLAYER_STATUS_HARVEST");
  page.m_TextHarvestCount = harvest.value;
  page.m_HarvestCountBase = harvest.object;
  Object& records = AddSheetPart(column, "Records", kHeight);
  page.m_TextTotalMoveDistance = AddFact(records, 0, theme::Icon::Walk, "PLAYER_STATUS_DISTANCE").value;
  page.m_TextTotalPaintArea = AddFact(records, 1, theme::Icon::Brush, "PLAYER_STATUS_AREA").value;
  page.m_TextMaxBlockArea = AddFact(records, 2, theme::Icon::Flag, "PLAYER_STATUS_LARGEST_BLOCK").value;
  Object& status = AddSheetPart(column, "Status", kHeight);
  page.m_TextCircleRadius = AddFact(status, 0, theme::Icon::Widen, "PLAYER_STATUS_CIRCLE").value;
  page.m_TextWalkStone =
      AddFact(status, 1, theme::Icon::Stone, "PLAYER_STATUS_WALK_STONE", theme::kStone).value;
  page.m_TextTotalRankExp =
      AddFact(status, 2, theme::Icon::Star, "PLAYER_STATUS_RANK_EXP", theme::kAccent).value;
}

// A heading, and a button beside it that opens more.
struct Heading {
  Text& words;
  Button& button;
};
Heading AddHeading(Object& column, const char* name, const char* button, const char* buttonTextId) {
  constexpr float kLine = 48, kButton = 132;
  Object& line = AddSheetPart(column, name, kLine);
  Text& words = theme::AddText(line, "Words", "", theme::kTextSize, theme::kInk, TextAnchor::MiddleLeft);
  words.rect().Fill(0, 0, kButton + theme::kGap, 0);
  theme::Embolden(words);
  const auto opens = theme::AddButton(line, button, "");
  opens.rect.Place({1, .5f}, {-kButton / 2, 0}, {kButton, kLine});
  opens.label.SetFontSize(theme::kSmallSize);
  opens.label.object().Add<ui::Localize>(buttonTextId);
  return {words, opens.button};
}

void AddItemBox(StatusPage& page, Object& column) {
  const Heading heading = AddHeading(column, "ItemBoxLine", "ButtonItemBox", "PLAYER_STATUS_ITEM_BOX_OPEN");
  page.m_TextItemBox = heading.words;
  page.m_ButtonItemBox = heading.button;
}

void AddAppeals(StatusPage& page, Object& column) {
  const Heading heading = AddHeading(column, "AppealLine", "ButtonAppeal", "PLAYER_STATUS_APPEAL_EDIT");
  heading.words.object().Add<ui::Localize>("PLAYER_STATUS_APPEAL");
  page.m_ButtonAppeal = heading.button;
  page.m_Appeals = AddSheetPart(column, "Appeals", 0);
  Object& empty = AddSheetPart(column, "Empty", 72);
  AddWords(empty, "PLAYER_STATUS_APPEAL_EMPTY", theme::kSmallSize, theme::kInkSoft).rect().Fill();
  page.m_EmptyMessage = empty;
}

// Adds the buttons beside the character.
void AddButtons(StatusPage& page, Object& panels) {
  constexpr float kSkin = 190, kRound = 60;
  Object& side = Object::Create("Side", &panels);
  RectOf(side).SetAnchors({.5f, kSheetShare}, {.5f, 1});
  RectOf(side).SetSizeDelta({theme::kColumnWidth, 0});
  const auto round = [&](const char* name, theme::Icon icon, glm::vec2 corner, float down) {
    Button& button = theme::AddIconButton(side, name, icon, kRound);
    const float in = (corner.x > 0 ? -1.f : 1.f) * (kRound / 2 + 4);
    RectOf(button.object()).Place(corner, {in, -down}, glm::vec2(kRound));
    return Ref<Button>(button);
  };
  page.m_ButtonPreview = round("ButtonPreview", theme::Icon::Search, {1, 1}, 50).get();
  page.m_ButtonOption = round("ButtonOption", theme::Icon::Settings, {1, 1}, 126).get();
  page.m_ButtonInheriting = round("ButtonInheriting", theme::Icon::Heart, {0, 1}, 50).get();
  const auto skin = theme::AddButton(side, "ButtonSkin", "", theme::ButtonStyle::Primary);
  skin.rect.Place({1, 0}, {-kSkin / 2 - 4, 46}, {kSkin, 60});
  skin.label.object().Add<ui::Localize>("PLAYER_STATUS_SKIN");
  page.m_ButtonSkin = skin.button;
  ui::EfficacyStatusWindow& efficacies = ui::AddEfficacyStatusWindow(side);
  RectOf(efficacies.object()).SetAnchors({0, 0});
  RectOf(efficacies.object()).SetAnchoredPosition(glm::vec2(4, 82));
  efficacies.object().SetLocalScale(glm::vec3(.75f));
  page.m_Efficacies = efficacies;
}

}  // namespace

StatusPage& AddStatusPage(Object& room, const state::Game& game) {
  Object& panels = Object::Create("Panels", &room);
  RectOf(panels).Fill();
  auto& page = panels.Add<StatusPage>(game);
  page.m_Tweener = ui::AddFade(panels);
  panels.Add<ui::TweenerSetActive>();
  AddButtons(page, panels);
  Object& view = AddSheet(panels, kSheetShare);
  RectOf(view).Fill(0, 0, 0, theme::kRadius / 2);
  Object& column = ui::AddScrollColumn(view);
  LayoutGroup::Settings settings = column.Get<VerticalGroup>()->settings();
  settings.spacing = settings.padding.bottom = kSpacing;
  column.Get<VerticalGroup>()->Set(settings);
  Object& player = AddSheetGroup(column, "Player", kSpacing);
  AddHead(page, player);
  AddFacts(page, player);
  Object& things = AddSheetGroup(column, "Things", kSpacing);
  AddItemBox(page, things);
  AddAppeals(page, things);
  return page;
}

}  // namespace screens
