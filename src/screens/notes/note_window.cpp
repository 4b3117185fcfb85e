#include "screens/notes/note_window.h"

#include "screens/notes/note_editor.h"
#include "screens/notes/refused_words_window.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/theme/screen_parts.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;
using ui::DialogFrame;

void NoteWindow::Show(Mode mode, const field::NoteWork& note, OnClick onClickMap, OnClick onClickEdit,
                      OnClick onClickCancel) {
  auto& window = Make<NoteWindow>();
  window.onClickMap_ = std::move(onClickMap);
  window.onClickEdit_ = std::move(onClickEdit);
  window.onClickCancel_ = std::move(onClickCancel);
  window.m_TextTitle->SetText(note.GetDisplayTitle());
  ui::ShowPlain(*window.m_TextMessage, note.GetDisplayDescription());
  window.m_TextPosition->SetText(note.viewName);
  window.m_TextDateTime->SetText(note.GetDateTimeName("NOTE_DATE_TIME", note.userDate));
  window.m_ImageRow->SetActive(!note.imageId.empty());
  window.m_NoteImage->Set(note.imageId, note.imageUrl);
  window.m_MapButton->SetActive(mode == Mode::ListView);
  window.Appear();
}

namespace {

using enum theme::ButtonStyle;
using enum ui::SoundSetting::Type;

constexpr float kPicture = 200;

// Adds a button without a click sound, because the window makes a sound when it closes.
void AddLeaveButton(DialogFrame& f, const char* textId, theme::ButtonStyle style,
                    std::function<void()> onClick) {
  f.AddButton(textId, style, std::move(onClick))
      .button.object()
      .Get<ui::ButtonClickSound>()
      ->SetEnabled(false);
}

void AddNoteWindow() {
  ui::AddDialog<NoteWindow>({}, [](NoteWindow& w, DialogFrame& f) {
    w.m_TextTitle = f.AddTitle();
    w.m_TextTitle->SetRichText(false);
    w.m_TextPosition = f.AddText(0, nullptr, theme::kSmallSize);
    w.m_TextDateTime = f.AddText(0, nullptr, theme::kSmallSize);
    w.m_TextPosition->SetColour(theme::kInkSoft);
    w.m_TextDateTime->SetColour(theme::kInkSoft);
    Object& row = f.AddRow("Picture", kPicture);
    w.m_ImageRow = row;
    w.m_NoteImage = AddNoteImage(row);
    w.m_TextMessage = f.AddText();
    w.m_TextMessage->SetRichText(false);
    w.m_MapButton = f.AddWideButton("NOTE_SHOW_ON_MAP", {Secondary, Decide2}, [&w] { w.OnClickMap(); })
                        .button.object()
                        .parent();
    f.AddButton("SYSTEM_BUTTON_EDIT", ui::kFurther, [&w] { w.OnClickEdit(); });
    AddLeaveButton(f, "SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickCancel(); });
  });
}

// Adds a button that takes half of a row. `side` is 0 on the left, 1 on the right.
Text& AddHalf(Object& row, float side, std::function<void()> onClick) {
  const glm::vec2 size = (RectOf(row).size() - glm::vec2(theme::kGap, 0)) / glm::vec2(2, 1);
  Image& area = theme::AddArea(row, "Half", {});
  area.rect().Place({side, .5f}, {(.5f - side) * size.x, 0}, size);
  Text& text = theme::AddText(area.object(), "Text", "");
  text.rect().Fill();
  auto& button = area.object().Add<Button>();
  button.onClick.AddFixed(std::move(onClick));
  area.object().Add<ui::ButtonClickSound>();
  return text;
}

void AddEditorParts(NoteEditor& w, DialogFrame& f) {
  constexpr int kTitle = 40, kMessage = 400;
  constexpr float kMessageHeight = 132;
  w.m_TextPosition = f.AddText(0, nullptr, theme::kSmallSize);
  w.m_TextPosition->SetColour(theme::kInkSoft);
  Object& title = f.AddRow("Title", theme::kButtonHeight);
  InputField& titleInput = theme::AddInputField(title, "InputTitle", ui::ClientText("NOTE_HINT_TITLE"));
  titleInput.characterLimit = kTitle;
  RectOf(titleInput.object()).Fill();
  w.m_InputTitle = titleInput;
  Object& message = f.AddRow("Message", kMessageHeight);
  InputField& input = theme::AddInputField(message, "InputMessage", ui::ClientText("NOTE_HINT_MESSAGE"));
  input.characterLimit = kMessage;
  input.multiLine = true;
  for (Text* words : input.label->object().parent()->GetAllInChildren<Text>(true)) {
    words->SetStyle({.size = theme::kSmallSize, .lineSpacing = 1.15f, .anchor = TextAnchor::UpperLeft});
  }
  RectOf(input.object()).Fill();
  w.m_InputMessage = input;
  Object& date = f.AddRow("Date", 52);
  w.m_TextDate = AddHalf(date, 0, [&w] { w.OnClickDate(); });
  w.m_TextTime = AddHalf(date, 1, [&w] { w.OnClickTime(); });
  Object& picture = f.AddRow("Picture", kPicture);
  w.m_NoteImage = AddNoteImage(picture, "NOTE_HINT_PICTURE");
  w.m_NoteImage->object().Add<Button>().onClick.AddFixed([&w] { w.OnClickImage(); });
  w.m_NoteImage->object().Add<ui::ButtonClickSound>();
  Button& remove = theme::AddIconButton(picture, "ButtonRemove", theme::Icon::Close, 44);
  RectOf(remove.object()).Place({1, 1}, {-28, -28}, glm::vec2(44));
  remove.onClick.AddFixed([&w] { w.OnClickImageDelete(); });
  remove.object().Add<ui::ButtonClickSound>(Decide2);
  w.m_ImageDeleteButton = remove.object();
}

}  // namespace

void AddNoteWindows() {
  AddNoteWindow();
  AddRefusedWordsWindow();
  ui::AddDialog<NoteInputWindow>({}, [](NoteInputWindow& w, DialogFrame& f) {
    AddEditorParts(w, f);
    AddLeaveButton(f, "SYSTEM_BUTTON_BACK", Secondary, [&w] { w.OnClickNo(); });
    f.AddButton("SYSTEM_BUTTON_SAVE", Primary, [&w] { w.OnClickYes(); });
  });
  ui::AddDialog<NoteEditWindow>({}, [](NoteEditWindow& w, DialogFrame& f) {
    AddEditorParts(w, f);
    f.AddWideButton("SYSTEM_BUTTON_DELETE", Danger, [&w] { w.OnClickDelete(); });
    AddLeaveButton(f, "SYSTEM_BUTTON_BACK", Secondary, [&w] { w.OnClickCancel(); });
    f.AddButton("SYSTEM_BUTTON_SAVE", {Primary, Decide2}, [&w] { w.OnClickSave(); });
  });
}

}  // namespace screens
