#include "screens/inbox/inbox_screen.h"

#include <algorithm>

#include "screens/inbox/outcome.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/link_message_box.h"
#include "ui/text/localize.h"
#include "ui/text/text_tag.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using ui::ClientText;

// ---- The letters

void InboxScreen::Bootstrap(const framework::Parameters&, bool) {
  Load([this] { m_IsLoaded = true; });
}

void InboxScreen::Load(std::function<void()> then) {
  m_Mail->filter = &box();
  m_Pages.Initialize(box().pageSize, 1,
                     [this, then = std::move(then)](const Letters* letters, int totalCount) {
                       m_Letters.assign(totalCount, std::nullopt);
                       Put(*letters, 0);
                       then();
                     });
}

void InboxScreen::Reload() {
  Load(Request().Answer([this] { ShowList(); }));
}

// The box may have changed between two pages.
void InboxScreen::Put(const Letters& letters, int offset) {
  for (std::size_t i = 0; i < letters.size() && offset + i < m_Letters.size(); ++i)
    m_Letters[offset + i] = letters[i];
}

void InboxScreen::Update(const Letters& letters) {
  for (const Letter& letter : letters) {
    const auto old =
        std::ranges::find_if(m_Letters, [&](const auto& known) { return known && known->id == letter.id; });
    if (old != m_Letters.end()) *old = letter;
  }
  m_List->Refresh();
}

// ---- The list

void InboxScreen::SetUp() {
  m_Tabs[m_Box]->Set(true);
  m_List->Show<LetterRow>(0, [this](LetterRow& row, int index) { FillRow(row, index); });
  ShowList();
}

void InboxScreen::ShowList() {
  const int count = static_cast<int>(m_Letters.size());
  m_TextCount->SetText(ui::TextTag::ReplaceValue(ClientText("INBOX_COUNT"), std::to_string(count)));
  m_TextSort->SetText(ClientText(m_Mail->sort == Sort::New ? "SYSTEM_SORT_ARRIVAL" : "SYSTEM_SORT_GEM_PRIO"));
  m_ButtonSort->object().SetActive(box().hasSorts);
  m_ButtonTakeAll->SetInteractable(count > 0);
  m_List->m_EmptyMessage->object().Get<ui::Localize>()->SetId(box().emptyTextId);
  m_List->SetCount(count);
}

void InboxScreen::FillRow(LetterRow& row, int index) {
  m_Pages.PagingAt(index, [this](const Letters* letters, const app::PagingData& place) {
    if (letters == nullptr) return;
    // With a new letter on top, all others have moved.
    if (place.totalCount != static_cast<int>(m_Letters.size())) return Load([this] { ShowList(); });
    Put(*letters, place.offset);
    m_List->Refresh();
  });
  if (!m_Letters[index]) return row.Clear();
  row.Setup(*m_Letters[index]);
  row.onRead = [this, letter = *m_Letters[index]] { OnClickRead(letter); };
  row.onTake = [this, letter = *m_Letters[index]] { OnClickTake(letter); };
}

void InboxScreen::OnClickTab(int box) {
  if (!m_IsLoaded || box == m_Box) return;
  ui::SoundSetting::PlaySound(ui::SoundSetting::Type::Decide);
  m_Box = box;
  m_List->m_ScrollRect->SetNormalizedPosition(1, 1);
  Reload();
}

void InboxScreen::OnClickSort() {
  m_Mail->sort = m_Mail->sort == Sort::New ? Sort::Walk_stone : Sort::New;
  m_List->m_ScrollRect->SetNormalizedPosition(1, 1);
  Reload();
}

// ---- Reading and taking

void InboxScreen::OnClickRead(const Letter& letter) {
  if (letter.text.empty()) return;
  const auto show = [letter] { ui::LinkMessageBox::Show(letter.text, letter.title); };
  if (!letter.isNew) return show();
  Read(m_Game.work, letter, Request(), [this, show](const Answer& answer) {
    Update(answer.changed);
    show();
  });
}

void InboxScreen::OnClickTake(const Letter& letter) {
  if (!letter.canTake()) return;
  box().take(m_Game.work, {}, &letter, Request(), [this](const Answer& answer) {
    OnTaken(answer);
    if (!answer.taken.empty()) ShowOutcome(answer.taken);
  });
}

void InboxScreen::OnClickTakeAll() {
  Letters listed;
  for (const auto& letter : m_Letters) {
    if (letter && letter->canTake()) listed.push_back(*letter);
  }
  box().take(m_Game.work, listed, nullptr, Request(), [this](const Answer& answer) {
    OnTaken(answer);
    ShowOutcome(answer.taken);
  });
}

void InboxScreen::OnTaken(const Answer& answer) { box().givesAway ? Reload() : Update(answer.changed); }

}  // namespace screens
