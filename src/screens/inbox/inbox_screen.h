#pragma once

#include "screens/inbox/letter_row.h"
#include "screens/inbox/mail.h"
#include "screens/kit/screen.h"
#include "state/game/game.h"
#include "ui/lists/list_view.h"

namespace screens {

// The player's messages and presents, each on a tab. Goes by the names "MyMessageBox" and "PresentBox", of
// which each begins with its own.
class InboxScreen : public Screen {
 public:
  using Screen::Screen;

  // -- Parts of the template
  std::vector<engine::Ref<engine::Toggle>> m_Tabs;
  engine::Wired<ui::ListView> m_List{"m_List"};
  engine::Wired<engine::Text> m_TextCount{"m_TextCount"}, m_TextSort{"m_TextSort"};
  engine::Wired<engine::Button> m_ButtonSort{"m_ButtonSort"}, m_ButtonTakeAll{"m_ButtonTakeAll"};
  int m_Box = 0;
  void OnClickTab(int box);
  void OnClickSort();
  void OnClickTakeAll();

  void Bootstrap(const framework::Parameters& parameters, bool forward) override;

 protected:
  bool IsReady() override { return m_IsLoaded; }
  void SetUp() override;

 private:
  const Box& box() const { return kBox[m_Box]; }
  void Load(std::function<void()> then);
  void Reload();  // while nothing can be touched
  void ShowList();
  void FillRow(LetterRow& row, int index);
  void Put(const Letters& letters, int offset);
  void Update(const Letters& letters);
  void OnClickRead(const Letter& letter);
  void OnClickTake(const Letter& letter);
  void OnTaken(const Answer& answer);

  std::shared_ptr<Mail> m_Mail = std::make_shared<Mail>(m_Game.tables);
  app::PagingRequest<Letters, Sort, const Box*> m_Pages{m_Mail};
  std::vector<std::optional<Letter>> m_Letters;  // none where the page has not come
  bool m_IsLoaded = false;
};

void AddInboxScreens(state::Game& game);

}  // namespace screens
