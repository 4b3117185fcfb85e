#include "screens/field/field_screen.h"

#include <fmt/format.h>

#include <glm/geometric.hpp>

#include "app/sound/sound_manager.h"
#include "engine/render/camera.h"
#include "field/blocks/city_block.h"
#include "field/boxes/treasure_box_effect_manager.h"
#include "field/camera/camera_controller.h"
#include "field/city/background_visits.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "field/city/city_block_taps.h"
#include "field/city/city_block_visits.h"
#include "field/city/speed_checker.h"
#include "field/effects/energy_ball_manager.h"
#include "field/entities/character_object_manager.h"
#include "field/entities/things/spot_object_manager.h"
#include "field/environment/environment.h"
#include "field/environment/player_window.h"
#include "field/world/map_location_observer.h"
#include "field/world/world_ground.h"
#include "framework/device/vibrate.h"
#include "framework/location/gps_manager.h"
#include "save/user_data.h"
#include "screens/field/remote_paint.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/circle.h"
#include "state/game/session/walking_points.h"
#include "state/game/session/wallet.h"
#include "tiles/convert.h"

namespace App::Sequence {

using namespace Field::Maps;
namespace Boxes = Field::Boxes;
namespace Effects = Field::Effects;
using Work::GameWork;

namespace {

constexpr float kWideTap = 15;        // a tap this wide is heard, whatever it opens
constexpr float kCounterCalm = 3;     // pulses a second
constexpr float kGroundTapReach = 5;  // from a tap between the blocks to the one that was meant

CharacterObjectController* Character() {
  return CharacterObjectManager::instance()->Get(GameWork::instance()->playerWork()->uniqId);
}

// Where the player is, or in the middle of the map while nobody knows.
void PlaceCharacter() {
  const auto& centre = MapLocationObserver::instance()->centerLocation();
  const auto location = Fwk::Core::GPSManager::instance()->location().value_or(centre);
  const Work::PlayerWork& player = *GameWork::instance()->playerWork();
  auto& character = CharacterObjectManager::instance()->Activate(
      player.uniqId, player.name(), player.skinWork != nullptr ? player.skinWork->prefabId : 0,
      Convert::CalculateWorldPosition(centre, location));
  character.playerCircle().SetPlayerCircleVisible(true);
  character.headLookMode = true;
  character.TakeCamera();
}

}  // namespace

void FieldScreen::SetUp() {
  CityBlockManager::instance()->onPointerClick.Add(
      *this, [this](const std::string& blockId, const glm::vec3& position) { OnTap(blockId, position); });
  Field::Environments::Environment::instance()->onTypeChanged.Add(*this, [this](auto) { PlayMusic(); });
  WorldGround::AddListener(*this, [this](const glm::vec3& position) {
    if (!CameraController::instance()->IsClickEnable()) return;
    OnTap(CityBlockManager::instance()->taps().GetBlockIdOfTap(position, kGroundTapReach), position);
  });
  SpotObjectManager::AddListenerOfPointerClick(*this, [this](const std::string& spotId) {
    Visit("SpotDetail", {{"TargetSpot", spotId}});
  });
  CityBlockManager::instance()->taps().onFailureRemote.Add(*this, [](const std::string& blockId) {
    if (const auto* block = CityBlockManager::instance()->GetBlock(blockId))
      OfferPointsFor(blockId, block->position());
  });
  Announcer::EnqueueFieldMessages();
}

bool FieldScreen::IsReady() { return GameWork::instance()->playerWork() != nullptr; }

void FieldScreen::Open() {
  Screen::Open();
  m_Announcer->SetEnabled(true);
  MapLocationObserver& map = *MapLocationObserver::instance();
  if (map.isInitialized()) {
    PlaceCharacter();
  } else {
    map.m_OnInitialized.Add(*this, [](MapLocationObserver&) { PlaceCharacter(); });
  }
  Fwk::Core::Vibrate::SetEnableMode(Work::UserData::instance().paintViberateMode);
  SpeedChecker::instance()->SetEnabled(true);
  BackgroundVisits::instance()->RestoreBackgroundRequiredInfo();
  PlayMusic();
}

void FieldScreen::PlayMusic() {
  const auto& environment = *Field::Environments::Environment::instance();
  SoundManager::instance().Play(environment.GetFieldBgmSoundId(Work::UserData::instance().fieldBGMSoundId),
                                false);
}

// What a painted block or a box gives flies to the rank, which it raises.
void FieldScreen::AimEnergyBalls() {
  constexpr float kDepth = .5f;  // of the way to the character
  constexpr float kReach = 45;   // pixels around the counter
  const auto* camera = engine::Camera::Main();
  const auto* character = Character();
  if (camera == nullptr || character == nullptr) return;
  const float ahead = camera->WorldToScreen(character->position()).z * kDepth;
  const glm::vec2 counter = m_TextRank->object().parent()->position();
  const glm::vec3 target = camera->ScreenToWorld({counter, ahead});
  const auto arrives = [self = engine::Ref<FieldScreen>(*this), counter](const glm::vec3& position) {
    const auto* eye = engine::Camera::Main();
    if (!self || eye == nullptr) return true;
    if (glm::distance(glm::vec2(eye->WorldToScreen(position)), counter) > kReach) return false;
    self->m_CounterPulse = 1;
    return true;
  };
  Effects::EnergyBallManager::SetTargetPosition(target);
  Effects::EnergyBallManager::SetListenerOfFinish([=](const glm::vec3& at, auto) { return arrives(at); });
  Boxes::TreasureBoxEffectManager::SetTargetPosition(target);
  Boxes::TreasureBoxEffectManager::SetListenerOfFinish(arrives);
}

void FieldScreen::Close() {
  m_Announcer->SetEnabled(false);
  Field::Environments::SetPlayerPosition(std::nullopt);
  Boxes::TreasureBoxEffectManager::SetTargetPosition(std::nullopt);
  CityBlockManager::instance()->selection().SetRemoteMode(false);
  Screen::Close();
}

void FieldScreen::OnUpdate() {
  GameWork& game = *GameWork::instance();
  const Work::PlayerWork* player = game.playerWork();
  if (player == nullptr) return;
  m_TextRank->SetText(fmt::to_string(player->rank()));
  m_TextWalkStone->RunTo(game.wallet().walkStone());
  m_WalkingPoints->object().SetActive(player->remoteEnabled());
  if (player->remoteEnabled()) ShowWalkingPoints();
  m_ButtonCameraReset->SetInteractable(!CityBlockManager::instance()->selection().remoteMode());
  const auto* character = Character();
  if (character != nullptr) character->playerCircle().SetPlayerCircleRadius(game.circle().radius(), false);
  Field::Environments::SetPlayerPosition(character != nullptr ? std::optional(character->position())
                                                              : std::nullopt);
  AimEnergyBalls();
  // A counter that has received something swells, and settles again.
  m_CounterPulse = std::max(0.f, m_CounterPulse - kCounterCalm * engine::Engine::Current().clock().delta);
  m_TextRank->object().parent()->SetLocalScale(glm::vec3(1 + .25f * m_CounterPulse * m_CounterPulse));
}

void FieldScreen::ShowWalkingPoints() {
  const Work::WalkingPoints& points = GameWork::instance()->walkingPoints();
  m_WalkingPoints->Setup(static_cast<std::int32_t>(points.current()), static_cast<std::int32_t>(points.max()),
                         static_cast<std::int32_t>(points.GetMaxRemainTime()),
                         std::exchange(m_HasShownPoints, true));
}

void FieldScreen::OnClickCameraReset() {
  if (auto* character = Character()) character->TakeCamera();
}

// ---- Taps

void FieldScreen::SetRemoteMode(bool on) {
  CityBlockManager::instance()->selection().SetRemoteMode(on);
  m_WalkingPoints->SetRemoteMode(on, false);
}

void FieldScreen::OnTap(const std::string& blockId, const glm::vec3& position) {
  CityBlockManager::instance()->selection().remoteMode() ? TapOrRemote(blockId, position)
                                                         : Tap(blockId, position);
}

void FieldScreen::Tap(const std::string& blockId, const glm::vec3& position) {
  CityBlockManager& city = *CityBlockManager::instance();
  const float radius = GameWork::instance()->playerWork()->tapCircleRadius();
  const auto ids = city.taps().GetBlockIdListOfTap(position, radius);
  if (!ids.empty()) city.taps().Tap(ids, position, blockId);
  if (radius >= kWideTap) SoundManager::instance().Play("SE_OPEN_BLOCK_MULTI");
}

void FieldScreen::TapOrRemote(const std::string& blockId, const glm::vec3& position) {
  if (blockId.empty()) return;
  CityBlockManager& city = *CityBlockManager::instance();
  GameWork& game = *GameWork::instance();
  const auto* character = Character();
  const bool isNear =
      character != nullptr && city.visits().Overlaps(blockId, character->position(), game.circle().radius());
  if (city.taps().IsVisited(blockId, isNear)) {
    city.taps().VisitedState(blockId, position);
  } else if (city.taps().IsRemoteTapTarget(blockId)) {
    PaintFromAfar(blockId, position);
  }
}

}  // namespace App::Sequence
