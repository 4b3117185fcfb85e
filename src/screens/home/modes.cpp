#include <algorithm>
#include <glm/geometric.hpp>
#include <limits>

#include "field/blocks/city_block.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "field/city/city_block_taps.h"
#include "field/entities/character_object_manager.h"
#include "field/entities/things/note_object_manager.h"
#include "field/entities/things/spot_object_manager.h"
#include "field/entities/things/thing_names.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/labels/paint_percent_manager.h"
#include "field/labels/poi_manager.h"
#include "field/loading/map_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "masterdata/tables/spots.h"
#include "save/player_save.h"
#include "screens/destinations/rallies.h"
#include "screens/home/home_notes.h"
#include "screens/home/home_screen.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/badge_counts.h"
#include "tiles/convert.h"
#include "ui/logs/acquisition_log_manager.h"

// What the modes of the map differ in, and the places with which it opens.
namespace screens {

using namespace field;

namespace {

constexpr int kStampRallySpotZoomLevel = 5, kBlocksZoomLevel = 6;

SpotObjectManager::Mode SpotMode(FieldMode mode, const save::Settings& settings) {
  using Mode = SpotObjectManager::Mode;
  if (mode == FieldMode::Remote) return Mode::Remote;
  if (mode == FieldMode::StampRally) return Mode::StampRallyMap;
  const bool isMenuClosed =
      mode == FieldMode::Normal && !settings.isRootMenuOpened && settings.homeUISpotMode;
  return isMenuClosed ? Mode::MenuClose : Mode::Normal;
}

ViewLockMode ViewLock(FieldMode mode) {
  if (mode == FieldMode::Normal) return ViewLockMode::Normal;
  return mode == FieldMode::Note ? ViewLockMode::NoteViewLock : ViewLockMode::NearViewLock;
}

}  // namespace

void HomeScreen::SetFieldMode(FieldMode fieldMode) {
  if (m_Visit.fieldMode == fieldMode) return;
  if (std::exchange(m_Visit.fieldMode, fieldMode) == FieldMode::Normal) KeepView();
  ApplyFieldMode();
  if (fieldMode == FieldMode::Remote) Run(ShowPaintable());
  if (fieldMode == FieldMode::Normal) GoBackToView();
  m_Home->SetFieldMode(fieldMode);
  m_Home->SetWalkingPoints(true);
  m_Home->aids().SetMapTarget(false);
  if (fieldMode == FieldMode::Normal) m_Game.work.badges().Fetch(nullptr);
}

void HomeScreen::ApplyFieldMode() {
  const bool isNormal = m_Visit.fieldMode == FieldMode::Normal,
             isRemote = m_Visit.fieldMode == FieldMode::Remote,
             isRally = m_Visit.fieldMode == FieldMode::StampRally;
  const bool hasNames = m_Game.save.settings.visibleMapText;
  m_Map.placeNames->SetVisible(hasNames);
  m_Map.thingNames->SetVisible(hasNames ? ThingNames::Which::All : ThingNames::Which::NotOptional);
  m_Map.regionNames->SetNameOnly(isRally);
  using SpotManagerMode = CityBlockSpotManager::SpotManagerMode;
  m_Map.spots->SetMode(isRally ? SpotManagerMode::StampRallyMap : SpotManagerMode::Normal);
  m_Map.spotObjects->SetMode(SpotMode(m_Visit.fieldMode, m_Game.save.settings));
  m_Map.spotObjects->SetAllEnabledOfCollider(isNormal);
  m_Map.noteObjects->SetMode(isRemote ? NoteObjectManager::Mode::Remote : NoteObjectManager::Mode::Normal);
  ShowGainsInStatus();
  TurnWithPlayer(m_Map.rig->turning().compassAndGyroMode());
  m_Map.rig->zoom().SetNearViewLock(ViewLock(m_Visit.fieldMode), false);
  m_Map.city->selection().SetRemoteMode(isRemote);
  m_Map.levels->SetVisualFilter(ZoomLevelObserver::BlocksObject3d, isNormal);
  m_Map.levels->OnMapLevelChanged(m_Map.tiles->displayMapLevel());
}

void HomeScreen::OnRootMenuChanged(bool isOpen) {
  bool& stored = m_Game.save.settings.isRootMenuOpened;
  if (std::exchange(stored, isOpen) != isOpen) m_Game.save.settings.Save();
  if (m_Visit.fieldMode == FieldMode::Normal)
    m_Map.spotObjects->SetMode(SpotMode(m_Visit.fieldMode, m_Game.save.settings));
  ShowGainsInStatus();
}

// With the menu open, the status stands there already.
void HomeScreen::ShowGainsInStatus() {
  if (auto* log = ui::AcquisitionLogManager::instance())
    log->statusDisplay = m_Visit.fieldMode == FieldMode::Normal && !m_Game.save.settings.isRootMenuOpened;
}

void HomeScreen::ReturnToNormalMode() {
  if (m_Visit.fieldMode != FieldMode::StampRally) return SetFieldMode(FieldMode::Normal);
  m_Visit.fieldMode = FieldMode::Normal;  // what the screen comes back to
  GoBackToView();
  m_Map.spots->SetStampRallySpotOnlyFlag(false);
  m_Map.spotObjects->UpdateVisible();
  Visit(StampRally{.passOn = StampRally::PassOn::ToSpots, .rally = m_Visit.stampRally});
}

// ---- The camera

void HomeScreen::TakeCameraToPlayer() {
  if (auto* character = PlayerFigure(m_Map)) character->TakeCamera();
}

// Who has looked for something to paint from afar comes back to the walk itself, wherever the map lay before.
void HomeScreen::KeepView() {
  const CameraController& camera = *m_Map.rig;
  m_Visit.viewBefore = {camera.zoom().idealAmountZ(), std::nullopt};
  if (m_Visit.fieldMode == FieldMode::Remote || camera.target().isLookAtMode()) return;
  m_Visit.viewBefore->place = tiles::Convert::WorldPositionToLocation(
      m_Map.centre->centerLocation(), camera.root().position() + camera.target().rootRelativePosition());
}

void HomeScreen::GoBackToView() {
  const auto before = std::exchange(m_Visit.viewBefore, std::nullopt);
  if (!before) return;
  CameraZoom& zoom = m_Map.rig->zoom();
  zoom.SetNearViewLock(ViewLockMode::Normal, false);
  zoom.SetIdealAmountZ(before->distance);
  m_Visit.isFreeCamera = before->place.has_value();
  if (!m_Visit.isFreeCamera) return TakeCameraToPlayer();
  m_Map.rig->target().GlideTo(
      tiles::Convert::CalculateWorldPosition(m_Map.centre->centerLocation(), *before->place));
}

// Away from the player until some of the blocks are in sight that can be painted: nearby, all may be done.
engine::Steps HomeScreen::ShowPaintable() {
  constexpr float kMiddle = .4f;  // of the picture, from its centre: clear of the buttons
  constexpr int kFrames = 2;      // until the map has chosen them
  for (int frame = 0; frame < kFrames; ++frame) co_await engine::NextFrame{};
  const CityBlockManager& city = *m_Map.city;
  const glm::vec3 centre = m_Map.rig->root().position();
  float nearest = std::numeric_limits<float>::infinity();
  city.ForEachBlock([&](const CityBlock& block) {
    if (city.taps().IsRemoteTapTarget(block.uniqId()) && !city.selection().IsInCircle(block.uniqId()))
      nearest = std::min(nearest, glm::distance(centre, block.position()));
  });
  const auto isInSight = [&](int row) {
    const glm::vec2 ground =
        GroundSeenFrom(-kZoomLevels[row].distance, engine::Camera::Main()->aspectRatio());
    return kMiddle * std::min(ground.x, ground.y) > nearest;
  };
  CameraZoom& zoom = m_Map.rig->zoom();
  int row = zoom.zoomLevelIndex();
  while (row > kBlocksZoomLevel && !isInSight(row)) --row;
  zoom.SetZoomLevelIndex(std::max(row, kBlocksZoomLevel));
}

void HomeScreen::StageCamera(const engine::GeoPoint& location, std::optional<int> zoomLevelIndex) {
  CameraController& camera = *m_Map.rig;
  if (zoomLevelIndex) camera.zoom().SetZoomLevelIndex(*zoomLevelIndex);
  camera.target().SetStagedMode(true);
  camera.target().SetRootAmount(
      tiles::Convert::CalculateWorldPosition(m_Map.centre->centerLocation(), location), true);
}

void HomeScreen::EndStaging() {
  if (m_Map.rig) m_Map.rig->target().SetStagedMode(false);
}

// ---- What the screen begins with

void HomeScreen::ShowOpening() {
  HomeNotes& notes = *object().Get<HomeNotes>();
  if (m_Visit.fieldMode == FieldMode::StampRally && m_Visit.stampRally != nullptr) ShowStampRally();
  if (m_Visit.fieldMode == FieldMode::Note) {
    m_Visit.noteMenuMode == NoteMenuMode::DetailNoteFromList&& m_Visit.note != nullptr
        ? notes.ShowFromList(m_Visit.note)
        : notes.ShowRecent();
  }
  if (const auto place = std::exchange(m_Visit.randomPlace, std::nullopt)) {
    StageCamera(*place, kBlocksZoomLevel);
    Run(Settle());
  } else if (m_Visit.fieldMode == FieldMode::StampRally) {
    Run(Settle());
  } else if (m_Visit.fieldMode != FieldMode::Note) {
    EndStaging();
  }
}

void HomeScreen::ShowStampRally() {
  CameraController& camera = *m_Map.rig;
  TurnWithPlayer(false);
  camera.turning().ResetRotation();
  if (m_Visit.targetSpot != nullptr) {
    StageCamera(m_Visit.targetSpot->location, kStampRallySpotZoomLevel);
  } else {
    StageCamera(m_Visit.stampRally->centre, m_Visit.stampRally->zoomLevel);
    if (m_Visit.stampRally->distance) camera.zoom().SetIdealAmountZ(-*m_Visit.stampRally->distance);
  }
  m_Home->SetStampRallySpots(m_Visit.targetSpot != nullptr);
  CityBlockSpotManager& spots = *m_Map.spots;
  spots.SetStampRallySpotOnlyFlag(true);
  spots.RemoveIndividualSpots();
  for (const SpotRef& spot : m_Visit.stampRally->spots()) {
    const int fixture = spot->spotFixture != nullptr ? spot->spotFixture->id : 0;
    spots.AddSpot({spot->uniqId, fixture, spot->location, spot->displayName}, std::nullopt, true);
  }
  m_Map.spotObjects->Seek(m_Visit.targetSpot != nullptr ? m_Visit.targetSpot->uniqId : "");
  m_Map.spotObjects->UpdateVisible();
}

engine::Steps HomeScreen::Settle() {
  const Busy busy = Hold();
  co_await engine::Seconds{1};
  EndStaging();
}

}  // namespace screens
