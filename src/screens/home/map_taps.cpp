#include "screens/home/map_taps.h"

#include <algorithm>

#include "app/sound/sound_manager.h"
#include "engine/canvas/event_system.h"
#include "engine/render/camera.h"
#include "engine/scene/now.h"
#include "field/blocks/city_block.h"
#include "field/camera/camera_controller.h"
#include "field/camera/cross_fade_camera.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_taps.h"
#include "field/city/city_block_visits.h"
#include "field/effects/effect_manager.h"
#include "field/entities/things/criterion_box_manager.h"
#include "field/entities/things/minimum_mark_object_manager.h"
#include "field/entities/things/spot_object_manager.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/entities/works/spot_text.h"
#include "field/loading/zoom_level_observer.h"
#include "field/player/character_object_manager.h"
#include "field/regions/region_block_manager.h"
#include "field/world/map.h"
#include "field/world/world_ground.h"
#include "masterdata/tables/blocks.h"
#include "masterdata/tables/players.h"
#include "network/services/resource.h"
#include "save/player_save.h"
#include "save/settings.h"
#include "screens/destinations/spot_detail.h"
#include "screens/home/home_camera.h"
#include "screens/home/walk_on_map.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/circle.h"
#include "state/game/session/game_constants.h"
#include "state/game/session/harvest_of_day.h"
#include "state/game/session/home_state.h"
#include "state/game/session/walking_points.h"
#include "ui/dialogs/client_text.h"
#include "ui/field_dialogs/field_messages.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"
#include "ui/items/item_use.h"
#include "ui/logs/information_log_manager.h"
#include "ui/roots/waiting.h"
#include "ui/text/date_words.h"
#include "ui/text/text_tag.h"

