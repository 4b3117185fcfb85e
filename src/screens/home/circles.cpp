#include "screens/home/circles.h"

#include "app/boot/lost_position.h"
#include "app/sound/sound_manager.h"
#include "engine/render/camera.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_visits.h"
#include "field/player/character_object_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/clock/time_manager.h"
#include "framework/connection/connection_manager.h"
#include "framework/location/gps_manager.h"
#include "framework/maths/map_math.h"
#include "framework/text/numbers.h"
#include "network/services/blocks.h"
#include "save/player_save.h"
#include "save/settings.h"
#include "screens/home/home_camera.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/circle.h"
#include "state/game/session/game_constants.h"
#include "state/game/session/range_paint.h"
#include "ui/dialogs/client_text.h"
#include "ui/field_dialogs/field_messages.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"
#include "ui/logs/acquisition_log_manager.h"
#include "ui/logs/information_log_manager.h"
#include "ui/text/text_tag.h"

namespace screens {

using field::CameraController;
using field::CityBlockManager;
using framework::GPSManager;
using framework::WhileAlive;
using ui::SoundSetting;
using ui::UseWalkStoneDialog;

namespace {

// Whether the game may use the player's position. Without it, the buttons do nothing.
bool HasPosition() { return GPSManager::instance()->isPermissionGranted(); }

// Zooms out until a circle of this radius around the player is completely visible. Zooms in again when the
// returned handle is released.
std::shared_ptr<void> ShowWhole(const field::Map& map, float radius) {
  field::CameraZoom& zoom = map.rig->zoom();
  const float before = zoom.idealAmountZ(),
              whole = -field::DistanceToSee(glm::vec2(2 * radius), engine::Camera::Main()->aspectRatio());
  if (before <= whole) return nullptr;
  zoom.SetIdealAmountZ(whole);
  return {nullptr, [&map, before, whole](void*) {
            // Doesn't zoom in if the player has zoomed in the meantime.
            if (map.rig && map.rig->zoom().idealAmountZ() == whole) map.rig->zoom().SetIdealAmountZ(before);
          }};
}

}  // namespace

// ---- Painting the area around the player

void Circles::OnClickRangePaint() {
  if (!HasPosition()) return;
  if (!GPSManager::instance()->isInitialized())  // the player may be elsewhere by now
    return ui::FieldMessageDialog::Show(ui::ClientText(app::LostPosition::ReasonId()),
                                        [busy = screen_->Hold()] {});
  const auto offerAnyway = WhileAlive(*this, [this] { OfferRangePaint(std::nullopt); });
  if (framework::ConnectionManager::instance()->isCut()) return offerAnyway();
  std::make_shared<network::services::Block::StatesRangePaint>()->Get(
      screen_->Request({.onLeft = offerAnyway}).Answer([this](const auto& offer) {
        OfferRangePaint(offer);
      }));
}

// Without a connection, there is no offer of the server. The player can still use the range paint.
void Circles::OfferRangePaint(const std::optional<network::records::Block::RangePaintOffer>& offer) {
  if (offer && offer->useful == 0)
    return ui::RangePaintCautionDialog::Show(ui::RangePaintCautionDialog::Mode::NoVisit,
                                             [busy = screen_->Hold()] {});
  const bool isReady = game_.work.rangePaint().readyAt() <= framework::TimeManager::instance()->GetUnixTime();
  const Use use{isReady ? UseType::Wow : UseType::WalkStone, offer};
  const float circle = game_.work.circle().radius();
  UseWalkStoneDialog::Show({.mode = UseWalkStoneDialog::Mode::RangePaint,
                            .requiredWalkStone = isReady ? 0 : game_.work.constants().rangePaintWalkStone,
                            .onClickUse = WhileAlive(*this,
                                                     [this, use, circle, busy = screen_->Hold()] {
                                                       if (HasLeft(use, circle)) return OnClickRangePaint();
                                                       Run(UseRangePaint(use, circle, busy));
                                                     }),
                            .onClickBuy = WhileAlive(*screen_, [this] { screen_->ShowShop(); }),
                            .blocks = offer ? offer->unpainted : std::nullopt});
}

// Whether the player has left the circle in which the range paint was offered, for example on a train while
// the question was open.
bool Circles::HasLeft(const Use& use, float circle) const {
  const auto place = map_.centre->playerLocation();
  return use.offer && place &&
         framework::MapMath::CalculateDistanceHubeny(*place, {use.offer->lat, use.offer->lng}) > circle;
}

engine::Steps Circles::UseRangePaint(Use use, float circle, [[maybe_unused]] Busy busy) {
  constexpr int kMostSeconds = 5;  // how long to wait for the map to come to rest
  co_await engine::Seconds{.1f};
  if (!map_.rig->target().isLookAtMode()) {
    screen_->camera().ReturnToPlayer();
    co_await engine::Seconds{1};
  }
  const float radius = circle * float(game_.work.constants().rangePaintRate);
  auto* character = field::PlayerFigure(map_);
  for (int second = 0; second < kMostSeconds && character != nullptr &&
                       (screen_->camera().isTravelling() ||
                        !map_.city->visits().IsReadyForRangePaint(character->position(), radius));
       ++second) {
    co_await engine::Seconds{1};
    character = field::PlayerFigure(map_);
  }
  if (character == nullptr) co_return;
  app::SoundManager::instance().Play("SE_MAGIC_LIGHT_CHARGE_3");
  SoundSetting::PlaySound(SoundSetting::Type::ZoomIn);
  character->playerCircle().SetPlayerRangePaintCircle(radius);
  const auto view = ShowWhole(map_, radius);
  const auto narrow = [&map = map_] {
    if (auto* painter = field::PlayerFigure(map)) painter->playerCircle().EndPlayerRangePaintCircle();
  };
  const auto reflect = [narrow, &work = game_.work](auto&&...) {
    narrow();
    // Gets what the painted blocks have brought, and when the range paint is ready again.
    work.GetPlayerPackage(nullptr);
  };
  const auto end = [this, view] {
    constexpr float kLook = 3.5f;  // seconds in which the painted circle stays in view
    Run(framework::CallAfterSeconds(kLook, [view] {}));
    SoundSetting::PlaySound(SoundSetting::Type::ZoomOut);
  };
  const auto request = screen_->Request({.onLeft = narrow,
                                         .done = "LOG_LATE_RANGE_PAINT",
                                         .refused = "LOG_LATE_ITEM_REFUSED",
                                         .subject = ui::ClientText("HOME_RANGE_PAINT")});
  map_.city->visits().UseRangePaint(
      use,
      request.Answer(reflect,
                     [this, end](const auto& result) {
                       end();
                       OnRangePainted(result);
                     }),
      request.Refusal(reflect, [this, end] {  // the server knows better what is painted
        end();
        ui::FieldMessageDialog::Show(ui::ClientText("WOW_NOTHING"), [busy = screen_->Hold()] {});
      }));
}

void Circles::OnRangePainted(const network::records::Block::UseRangePaintResult& result) {
  if (auto* log = ui::InformationLogManager::instance(); log != nullptr && result.painted > 0)
    log->AddMessage(ui::TextTag::ReplaceValue(ui::ClientText("LOG_RANGE_PAINTED"),
                                              framework::GroupDigits(result.painted)),
                    ui::InformationLogManager::PaintPercent);
  if (auto* log = ui::AcquisitionLogManager::instance(); log != nullptr && result.usedWalkStone > 0)
    log->AddMinusWalkStone(-result.usedWalkStone);
  // The range paint had become free of charge in the meantime.
  if (result.requested == UseType::WalkStone && result.actual == UseType::Wow)
    ui::RangePaintCautionDialog::Show(ui::RangePaintCautionDialog::Mode::UseGauge,
                                      [busy = screen_->Hold()] {});
}

// ---- A wider circle

void Circles::OnClickCircleExpansion() {
  if (!HasPosition()) return;
  const Countdown& running = *screen_->m_Home->m_CircleExpansion;
  if (running.isRunning()) {
    ui::FieldMessageDialog::Show(
        ui::TextTag::ReplaceValue(ui::ClientText("CIRCLE_EXPANSION_RUNS"), running.m_TextTime->text()),
        [busy = screen_->Hold()] {});
    return;
  }
  UseWalkStoneDialog::Show({.mode = UseWalkStoneDialog::Mode::CircleExpansion,
                            .requiredWalkStone = game_.work.constants().circleExpansionWalkStone,
                            .onClickUse = WhileAlive(*this,
                                                     [this, busy = screen_->Hold()] {
                                                       screen_->Buy("circle_expansion", 1,
                                                                    "ERROR_CIRCLE_EXPANSION_FAILED", [] {});
                                                     }),
                            .onClickBuy = WhileAlive(*screen_, [this] { screen_->ShowShop(); })});
}

// ---- Switches

void Circles::OnClickFlag() {
  Switch(game_.save.settings.visibleFlag, HomeScreen::Topic::Marks, "HOME_FLAG_MESSAGE");
}

void Circles::OnClickBackground() {
  Switch(game_.save.settings.visibleBackground, HomeScreen::Topic::Record, "HOME_BACKGROUND_MESSAGE");
}

// Switches a setting. The first tap only explains it.
void Circles::Switch(bool& setting, HomeScreen::Topic topic, const char* textId) {
  const std::string state = ui::ClientText(setting ? "HOME_SWITCH_ON" : "HOME_SWITCH_OFF");
  if (screen_->ExplainOnce(topic, ui::TextTag::ReplaceValue(ui::ClientText(textId), state))) return;
  setting = !setting;
  game_.save.settings.Save();
  screen_->m_Home->SetEfficacies();
}

}  // namespace screens
