#include "screens/notes/refused_words_window.h"

#include "engine/services/services.h"
#include "framework/records/json.h"
#include "network/records/notes.h"
#include "network/records/players.h"
#include "network/request/outbox.h"
#include "ui/dialogs/dialog_template.h"

namespace screens {

using ui::theme::ButtonStyle;

void RefusedWordsWindow::Show(const std::string& reason, const std::string& words,
                              std::function<void()> onRead) {
  auto& window = Make<RefusedWordsWindow>();
  window.m_TextReason->SetText(reason);
  ui::ShowPlain(*window.m_TextWords, words);
  window.onRead_ = std::move(onRead);
  window.PlayDelaySound(ui::SoundSetting::Type::Info);
  window.Open();
}

// Copies the text. The window stays open, because the text in a clipboard is easily lost.
void RefusedWordsWindow::OnClickCopy() {
  engine::Services::Current().device->SetClipboard(m_TextWords->text());
  m_TextCopy->SetText(ui::ClientText("REFUSED_WORDS_COPIED"));
}

void AddRefusedWordsWindow() {
  ui::AddDialog<RefusedWordsWindow>(
      {.icon = ui::theme::Icon::Pen}, [](RefusedWordsWindow& w, ui::DialogFrame& f) {
        f.AddTitle("REFUSED_WORDS_TITLE");
        w.m_TextReason = f.AddText(0, nullptr, ui::theme::kSmallSize);
        w.m_TextWords = f.AddText();
        w.m_TextWords->SetRichText(false);
        w.m_TextCopy = f.AddButton("REFUSED_WORDS_COPY", ui::kBesideLoss, [&w] { w.OnClickCopy(); }).label;
        f.AddButton("SYSTEM_BUTTON_OK", ButtonStyle::Primary, [&w] { w.OnClickOk(); });
      });
}

std::string WordsOfNote(const std::string& title, const std::string& description) {
  return title + (title.empty() || description.empty() ? "" : "\n\n") + description;
}

std::string WordsOf(const network::KeptChange& change) {
  using namespace network::records;
  if (change.thing.starts_with("note ")) {
    const auto note = framework::Json<Notes::NoteEdit>::Deserialize(change.body);
    return note ? WordsOfNote(note->title, note->description) : "";
  }
  if (change.path != "/my/player") return "";
  const auto player = framework::Json<Players::PlayerUpdating>::Deserialize(change.body);
  return player ? player->name.value_or("") : "";
}

}  // namespace screens
