#pragma once

#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "screens/inbox/letter.h"
#include "ui/items/reward_icon.h"

namespace screens {

// A row of the inbox. A tap on it opens the letter, its button takes the gift.
class LetterRow : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<ui::RewardIcon> m_Gift{"m_Gift"};
  engine::Wired<engine::Object> m_Content{"m_Content"}, m_NewMark{"m_NewMark"};
  engine::Wired<engine::Image> m_Mark{"m_Mark"};  // shown if there is no gift
  engine::Wired<engine::Text> m_TextTitle{"m_TextTitle"}, m_TextDetail{"m_TextDetail"},
      m_TextDate{"m_TextDate"}, m_TextCount{"m_TextCount"}, m_TextTake{"m_TextTake"};
  engine::Wired<engine::Button> m_ButtonRead{"m_ButtonRead"}, m_ButtonTake{"m_ButtonTake"};

  void Setup(const Letter& letter);
  void Clear() { m_Content->SetActive(false); }  // empties the row until its letter is loaded

  std::function<void()> onRead, onTake;
};

inline constexpr float kLetterRowHeight = 132;
void BuildLetterRow(engine::Object& row);

}  // namespace screens
