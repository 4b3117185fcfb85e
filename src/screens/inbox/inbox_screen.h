#pragma once

#include "screens/inbox/letter_row.h"
#include "screens/inbox/mail.h"
#include "screens/kit/server_list.h"
#include "state/game/game.h"

namespace field {
struct Map;
}

namespace screens {

// Shows the player's messages and presents on two tabs. There are two such screens, which differ in the tab
// that is shown first.
class InboxScreen : public Screen {
 public:
  InboxScreen(state::Game& game, const field::Map& map);

  // -- Parts of the template
  struct Tab {
    engine::Ref<engine::Toggle> toggle;
    engine::Ref<engine::Text> badge;
  };
  std::vector<Tab> m_Tabs;
  engine::Wired<ui::ListView> m_List{"m_List"};
  engine::Wired<engine::Text> m_TextCount{"m_TextCount"}, m_TextSort{"m_TextSort"};
  engine::Wired<engine::Button> m_ButtonSort{"m_ButtonSort"}, m_ButtonTakeAll{"m_ButtonTakeAll"};
  int m_Box = 0;  // the tab that is shown first
  void OnClickTab(int box);
  void OnClickSort();
  void OnClickTakeAll();

  void Bootstrap(std::any& parameters, bool forward) override;

 protected:
  bool IsReady() override;
  void SetUp() override;
  void ShowState() override;

 private:
  using List = ServerList<Letter, Sort, const Box*>;

  const Box& box() const { return *letters_.question().filter; }
  List::Question QuestionOf(const Box& box) const;
  int SortIndex() const;  // index of the selected sort order
  void ShowCounts(int messages, int presents);
  void ShowLine();
  void FillRow(LetterRow& row, const Letter* letter);
  void OnClickRead(const Letter& letter);
  void Take(const Letters& letters, bool isAll);

  List letters_;
  bool isCounted_ = false;
};

void AddInboxScreens(state::Game& game, const field::Map& map);

}  // namespace screens
