#pragma once

#include "ui/dialogs/dialog_template.h"
#include "ui/widgets/running_number.h"

namespace ui {

// What the player has, what is to be spent, and what is left then: a part of every window that asks for walk
// stones.
class WalkStoneBill : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<RunningNumber> m_CurrentWalkStoneText{"m_CurrentWalkStoneText"}, m_CostValue{"m_CostValue"},
      m_RestText{"m_RestText"};
  engine::Wired<engine::Text> m_RestCaption{"m_RestCaption"};

  void Show(std::int64_t walkStone, std::int64_t cost);
};

WalkStoneBill& AddWalkStoneBill(DialogFrame& frame);

// Shows that the number on a button is a price in walk stones.
void AddStoneBefore(engine::Text& price);

}  // namespace ui
