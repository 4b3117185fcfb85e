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
  offer_ = std::move(parameter);
  walkStone_ = work_.wallet().walkStone();
  const bool isFree = offer_.mode == Mode::RangePaint && offer_.requiredWalkStone <= 0;
  m_FreeBase->SetActive(isFree);
  m_CostBase->object().SetActive(!isFree);
  m_AllAtOnceRow->SetActive(HasSeveralCharges());
  m_AllAtOnceText->SetText(TextTag::ReplaceValue(ClientText("REMOTE_MODE_SHORT_BUTTON_ALL_AT_ONCE_CHARGE"),
                                                 std::to_string(offer_.requiredChargeCount)));
  Turn(false, false);
  Open();
}

void UseWalkStoneDialog::Turn(bool all, bool buys) {
  all_ = all;
  buys_ = buys;
  ShowMarkedUp(*m_MessageText, buys ? ClientText("ERROR_GEM_SHOP_SHORTAGE_GEM") : Message());
  m_CostBase->Show(walkStone_, price());
  m_UseButton->SetActive(!buys);
  m_BuyButton->SetActive(buys);
  m_AllAtOnceButton->SetActive(!buys && !all);
}

bool UseWalkStoneDialog::HasSeveralCharges() const {
  return offer_.mode == Mode::RemoteWalkingPoints &&
         work_.constants().walkingPointsChargeWalkStone < offer_.requiredWalkStone;
}

std::int64_t UseWalkStoneDialog::price() const {
  const bool isOneCharge = offer_.mode == Mode::RemoteWalkingPoints && !all_;
  return isOneCharge ? work_.constants().walkingPointsChargeWalkStone : offer_.requiredWalkStone;
}

std::string UseWalkStoneDialog::Message() const {
  const auto say = [](const char* id, auto... values) {
    return TextTag::ReplaceValue(ClientText(id), fmt::to_string(values)...);
  };
  switch (offer_.mode) {
    case Mode::RangePaint:
      return say(offer_.requiredWalkStone > 0 ? "WOW_USE_GEM" : "WOW_USE", work_.constants().rangePaintRate) +
             (offer_.blocks ? "\n" + say("WOW_BLOCKS", GroupDigits(*offer_.blocks)) : "");
    case Mode::CircleExpansion:
      return say("CIRCLE_EXPANSION_USE_GEM", work_.constants().circleExpansionRangeRate,
                 work_.constants().circleExpansionMinutes / 60.);
    case Mode::WalkingPoints:
      return say("QMPCHARGE_CHARGE_QMP_USE_GEM", GroupDigits(offer_.chargePoints));
    case Mode::RemoteWalkingPoints:
      return say("REMOTE_MODE_SHORT_QMP_USE_GEM", GroupDigits(price()),
                 GroupDigits(all_ ? offer_.chargePoints : work_.walkingPoints().max()),
                 GroupDigits(offer_.requiredPoints));
    case Mode::RandomPaint:
      return say("GACHA_ALL_USE_GEM");
    case Mode::BuyNotes:
      return say("BUY_NOTES_USE_GEM", offer_.addingNotesCount, GroupDigits(work_.notes().remainCount()));
    case Mode::BuyItems:
      return TextTag::ReplaceValue(ClientText("GEM_SHOP_EXCHANGE_ITEM"), offer_.productName,
                                   GroupDigits(price()));
  }
  return "";
}

void UseWalkStoneDialog::OnClickUse() {
  if (walkStone_ < price()) return Turn(all_, true);
  Answer(all_ ? offer_.onClickUseAll : offer_.onClickUse);
}

void UseWalkStoneDialog::OnClickCancel() {
  if (buys_) return Turn(all_, false);
  if (all_) return Turn(false, false);
  Answer(offer_.onClickCancel);
}

}  // namespace ui
