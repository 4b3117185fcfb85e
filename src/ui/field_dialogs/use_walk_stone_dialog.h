#pragma once

#include "state/game/game_work.h"
#include "ui/field_dialogs/field_dialog.h"
#include "ui/field_dialogs/walk_stone_bill.h"

namespace ui {

// Asks before walk stones are spent. If there are too few, it offers to buy some:
//   use ── all at once ──▶ use all
//    │  too few              │  too few
//    ▼                       ▼
//   buy                     buy
// Cancel goes one step back; on the page "use", it closes the window.
class UseWalkStoneDialog : public FieldDialog {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("UseWalkStoneDialog", true);

  enum class Mode {
    RangePaint,
    CircleExpansion,
    WalkingPoints,
    RemoteWalkingPoints,
    RandomPaint,
    BuyNotes,
    BuyItems
  };
  struct Parameter {
    Mode mode;
    std::int64_t requiredWalkStone = 0;  // price of the whole purchase
    OnClick onClickUse{}, onClickBuy{}, onClickCancel{};
    std::int32_t chargePoints = 0;  // walking points that the player gets for the stones
    // For RemoteWalkingPoints: the cost of the block, and the number of charges that cover it. The player can
    // buy one charge or all.
    std::int32_t requiredPoints = 0, requiredChargeCount = 0;
    OnClick onClickUseAll{};
    std::int32_t addingNotesCount = 0;     // number of notes to buy; only for BuyNotes
    std::string productName{};             // only for BuyItems
    std::optional<std::int64_t> blocks{};  // number of blocks that RangePaint would paint, if it is known
  };
  static void Show(Parameter parameter);

  // -- Parts of the template
  engine::Wired<engine::Text> m_MessageText{"m_MessageText"}, m_AllAtOnceText{"m_AllAtOnceText"};
  engine::Wired<engine::Object> m_UseButton{"m_UseButton"}, m_BuyButton{"m_BuyButton"},
      m_AllAtOnceRow{"m_AllAtOnceRow"}, m_AllAtOnceButton{"m_AllAtOnceButton"}, m_FreeBase{"m_FreeBase"};
  engine::Wired<WalkStoneBill> m_CostBase{"m_CostBase"};
  void OnClickUse();
  void OnClickAllAtOnce() { Turn(true, false); }
  void OnClickBuy() { Answer(offer_.onClickBuy); }
  void OnClickCancel();

  explicit UseWalkStoneDialog(const state::GameWork& work) : FieldDialog(kKind), work_(work) {}

 private:
  void Setup(Parameter parameter);
  void Turn(bool all, bool buys);
  bool HasSeveralCharges() const;
  std::int64_t price() const;
  std::string Message() const;
  void OnBackKey() override { OnClickCancel(); }

  const state::GameWork& work_;
  Parameter offer_;
  std::int64_t walkStone_ = 0;       // number of stones when the window opened
  bool all_ = false, buys_ = false;  // whether the page buys all charges, or offers to buy stones
};

}  // namespace ui
