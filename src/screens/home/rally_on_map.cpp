#include "screens/home/rally_on_map.h"

#include "field/camera/camera_controller.h"
#include "field/entities/things/spot_object_manager.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/world/map.h"
#include "masterdata/tables/spots.h"
#include "screens/destinations/rallies.h"
#include "screens/home/home_camera.h"
#include "screens/rallies/work/stamp_rally_work.h"
#include "tiles/tile_data.h"

namespace screens {

void RallyOnMap::Show() {
  constexpr int kSpotZoomLevel = 5;
  const StampRallyWork& rally = *m_Screen->m_Visit.stampRally;
  const SpotRef& target = m_Screen->m_Visit.targetSpot;
  m_Screen->camera().TurnWithPlayer(false);
  m_Map.rig->turning().ResetRotation();
  if (target != nullptr) {
    m_Screen->camera().Stage(target->location, kSpotZoomLevel);
  } else {
    m_Screen->camera().Stage(rally.centre, rally.zoomLevel);
    if (rally.distance) m_Map.rig->zoom().SetIdealAmountZ(-*rally.distance);
  }
  m_Screen->m_Home->SetStampRallySpots(target != nullptr);
  field::CityBlockSpotManager& spots = *m_Map.spots;
  spots.SetStampRallySpotOnlyFlag(true);
  spots.RemoveIndividualSpots();
  for (const SpotRef& spot : rally.spots()) {
    const int fixture = spot->spotFixture != nullptr ? spot->spotFixture->id : 0;
    spots.AddSpot({spot->uniqId, fixture, spot->location, spot->displayName}, std::nullopt, true);
  }
  m_Map.spotObjects->Seek(target != nullptr ? target->uniqId : "");
  m_Map.spotObjects->UpdateVisible();
}

void RallyOnMap::GoBack() {
  m_Screen->m_Visit.fieldMode = FieldMode::Normal;  // what the screen comes back to
  m_Screen->camera().GoBackToView();
  m_Map.spots->SetStampRallySpotOnlyFlag(false);
  m_Map.spotObjects->UpdateVisible();
  m_Screen->Visit(StampRally{.passOn = StampRally::PassOn::ToSpots, .rally = m_Screen->m_Visit.stampRally});
}

}  // namespace screens
