#include "engine/canvas/layout_group.h"
#include "screens/home/view/view_parts.h"
#include "state/game/game.h"
#include "ui/lists/scroll_column.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;
using Events = HomeView::Events;

namespace {

constexpr float kPageHeight = 284, kTitleHeight = 60, kSmallRound = 44;

// Adds a page of the menu at the lower edge of the screen, beside the map aids.
Object& AddPage(Object& group, const char* name, float height = kPageHeight) {
  Object& page = theme::AddCard(group, name, {}).object();
  RectOf(page).SetPivot({.5f, 0});
  RectOf(page).Place({.5f, 0}, {}, {kRow, height});
  page.SetActive(false);
  return page;
}

// Binds a button that has no click sound, because the screen plays one in response.
void Tell(HomeView& view, Button& button, std::function<void()> Events::* event) {
  button.onClick.AddFixed([&view, event] { view.Raise(event); });
}

void AddWayBack(HomeView& view, Object& page, theme::Icon icon, std::function<void()> Events::* event) {
  Button& button = theme::AddIconButton(page, "ButtonBack", icon, kSmallRound);
  RectOf(button.object()).Place({1, 1}, {-34, -kTitleHeight / 2 - 2}, glm::vec2(kSmallRound));
  Tell(view, button, event);
}

// The place of a button: two of them share the lower edge of a page.
enum class Half { Left = -1, Right = 1 };
theme::LabelledButton AddHalf(Object& page, const char* textId, Half half) {
  using enum theme::ButtonStyle;
  constexpr float kWidth = (kRow - 3 * theme::kGap) / 2;
  const auto button = theme::AddButton(page, textId, "", half == Half::Right ? Primary : Secondary);
  button.rect.Place({.5f, 0}, {static_cast<float>(half) * (kWidth + theme::kGap) / 2, 44}, {kWidth, 56});
  button.label.object().Add<ui::Localize>(textId);
  return button;
}

Text& AddLine(Object& parent, const char* name, float top, float size, const Colour& colour, float left,
              float right) {
  Text& text = theme::AddText(parent, name, "", size, colour, TextAnchor::MiddleLeft);
  text.rect().SetAnchors({0, 1}, {1, 1});
  text.rect().SetOffsetMin({left, -top - size * 1.4f});
  text.rect().SetOffsetMax({-right, -top});
  return text;
}

NoteImage& AddPicture(Object& parent, glm::vec2 anchor, glm::vec2 place, float size) {
  Object& frame = Object::Create("Picture", &parent);
  RectOf(frame).Place(anchor, place, glm::vec2(size));
  return AddNoteImage(frame);
}

NoteRow& AddHistory(HomeView& view, Object& page, int index) {
  constexpr float kHeight = 62;
  Object& room = Object::Create("History", &page);
  RectOf(room).Place({.5f, 1}, {0, -kTitleHeight - kHeight / 2 - index * (kHeight + 8)},
                     {kRow - 2 * theme::kGap, kHeight});
  NoteRow& row = BuildNoteRow(room, {.height = kHeight, .titleSize = theme::kSmallSize, .detailSize = 16});
  row.onClick = [&view](const NoteRef& note) { view.Raise(&Events::onClickNoteMenuHistoryView, note); };
  row.onEdit = [&view](const NoteRef& note) { view.Raise(&Events::onClickNoteMenuHistoryEdit, note); };
  return row;
}

void AddNewNote(HomeView& view, NoteMenu& menu, Object& group) {
  Object& page = AddPage(group, "NewNote");
  menu.m_NewNoteBase = page;
  Text& title = AddLine(page, "TextTitle", 14, theme::kTextSize, theme::kInk, theme::kGap, 80);
  title.object().Add<ui::Localize>("HOME_NOTE");
  theme::Embolden(title);
  AddWayBack(view, page, theme::Icon::Close, &Events::onClickNoteMenuClose);
  for (std::size_t i = 0; i < menu.m_History.size(); ++i) menu.m_History[i] = AddHistory(view, page, int(i));
  Text& empty = theme::AddText(page, "Empty", "", theme::kSmallSize, theme::kInkSoft);
  empty.rect().Place({.5f, 1}, {0, -126}, {kRow - 2 * theme::kMargin, 100});
  empty.object().Add<ui::Localize>("HOME_NOTE_EMPTY");
  menu.m_NewNoteEmptyBase = empty.object();
  const auto list = AddHalf(page, "HOME_NOTE_LIST", Half::Left);
  Bind(view, list.button, &Events::onClickNoteMenuList);
  menu.m_ButtonNoteHistory = list.button;
  const auto put = AddHalf(page, "HOME_NOTE_PUT", Half::Right);
  put.label.rect().Fill(theme::kGap / 2, 0, 68, 0);
  Text& count = theme::AddText(put.rect.object(), "TextCount", "", theme::kSmallSize, theme::kOnColour,
                               TextAnchor::MiddleRight);
  count.rect().Fill(0, 0, theme::kGap, 0);
  menu.m_RemainCountText = count;
  Tell(view, put.button, &Events::onClickNoteMenuPut);
  menu.m_ButtonPut = put.button;
  const auto buy = AddHalf(page, "HOME_NOTE_BUY", Half::Right);
  Tell(view, buy.button, &Events::onClickNoteMenuBuy);
  menu.m_ButtonBuy = buy.button;
}

// Adds a description that scrolls, because it may be longer than the page.
Text& AddDescription(Object& page, float left, float top, float height) {
  Object& room = Object::Create("Description", &page);
  RectOf(room).SetAnchors({0, 1}, {1, 1});
  RectOf(room).SetOffsetMin({left, -top - height});
  RectOf(room).SetOffsetMax({-theme::kGap, -top});
  ScrollView& scroll = ui::AddScrollView(room);
  Text& text = theme::AddText(scroll.object(), "TextDescription", "", theme::kSmallSize, theme::kInk,
                              TextAnchor::UpperLeft);
  text.SetLeastFontSize(0);
  text.rect().SetPivot({.5f, 1});
  text.rect().SetAnchors({0, 1}, {1, 1});
  text.rect().SetOffsetMin({0, -height});
  text.rect().SetOffsetMax({-theme::kGap, 0});  // beside the scrollbar
  text.object().Add<ContentFitter>().SetFit(ContentFitter::Fit::Unconstrained, ContentFitter::Fit::Preferred);
  scroll.content = text.rect();
  return text;
}

void AddDetailNote(HomeView& view, NoteMenu& menu, Object& group) {
  constexpr float kPicture = 110, kTop = 96;
  Object& page = AddPage(group, "DetailNote", 296);
  menu.m_DetailNoteBase = page;
  menu.m_TextTitle = AddLine(page, "TextTitle", 14, theme::kTextSize, theme::kInk, theme::kGap, 80);
  theme::Embolden(*menu.m_TextTitle);
  menu.m_TextDate = AddLine(page, "TextDate", 58, 16, theme::kInkSoft, theme::kGap, kRow - 170);
  menu.m_TextViewName = AddLine(page, "TextViewName", 58, 16, theme::kInkSoft, 176, theme::kGap);
  menu.m_NoteImage = AddPicture(page, {0, 1}, {theme::kGap + kPicture / 2, -kTop - kPicture / 2}, kPicture);
  menu.m_TextDescription = AddDescription(page, 2 * theme::kGap + kPicture, kTop, kPicture);
  for (Text* text : {menu.m_TextTitle.get(), menu.m_TextViewName.get(), menu.m_TextDescription.get()})
    text->SetRichText(false);  // what the player has written isn't mark-up
  AddWayBack(view, page, theme::Icon::Back, &Events::onClickNoteMenuBack);
  const auto detail = AddHalf(page, "HOME_NOTE_DETAIL", Half::Right);
  detail.button.onClick.AddFixed([&view, &menu] { view.Raise(&Events::onClickNoteMenuDetail, menu.note()); });
  menu.m_ButtonDetail = detail.button;
}

void AddPutNote(HomeView& view, NoteMenu& menu, Object& group) {
  Object& page = AddPage(group, "PutNote", 136);
  menu.m_PutNoteBase = page;
  Text& words = AddLine(page, "TextPut", 16, theme::kSmallSize, theme::kInk, theme::kGap, theme::kGap);
  words.SetAnchor(TextAnchor::MiddleCenter);
  words.object().Add<ui::Localize>("HOME_NOTE_PUT_MESSAGE");
  Tell(view, AddHalf(page, "SYSTEM_BUTTON_CANCEL", Half::Left).button, &Events::onClickNoteMenuPutCancel);
  Tell(view, AddHalf(page, "HOME_NOTE_PUT_DECIDE", Half::Right).button, &Events::onClickNoteMenuPutDecide);

  // The lower end of the pin marks the place.
  Object& target = Object::Create("PutTarget", &view.object());
  RectOf(target).SetSizeDelta({2, 2});
  // A round sheet of paper behind the pin keeps it visible in front of the character.
  theme::AddArea(target, "Paper", glm::vec2(68), theme::kPaper, 34).rect().SetAnchoredPosition({0, 33});
  Image& pin = theme::AddIcon(target, theme::Icon::Place, theme::kAccent, 72);
  pin.rect().SetAnchoredPosition(glm::vec2(0, 27));
  target.SetActive(false);
  menu.m_PutTargetBase = target;
}

}  // namespace

void AddNoteMenu(HomeView& view, Object& group) {
  constexpr float kAside = (kWideRow - kRow) / 2;  // moves the menu to the left, beside the column of buttons
  RectOf(group).SetPivot({.5f, 0});
  RectOf(group).Place({.5f, 0}, {-kAside, kEdge}, {kRow, kPageHeight});
  auto& menu = group.Add<NoteMenu>(view.game.work);
  AddNewNote(view, menu, group);
  AddDetailNote(view, menu, group);
  AddPutNote(view, menu, group);
  view.m_NoteMenu = menu;
}

}  // namespace screens