namespace screens {

using namespace field;
using engine::EventSystem;
using framework::WhileAlive;
using ui::ClientText;
using ui::UseWalkStoneDialog;
using ui::TextTag::ReplaceValue;

namespace {

constexpr float kWideTap = 15;        // from this radius, a tap has the sound of several blocks
constexpr float kTapCircle = 30;      // radius of the effect at its original size
constexpr float kGroundTapReach = 5;  // distance from a tap between blocks to the block that was meant
constexpr double kRead = 3;           // seconds to read a notice

bool IsOf(const CityBlock& block, masterdata::BlockFixtureType type) {
  return block.GetFixture() != nullptr && block.GetFixture()->type == static_cast<int>(type);
}

// Whether a tap can change the block. A painted one changes only if it can be harvested or tapped.
bool IsOpenToTaps(const CityBlock& block, bool isHarvestOver) {
  return !block.painted() || (block.isHarvestable() && !isHarvestOver) ||
         IsOf(block, masterdata::BlockFixtureType::Tappable);
}

}  // namespace

bool MapTaps::MayClick() const {
  return map_.rig->gestures().MayClick() && !object().Get<WalkOnMap>()->isShowing();
}

void MapTaps::OnStart() {
  CityBlockManager& city = *map_.city;
  city.onPointerClick.Add(*this, [this](const std::string& blockId, const glm::vec3& position) {
    OnClickCityBlock(blockId, position);
  });
  map_.ground->AddListener(*this, [this](const glm::vec3& position) {
    using VisualLevel = ZoomLevelObserver::VisualLevel;
    if (map_.levels->visualLevel() > VisualLevel::BlocksObject2d) return;  // no block is visible
    OnClickCityBlock(map_.city->taps().GetBlockIdOfTap(position, kGroundTapReach), position);
  });
  map_.marks->AddListenerOfPointerClick(*this, [this](const std::string& blockId) {
    if (const auto* block = map_.city->GetBlock(blockId)) OnClickCityBlock(blockId, block->position());
  });
  map_.spotObjects->AddListenerOfPointerClick(*this,
                                              [this](const std::string& spotId) { OnClickSpot(spotId); });
  for (const auto& regions : map_.regions) {
    regions->onPointerClick.Add(*this, [this](const std::string&, const glm::vec3& position) {
      // Ignores taps while the camera moves down to the street, because they would lead to another street.
      const bool stays = map_.rig->zoom().zoomLevelIndex() <= HomeCamera::kBlocksZoomLevel;
      if (MayClick() && stays && !screen_->isBusy()) map_.rig->target().SetRootAmount(position, true);
    });
  }
}

void MapTaps::OnUpdate() {
  // A tap counts as recent until the server has answered it.
  const auto* tapped = map_.city->GetBlock(tapped_);
  if (tapped != nullptr && tapped->connecting()) tappedAt_ = engine::GameTime();
  OfferRefused();
}

// Offers walking points after the server has refused a paint, which may happen while another screen or a
// window is open.
void MapTaps::OfferRefused() {
  auto& shortage = game_.work.home().remoteShortagePointInformation;
  if (shortage.uniqId.empty() || screen_->isBusy() || !screen_->m_Home->isOpen() || ui::Dialog::IsAnyOpen())
    return;
  const FieldMode mode = screen_->fieldMode();
  if (mode != FieldMode::Normal && mode != FieldMode::Remote) return;
  const std::string blockId = std::exchange(shortage, {}).uniqId;
  const auto* block = map_.city->GetBlock(blockId);
  if (block == nullptr) return;
  screen_->SetFieldMode(FieldMode::Remote);  // the block can be painted in this mode once there are points
  OfferPointsFor(blockId, block->position());
}

void MapTaps::OnClickCityBlock(const std::string& tapped, const glm::vec3& position) {
  if (!MayClick() || screen_->isBusy() || !screen_->m_Home->isOpen()) return;
  // A price may be larger than its block. Whoever taps it means that block.
  const glm::vec2 place(engine::Camera::Main()->WorldToScreen(position));
  const std::string priced = screen_->m_Home->m_RemotePrices->BlockAt(place);
  const std::string& blockId = priced.empty() ? tapped : priced;
  const FieldMode mode = screen_->fieldMode();
  // Once a block is bought, its price no longer covers its neighbour, which the second tap of a double tap
  // wasn't meant for.
  if (mode == FieldMode::Remote && EventSystem::Current().isDoubleTap() && blockId != tapped_) return;
  if (mode == FieldMode::Normal) Tap(blockId, position);
  if (mode == FieldMode::Remote) TapOrRemote(blockId, position);
  if (IsTappedAgain(blockId)) return;
  tapped_ = blockId;
  tappedAt_ = engine::GameTime();
}

bool MapTaps::IsTappedAgain(const std::string& blockId) const {
  return blockId == tapped_ && engine::GameTime() - tappedAt_ < kRead;
}

void MapTaps::Tap(const std::string& blockId, const glm::vec3& position) {
  auto& taps = map_.city->taps();
  const float radius = game_.work.playerWork()->tapCircleRadius();
  const auto ids = taps.GetBlockIdListOfTap(position, radius);
  const auto isOpen = [this](const std::string& id) {
    return IsOpenToTaps(*map_.city->GetBlock(id), game_.work.harvest().isOver());
  };
  if (std::ranges::none_of(ids, isOpen)) Explain(blockId);
  if (std::ranges::any_of(ids, [this](const std::string& id) { return ExplainsChest(id); })) return;
  if (!ids.empty()) taps.Tap(ids, position, blockId);
  map_.effects->CreateEffectOneShot("TapCircle",
                                    {.position = position, .scale = glm::vec3(radius / kTapCircle)});
  if (radius >= kWideTap) app::SoundManager::instance().Play("SE_OPEN_BLOCK_MULTI", position);
}

// Explains what is on a block, and how to open it. A second tap explains nothing: the player has just read
// it, or has seen the block open.
void MapTaps::Explain(const std::string& blockId) {
  using Log = ui::InformationLogManager;
  const auto* block = map_.city->GetBlock(blockId);
  const auto* figure = PlayerFigure(map_);
  auto* log = Log::instance();
  if (block == nullptr || !block->canCommunicate() || figure == nullptr || log == nullptr) return;
  if (IsTappedAgain(blockId)) return;
  const bool isField = IsOf(*block, masterdata::BlockFixtureType::HarvestField);
  std::string text;
  int icon = Log::PaintPercent;
  if (map_.hiddenBoxes->HasBox(blockId)) {
    const std::string way = DistanceText(glm::distance(figure->position(), block->position()));
    text = ReplaceValue(ClientText("LOG_BOX_WAITS"), way);
    icon = Log::TreasureBoxSlot;
  } else if (isField && !game_.work.playerWork()->harvestEnabled()) {
    const auto rank = game_.tables.playerRankDictionary().First([](const auto& row) { return row.harvest; });
    if (rank == nullptr) return;
    text = ReplaceValue(ClientText("LOG_HARVEST_LOCKED"), std::to_string(rank->rank));
    icon = Log::WalkStone;
  } else if (block->isHarvestable() && game_.work.harvest().isOver()) {
    text = ui::WordsOfToday("LOG_HARVEST_OVER");
    icon = Log::WalkStone;
  } else if (isField && !block->isHarvestable()) {  // a ripe field has the same text as any painted block
    text = ClientText(block->visited() ? "LOG_FIELD_GROWS" : "LOG_FIELD_FAR");
  } else if (block->painted()) {
    text = ClientText("LOG_BLOCK_PAINTED");
  } else {
    text = ClientText("LOG_BLOCK_FAR");
  }
  const double now = engine::GameTime();
  if (text == explained_ && now - explainedAt_ < kRead) return;
  explained_ = text;
  explainedAt_ = now;
  log->AddMessage(text, icon);
}

// Before the first tap that opens a chest, says that a walk would bring more. Returns whether it does.
bool MapTaps::ExplainsChest(const std::string& blockId) {
  return map_.hiddenBoxes->HasBox(blockId) &&
         screen_->ExplainOnce(HomeScreen::Topic::Chests, ClientText("HOME_CHEST_MESSAGE"));
}

// ---- From afar

void MapTaps::TapOrRemote(const std::string& blockId, const glm::vec3& position) {
  if (blockId.empty()) return;
  const CityBlockManager& city = *map_.city;
  const auto* character = PlayerFigure(map_);
  const bool isNear = character != nullptr &&
                      city.visits().Overlaps(blockId, character->position(), game_.work.circle().radius());
  if (city.taps().IsVisited(blockId, isNear)) {
    if (!ExplainsChest(blockId)) city.taps().VisitedState(blockId, position);
  } else if (city.taps().IsRemoteTapTarget(blockId)) {
    TapRemote(blockId, position);
  } else {
    Explain(blockId);
  }
}

// Paints a block remotely. Nothing may be bought without a visible price: if there is no room for it, the map
// first moves to the block.
void MapTaps::TapRemote(const std::string& blockId, const glm::vec3& position) {
  if (!screen_->m_Home->m_RemotePrices->IsShownOn(blockId))
    return map_.rig->target().GlideTo(map_.city->GetBlock(blockId)->position());
  if (ExplainsChest(blockId)) return;
  const int limit = game_.save.settings.remoteWalkingPointLimit;
  const int price = map_.city->taps().GetRemoteRequiredWalkingPoints(blockId);
  if (limit < 0 || price < limit) return PaintOrOffer(blockId, position);
  ui::RemoteLimitCautionDialog::Show(price,
                                     WhileAlive(*this, [this, busy = screen_->Hold(), blockId,
                                                        position] { PaintOrOffer(blockId, position); }),
                                     nullptr);
}

void MapTaps::PaintOrOffer(const std::string& blockId, const glm::vec3& position) {
  const auto isEnough = [=, this] {
    const int price = map_.city->taps().GetRemoteRequiredWalkingPoints(blockId);
    return game_.work.walkingPoints().current() >= price;
  };
  const auto go = WhileAlive(*this, [=, this] {
    if (isEnough()) return map_.city->taps().RemoteState(blockId, position);
    OfferPointsFor(blockId, position);
  });
  if (isEnough()) return go();
  ui::WhenSettled(network::services::kPurse, go);  // a running purchase may bring the missing points
}

void MapTaps::OfferPointsFor(const std::string& blockId, const glm::vec3& position) {
  const auto& taps = map_.city->taps();
  // Offers at least one charge, because the server may count fewer points than the client.
  const int charges = std::max(taps.GetRemoteRequiredChargeCount(blockId), 1);
  const Busy busy = screen_->Hold();
  const auto chargeAndPaint = [&](int count) {
    return WhileAlive(*this, [this, busy, count, blockId, position] {
      Charge(count, [&map = map_, blockId, position] {
        if (map.city) map.city->taps().RemoteState(blockId, position);
      });
    });
  };
  UseWalkStoneDialog::Show(
      {.mode = UseWalkStoneDialog::Mode::RemoteWalkingPoints,
       .requiredWalkStone = std::int64_t(charges) * game_.work.constants().walkingPointsChargeWalkStone,
       .onClickUse = chargeAndPaint(1),
       .onClickBuy = WhileAlive(*screen_, [this] { screen_->ShowShop(); }),
       .chargePoints = static_cast<std::int32_t>(game_.work.walkingPoints().max() * charges),
       .requiredPoints = taps.GetRemoteRequiredWalkingPoints(blockId),
       .requiredChargeCount = charges,
       .onClickUseAll = chargeAndPaint(charges)});
}

void MapTaps::OfferCharge() {
  UseWalkStoneDialog::Show(
      {.mode = UseWalkStoneDialog::Mode::WalkingPoints,
       .requiredWalkStone = game_.work.constants().walkingPointsChargeWalkStone,
       .onClickUse = WhileAlive(*this, [this, busy = screen_->Hold()] { Charge(1, nullptr); }),
       .onClickBuy = WhileAlive(*screen_, [this] { screen_->ShowShop(); }),
       .chargePoints = static_cast<std::int32_t>(game_.work.walkingPoints().max())});
}

void MapTaps::Charge(int count, std::function<void()> onSuccess) {
  screen_->Buy("qmp_charge", count, "ERROR_QMPCHARGE_FAILED",
               [onSuccess = std::move(onSuccess)] { framework::Call(onSuccess); });
}

// ---- Spots

void MapTaps::OnClickSpot(const std::string& spotId) {
  if (!MayClick() || screen_->isBusy() || screen_->fieldMode() == FieldMode::Remote) return;
  Run(GoToSpot(spotId));
}

engine::Steps MapTaps::GoToSpot(std::string spotId) {
  using VisualLevel = ZoomLevelObserver::VisualLevel;
  constexpr int kFarthest = 6, kNear = 7, kMostSeconds = 15;
  const ui::Waiting waiting(screen_->Hold());
  const SpotWork* spot = map_.spots->GetSpotWork(spotId);
  if (spot == nullptr) co_return;
  const engine::GeoPoint location = spot->location;
  map_.crossFade->Hold();
  co_await engine::NextFrame{};
  CameraController& camera = *map_.rig;
  camera.BackupCamera();
  const int zoomLevelIndex = camera.zoom().zoomLevelIndex();
  const float idealAmountZ = camera.zoom().idealAmountZ();
  if (map_.levels->visualLevel() != VisualLevel::BlocksObject3d) {
    if (zoomLevelIndex <= kFarthest) camera.zoom().SetZoomLevelIndex(kNear);
    map_.levels->SetVisualLevel(VisualLevel::BlocksObject3d);
  }
  screen_->camera().Stage(location, std::nullopt);
  for (int second = 0; second < kMostSeconds && !waiting.isLeft; ++second) {
    if (map_.spotObjects->Get(spotId) != nullptr) {
      screen_->Visit(SpotDetail{.spot = spotId, .camera = {{zoomLevelIndex, idealAmountZ}}});
      co_return;
    }
    co_await engine::Seconds{1};
  }
  screen_->camera().EndStaging();
}

}  // namespace screens
