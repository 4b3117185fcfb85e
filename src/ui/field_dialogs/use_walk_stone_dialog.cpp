#include "ui/field_dialogs/use_walk_stone_dialog.h"

#include <fmt/format.h>

#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "network/services/resource.h"
#include "state/game/session/game_constants.h"
#include "state/game/session/notes.h"
#include "state/game/session/walking_points.h"
#include "state/game/session/wallet.h"
#include "ui/items/item_use.h"
#include "ui/text/text_tag.h"

namespace ui {

using framework::GroupDigits;

void UseWalkStoneDialog::Show(Parameter parameter) {
  const auto left = parameter.onClickCancel;
  WhenSettled(
      network::services::kPurse,
      [parameter = std::move(parameter)] {
        if (auto* window = Request<UseWalkStoneDialog>()) window->Setup(parameter);
      },
      left);
}

void UseWalkStoneDialog::Setup(Parameter parameter) {
  m_Parameter = std::move(parameter);
  m_WalkStone = m_Work.wallet().walkStone();
  const bool isFree = m_Parameter.mode == Mode::RangePaint && m_Parameter.requiredWalkStone <= 0;
  m_FreeBase->SetActive(isFree);
  m_CostBase->object().SetActive(!isFree);
  m_AllAtOnceRow->SetActive(HasSeveralCharges());
  m_AllAtOnceText->SetText(TextTag::ReplaceValue(ClientText("REMOTE_MODE_SHORT_BUTTON_ALL_AT_ONCE_CHARGE"),
                                                 std::to_string(m_Parameter.requiredChargeCount)));
  Turn(false, false);
  ShowButtons(false);
  Open();
}

// Whoever taps block after block must not spend stones with the next tap.
void UseWalkStoneDialog::OnOpened() {
  if (m_Parameter.mode != Mode::RemoteWalkingPoints) return ShowButtons(true);
  Run(framework::CallAfterSeconds(.3f, [this] { ShowButtons(true); }));
}

void UseWalkStoneDialog::Turn(bool all, bool buys) {
  m_All = all;
  m_Buys = buys;
  ShowMarkedUp(*m_MessageText, buys ? ClientText("ERROR_GEM_SHOP_SHORTAGE_GEM") : Message());
  m_CostBase->Show(m_WalkStone, price());
  ShowButtons(true);
}

void UseWalkStoneDialog::ShowButtons(bool isReady) {
  m_UseButton->SetActive(isReady && !m_Buys);
  m_BuyButton->SetActive(isReady && m_Buys);
  m_AllAtOnceButton->SetActive(isReady && !m_Buys && !m_All);
}

bool UseWalkStoneDialog::HasSeveralCharges() const {
  return m_Parameter.mode == Mode::RemoteWalkingPoints &&
         m_Work.constants().walkingPointsChargeWalkStone < m_Parameter.requiredWalkStone;
}

std::int64_t UseWalkStoneDialog::price() const {
  const bool isOneCharge = m_Parameter.mode == Mode::RemoteWalkingPoints && !m_All;
  return isOneCharge ? m_Work.constants().walkingPointsChargeWalkStone : m_Parameter.requiredWalkStone;
}

std::string UseWalkStoneDialog::Message() const {
  const auto say = [](const char* id, auto... values) {
    return TextTag::ReplaceValue(ClientText(id), fmt::to_string(values)...);
  };
  switch (m_Parameter.mode) {
    case Mode::RangePaint:
      return say(m_Parameter.requiredWalkStone > 0 ? "WOW_USE_GEM" : "WOW_USE",
                 m_Work.constants().rangePaintRate);
    case Mode::CircleExpansion:
      return say("CIRCLE_EXPANSION_USE_GEM", m_Work.constants().circleExpansionRangeRate,
                 m_Work.constants().circleExpansionMinutes / 60.);
    case Mode::WalkingPoints:
      return say("QMPCHARGE_CHARGE_QMP_USE_GEM", GroupDigits(m_Parameter.chargePoints));
    case Mode::RemoteWalkingPoints:
      return say("REMOTE_MODE_SHORT_QMP_USE_GEM", price(),
                 GroupDigits(m_All ? m_Parameter.chargePoints : m_Work.walkingPoints().max()),
                 GroupDigits(m_Parameter.requiredPoints));
    case Mode::RandomPaint:
      return say("GACHA_ALL_USE_GEM");
    case Mode::BuyNotes:
      return say("BUY_NOTES_USE_GEM", m_Parameter.addingNotesCount, m_Work.notes().remainCount());
    case Mode::BuyItems:
      return TextTag::ReplaceValue(ClientText("GEM_SHOP_EXCHANGE_ITEM"), m_Parameter.productName,
                                   GroupDigits(price()));
  }
  return "";
}

void UseWalkStoneDialog::OnClickUse() {
  if (m_WalkStone < price()) return Turn(m_All, true);
  Answer(m_All ? m_Parameter.onClickUseAll : m_Parameter.onClickUse);
}

void UseWalkStoneDialog::OnClickCancel() {
  if (m_Buys) return Turn(m_All, false);
  if (m_All) return Turn(false, false);
  Answer(m_Parameter.onClickCancel);
}

}  // namespace ui
