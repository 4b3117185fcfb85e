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
  const StampRallyWork& rally = *screen_->visit.rallySpots.rally;
  const SpotRef& target = screen_->visit.targetSpot;
  screen_->camera().TurnWithPlayer(false);
  map_.rig->turning().ResetRotation();
  if (target != nullptr) {
    screen_->camera().Stage(target->location, kSpotZoomLevel);
  } else {
    screen_->camera().Stage(rally.centre, std::nullopt);
    map_.rig->zoom().SetIdealAmountZ(-rally.distance);
  }
  screen_->m_Home->SetStampRallySpots(target != nullptr);
  field::CityBlockSpotManager& spots = *map_.spots;
  spots.SetStampRallySpotOnlyFlag(true);
  spots.RemoveIndividualSpots();
  for (const SpotRef& spot : rally.spots()) {
    const int fixture = spot->spotFixture != nullptr ? spot->spotFixture->id : 0;
    spots.AddSpot({spot->uniqId, fixture, spot->location, spot->displayName}, std::nullopt, true);
  }
  map_.spotObjects->Seek(target != nullptr ? target->uniqId : "");
  map_.spotObjects->UpdateVisible();
}

void RallyOnMap::GoBack() {
  screen_->visit.fieldMode = FieldMode::Normal;  // the home screen opens in this mode the next time
  screen_->ApplyFieldMode();
  map_.spots->SetStampRallySpotOnlyFlag(false);
  map_.spotObjects->UpdateVisible();
  screen_->Visit(StampRally{.passOn = StampRally::PassOn::ToSpots, .spots = screen_->visit.rallySpots});
}

}  // namespace screens
