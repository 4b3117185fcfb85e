#include "engine/canvas/layout_group.h"
#include "screens/home/view/home_view.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/sound_setting.h"

namespace App::Sequence::Home {

using namespace engine;
namespace Theme = UI::Theme;
using Events = HomeView::Events;
using enum HomeView::Guard;

namespace {

constexpr float kWidth = 516, kPageHeight = 292;

// From the lower edge of the screen.
Object& AddPage(Object& group, const char* name, float height = kPageHeight) {
  Object& page = Theme::AddCard(group, name, {}).object();
  RectOf(page).SetPivot({.5f, 0});
  RectOf(page).Place({.5f, 0}, {}, {kWidth, height});
  page.SetActive(false);
  return page;
}

Button& AddPageButton(HomeView& view, Object& page, const char* textId, Theme::ButtonStyle style,
                      std::function<void()> Events::*event, float place, float width) {
  const auto button = Theme::AddButton(page, "Button", "", style);
  button.rect.Place({.5f, 0}, {place, 46}, {width, 60});
  button.label.object().Add<UI::Localize>(textId);
  if (event != nullptr) button.button.onClick.AddFixed([&view, event] { view.Raise(Tutorial, event); });
  return button.button;
}

Text& AddLine(Object& parent, const char* name, float top, float size, const Colour& colour) {
  Text& text = Theme::AddText(parent, name, "", size, colour, TextAnchor::MiddleLeft);
  text.rect().SetPivot({.5f, 1});
  text.rect().SetAnchors({0, 1}, {1, 1});
  text.rect().SetSizeDelta({-2 * Theme::kGap, size * 1.5f});
  text.rect().SetAnchoredPosition(glm::vec2(0, -top));
  return text;
}

NoteItemIcon& AddHistory(HomeView& view, Object& page, int index) {
  constexpr float kHeight = 62;
  Image& row = Theme::AddArea(page, "History", {kWidth - 2 * Theme::kGap, kHeight});
  row.rect().Place({.5f, 1}, {0, -94 - index * (kHeight + 6)}, {kWidth - 2 * Theme::kGap, kHeight});
  auto& item = row.object().Add<NoteItemIcon>();
  item.m_TextTitle = AddLine(row.object(), "TextTitle", 2, Theme::kSmallSize, Theme::kInk);
  item.m_TextPlace = AddLine(row.object(), "TextPlace", 33, 16, Theme::kInkSoft);
  Theme::AddControl<Button>(row.object()).onClick.AddFixed([&view, &item] {
    view.Raise(Tutorial, &Events::onClickNoteMenuHistoryView, item.note());
  });
  Button& edit = Theme::AddIconButton(row.object(), "ButtonEdit", Theme::Icon::Pen, 48);
  RectOf(edit.object()).Place({1, .5f}, {-34, 0}, glm::vec2(48));
  edit.onClick.AddFixed(
      [&view, &item] { view.Raise(Tutorial, &Events::onClickNoteMenuHistoryEdit, item.note()); });
  return item;
}

void AddNewNote(HomeView& view, NoteMenu& menu, Object& group) {
  Object& page = AddPage(group, "NewNote");
  menu.m_NewNoteBase = page;
  Text& title = AddLine(page, "TextTitle", 14, Theme::kTextSize, Theme::kInk);
  title.object().Add<UI::Localize>("HOME_NOTE");
  Text& count = AddLine(page, "TextCount", 14, Theme::kTextSize, Theme::kPrimary);
  count.SetStyle({.size = Theme::kTextSize, .anchor = TextAnchor::MiddleRight});
  menu.m_RemainCountText = count;
  for (std::size_t i = 0; i < menu.m_History.size(); ++i) menu.m_History[i] = AddHistory(view, page, int(i));
  Text& empty = Theme::AddText(page, "Empty", "", Theme::kSmallSize, Theme::kInkSoft);
  empty.rect().Place({.5f, 1}, {0, -128}, {kWidth - 2 * Theme::kMargin, 100});
  empty.object().Add<UI::Localize>("HOME_NOTE_EMPTY");
  menu.m_NewNoteEmptyBase = empty.object();
  using enum Theme::ButtonStyle;
  AddPageButton(view, page, "SYSTEM_BUTTON_BACK", Secondary, &Events::onClickNoteMenuClose, -168, 148);
  menu.m_ButtonNoteHistory =
      AddPageButton(view, page, "HOME_NOTE_LIST", Secondary, &Events::onClickNoteMenuList, -10, 148);
  menu.m_ButtonPut =
      AddPageButton(view, page, "HOME_NOTE_PUT", Primary, &Events::onClickNoteMenuPut, 158, 168);
  menu.m_ButtonBuy =
      AddPageButton(view, page, "HOME_NOTE_BUY", Primary, &Events::onClickNoteMenuBuy, 158, 168);
}

void AddDetailNote(HomeView& view, NoteMenu& menu, Object& group) {
  Object& page = AddPage(group, "DetailNote");
  menu.m_DetailNoteBase = page;
  menu.m_TextTitle = AddLine(page, "TextTitle", 14, Theme::kTextSize, Theme::kInk);
  Theme::Embolden(*menu.m_TextTitle);
  menu.m_TextDate = AddLine(page, "TextDate", 54, 16, Theme::kInkSoft);
  menu.m_TextViewName = AddLine(page, "TextViewName", 78, 16, Theme::kInkSoft);
  Text& description = AddLine(page, "TextDescription", 106, Theme::kSmallSize, Theme::kInk);
  description.rect().SetSizeDelta({-2 * Theme::kGap, 96});
  description.SetStyle({.size = Theme::kSmallSize, .lineSpacing = 1.15f, .anchor = TextAnchor::UpperLeft});
  menu.m_TextDescription = description;
  using enum Theme::ButtonStyle;
  AddPageButton(view, page, "SYSTEM_BUTTON_BACK", Secondary, &Events::onClickNoteMenuBack, -130, 220);
  menu.m_ButtonDetail = AddPageButton(view, page, "HOME_NOTE_DETAIL", Primary, nullptr, 130, 220);
  menu.m_ButtonDetail->onClick.AddFixed(
      [&view, &menu] { view.Raise(Tutorial, &Events::onClickNoteMenuDetail, menu.note()); });
}

void AddPutNote(HomeView& view, NoteMenu& menu, Object& group) {
  Object& page = AddPage(group, "PutNote", 150);
  menu.m_PutNoteBase = page;
  Text& words = AddLine(page, "TextPut", 14, Theme::kSmallSize, Theme::kInk);
  words.SetStyle({.size = Theme::kSmallSize, .anchor = TextAnchor::MiddleCenter});
  words.object().Add<UI::Localize>("HOME_NOTE_PUT_MESSAGE");
  using enum Theme::ButtonStyle;
  AddPageButton(view, page, "SYSTEM_BUTTON_CANCEL", Secondary, &Events::onClickNoteMenuPutCancel, -130, 220);
  AddPageButton(view, page, "HOME_NOTE_PUT_DECIDE", Primary, &Events::onClickNoteMenuPutDecide, 130, 220);

  // Its lower end is the place.
  Object& target = Object::Create("PutTarget", &view.object());
  RectOf(target).SetSizeDelta({2, 2});
  Image& pin = Theme::AddIcon(target, Theme::Icon::Place, Theme::kAccent, 72);
  pin.rect().SetAnchoredPosition(glm::vec2(0, 32));
  target.SetActive(false);
  menu.m_PutTargetBase = target;
}

}  // namespace

void AddNoteMenu(HomeView& view, Object& group) {
  RectOf(group).SetPivot({.5f, 0});
  RectOf(group).Place({.5f, 0}, {0, 12}, {kWidth, kPageHeight});
  auto& menu = group.Add<NoteMenu>();
  AddNewNote(view, menu, group);
  AddDetailNote(view, menu, group);
  AddPutNote(view, menu, group);
  view.m_NoteMenu = menu;
}

}  // namespace App::Sequence::Home
