#include "screens/inbox/inbox_screen.h"

#include "framework/text/numbers.h"
#include "screens/inbox/outcome.h"
#include "state/game/session/badge_counts.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/link_message_box.h"
#include "ui/roots/ui_root.h"
#include "ui/text/localize.h"
#include "ui/text/text_tag.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/sound_setting.h"
#include "ui/widgets/templates.h"

namespace screens {

using framework::WhileAlive;
using ui::ClientText;

namespace {

struct SortChoice {
  const char* textId;
  Sort sort;
};
constexpr SortChoice kSorts[] = {{"SYSTEM_SORT_ARRIVAL", Sort::New},
                                 {"SYSTEM_SORT_GEM_PRIO", Sort::Walk_stone}};

}  // namespace

// ---- The list

InboxScreen::InboxScreen(state::Game& game, const field::Map& map)
    : Screen(game, map), letters_(*this, m_List, std::make_shared<Mail>(game.tables)) {}

// Begins with the messages, unless only the presents have something new.
void InboxScreen::Bootstrap(std::any&, bool) {
  letters_.Begin(QuestionOf(kBox[m_Box]));
  CountLetters(game.work, WhileAlive(*this, [this](int messages, int presents) {
                 isCounted_ = true;
                 ShowCounts(messages, presents);
                 if (presents == 0 || messages > 0 || std::exchange(m_Box, kPresents) == kPresents) return;
                 letters_.Begin(QuestionOf(kBox[m_Box]));
               }));
}

// Waits for the list, and for the counts of new letters, by which the first tab is chosen. The counts aren't
// needed if the list already has a new letter.
bool InboxScreen::IsReady() {
  const auto isNew = [](const auto& letter) { return letter && letter->isNew; };
  return letters_.isLoaded() && (isCounted_ || std::ranges::any_of(letters_.items(), isNew));
}

InboxScreen::List::Question InboxScreen::QuestionOf(const Box& box) const {
  return {&box, letters_.question().sort, box.pageSize, box.emptyTextId};
}

void InboxScreen::SetUp() {
  m_Tabs[m_Box].toggle->Set(true);
  letters_.Show<LetterRow>([this](LetterRow& row, const Letter* letter) { FillRow(row, letter); },
                           [this] { ShowLine(); });
}

void InboxScreen::ShowState() {
  CountLetters(game.work,
               WhileAlive(*this, [this](int messages, int presents) { ShowCounts(messages, presents); }));
}

void InboxScreen::ShowCounts(int messages, int presents) {
  ui::theme::SetBadge(*m_Tabs[kMessages].badge, messages);
  ui::theme::SetBadge(*m_Tabs[kPresents].badge, presents);
}

int InboxScreen::SortIndex() const {
  return static_cast<int>(std::ranges::find(kSorts, letters_.question().sort, &SortChoice::sort) - kSorts);
}

void InboxScreen::ShowLine() {
  m_TextCount->SetText(
      letters_.isLoaded()
          ? ui::TextTag::ReplaceValue(ClientText("INBOX_COUNT"), framework::GroupDigits(letters_.count()))
          : "");
  m_TextSort->SetText(ClientText(kSorts[SortIndex()].textId));
  m_ButtonSort->object().SetActive(box().hasSorts);
  // Letters that aren't loaded yet may have something to take.
  m_ButtonTakeAll->SetInteractable(
      std::ranges::any_of(letters_.items(), [](const auto& letter) { return !letter || letter->canTake(); }));
}

void InboxScreen::FillRow(LetterRow& row, const Letter* letter) {
  if (letter == nullptr) return row.Clear();
  row.Setup(*letter);
  row.onRead = [this, letter = *letter] { OnClickRead(letter); };
  row.onTake = [this, letter = *letter] {
    if (letter.canTake()) Take({letter}, false);
  };
}

void InboxScreen::OnClickTab(int box) {
  if (&kBox[box] == letters_.question().filter) return;
  ui::SoundSetting::PlaySound(ui::SoundSetting::Type::Decide);
  letters_.Change(QuestionOf(kBox[box]));
}

void InboxScreen::OnClickSort() {
  constexpr int kCount = static_cast<int>(std::size(kSorts));
  ui::SortFilter& panel = ui::MakeSortFilter(*ui::UIRoot::FindRoot("Root Foreground"), kCount);
  for (int i = 0; i < kCount; ++i) panel.ActivateButton(i, kSorts[i].textId);
  panel.SetOn(SortIndex());
  panel.onClickClose = WhileAlive(*this, [this](int index) {
    auto question = letters_.question();
    if (std::exchange(question.sort, kSorts[index].sort) != kSorts[index].sort) letters_.Change(question);
  });
  panel.Open();
}

// ---- Reading and taking

void InboxScreen::OnClickRead(const Letter& letter) {
  if (letter.text.empty()) return;
  const auto show = [letter] { ui::LinkMessageBox::Show(letter.text, letter.title); };
  if (!letter.isNew) return show();
  Read(map, game.work, letter, Request(), [this, show](const Answer& answer) {
    letters_.Update(answer.changed);
    show();
  });
}

void InboxScreen::OnClickTakeAll() {
  Letters listed;
  for (const auto& letter : letters_.items()) {
    if (letter && letter->canTake()) listed.push_back(*letter);
  }
  Take(listed, true);
}

void InboxScreen::Take(const Letters& letters, bool isAll) {
  const auto request = Request({.done = "LOG_LATE_PRESENT"});
  box().take(map, game.work, letters, isAll, request, [this, letters, isAll](const Answer& answer) {
    letters_.Update(answer.changed);
    if (isAll || !answer.taken.empty())
      ShowOutcome(answer.taken, WhileAlive(*this, [this, letters] { Take(letters, false); }));
  });
}

}  // namespace screens
