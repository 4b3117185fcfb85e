#pragma once

#include "ui/dialogs/dialog_template.h"
#include "ui/widgets/running_number.h"

namespace ui {

// Shows how many walk stones the player has, the price, and how many will be left. Every window that asks for
// walk stones contains it.
class WalkStoneBill : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<RunningNumber> m_CurrentWalkStoneText{"m_CurrentWalkStoneText"}, m_CostValue{"m_CostValue"},
      m_RestText{"m_RestText"};
  engine::Wired<engine::Text> m_RestCaption{"m_RestCaption"};

  void Show(std::int64_t walkStone, std::int64_t cost);
};

WalkStoneBill& AddWalkStoneBill(DialogFrame& frame);

// Marks the number on a button as a price in walk stones.
void AddStoneBefore(engine::Text& price);

}  // namespace ui
