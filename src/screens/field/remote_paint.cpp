#include "screens/field/remote_paint.h"

#include "field/city/city_block_manager.h"
#include "field/city/city_block_taps.h"
#include "save/user_data.h"
#include "state/game/game_work.h"
#include "state/game/game_work_updater.h"
#include "state/game/session/game_constants.h"
#include "state/game/session/walking_points.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/field_messages.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"

namespace App::Sequence {

using Field::Maps::CityBlockManager;
using UI::ClientText;
using UI::UseWalkStoneDialog;
using Work::GameWork;

namespace {

// Until there is a shop.
void ShowNoShop() {
  UI::MessageBox::Show(ClientText("GEM_SHOP_SERVICE_END"), ClientText("SYSTEM_DIALOG_INFORMATION"));
}

void Charge(int count, std::function<void()> onSuccess) {
  Work::GameWorkUpdater::ChargeWalkingPoints(count, std::move(onSuccess), [](auto) {
    UI::MessageBox::Show(ClientText("ERROR_QMPCHARGE_FAILED"), ClientText("ERROR_QMPCHARGE_FAILED_TITLE"),
                         UI::MessageBox::WARNING_PARAMETER);
  });
}

// The map may have gone while the player or the server was thinking.
void Paint(const std::string& blockId, const glm::vec3& position) {
  if (auto* city = CityBlockManager::instance()) city->taps().RemoteState(blockId, position);
}

void PaintOrOffer(const std::string& blockId, const glm::vec3& position) {
  const auto* city = CityBlockManager::instance();
  if (city == nullptr) return;
  const bool enough =
      GameWork::instance()->walkingPoints().current() >= city->taps().GetRemoteRequiredWalkingPoints(blockId);
  enough ? Paint(blockId, position) : OfferPointsFor(blockId, position);
}

}  // namespace

void PaintFromAfar(const std::string& blockId, const glm::vec3& position) {
  const int limit = Work::UserData::instance().remoteModeQmpLimit;
  const bool asks =
      limit >= 0 && CityBlockManager::instance()->taps().GetRemoteRequiredWalkingPoints(blockId) >= limit;
  if (!asks) return PaintOrOffer(blockId, position);
  UI::RemoteLimitCautionDialog::Show([=] { PaintOrOffer(blockId, position); }, nullptr);
}

void OfferPointsFor(const std::string& blockId, const glm::vec3& position) {
  const CityBlockManager& city = *CityBlockManager::instance();
  const GameWork& game = *GameWork::instance();
  // The server may know of fewer points than the client.
  const int charges = std::max(city.taps().GetRemoteRequiredChargeCount(blockId), 1);
  const auto chargeAndPaint = [=](int count) {
    return [=] { Charge(count, [=] { Paint(blockId, position); }); };
  };
  UseWalkStoneDialog::Show(
      {.mode = UseWalkStoneDialog::Mode::RemoteWalkingPoints,
       .requiredWalkStone = std::int64_t(charges) * game.constants().walkingPointsChargeWalkStone,
       .onClickUse = chargeAndPaint(1),
       .onClickBuy = ShowNoShop,
       .chargePoints = static_cast<std::int32_t>(game.walkingPoints().max() * charges),
       .requiredPoints = city.taps().GetRemoteRequiredWalkingPoints(blockId),
       .requiredChargeCount = charges,
       .onClickUseAll = chargeAndPaint(charges)});
}

void OfferCharge() {
  const GameWork& game = *GameWork::instance();
  UseWalkStoneDialog::Show({.mode = UseWalkStoneDialog::Mode::WalkingPoints,
                            .requiredWalkStone = game.constants().walkingPointsChargeWalkStone,
                            .onClickUse = [] { Charge(1, nullptr); },
                            .onClickBuy = ShowNoShop,
                            .chargePoints = static_cast<std::int32_t>(game.walkingPoints().max())});
}

}  // namespace App::Sequence
