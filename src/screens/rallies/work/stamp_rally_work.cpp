#include "screens/rallies/work/stamp_rally_work.h"

#include <algorithm>
#include <functional>

#include "engine/render/screen.h"
#include "field/camera/zoom_levels.h"
#include "framework/clock/time_manager.h"
#include "framework/text/numbers.h"
#include "masterdata/tables/achievements.h"
#include "tiles/convert.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/date_words.h"
#include "ui/text/text_tag.h"

namespace screens {

using engine::GeoBox;
using framework::ReadNumber;
using framework::TimeManager;

namespace {

float DistanceOf(int zoomLevel) {
  return -field::kZoomLevels[std::clamp(zoomLevel, field::kFarthestZoom, field::kNearestZoom)].distance;
}

// Returns the camera's distance at which all of an area is visible between the controls.
float DistanceFor(const GeoBox& area) {
  constexpr int kNearest = 6;  // index into field::kZoomLevels
  const glm::vec3 size = tiles::Convert::CalculateWorldPosition(area.southWest, area.northEast);
  const glm::vec2 picture = engine::Screen::size();
  return std::clamp(
      field::DistanceToSee(glm::vec2(size.x, size.z) / field::kClearOfControls, picture.x / picture.y),
      DistanceOf(kNearest), DistanceOf(field::kFarthestZoom));
}

}  // namespace

StampRallyWork::StampRallyWork(const network::records::StampRalliesResponse& rally,
                               const masterdata::RowRef<masterdata::StampRallies>& row)
    : id(rally.id),
      name(rally.name),
      description(rally.description),
      requiredSpotCount(rally.requiredSpotCount),
      checkinedSpotCount(rally.checkinedSpotCount),
      sortNum{rally.sortNum, rally.sortNumByName},
      availablePeriodEndTime(ReadNumber<std::int64_t>(rally.availablePeriodEndTime, -1)) {
  int zoomLevel = 0;
  if (row != nullptr) {
    spotAttributeId = row->spotAttributeId;
    zoomLevel = row->mapDefaultZoomLevel;
    centre = {row->mapDefaultLatitude, row->mapDefaultLongitude};
  }
  if (const auto& view = rally.mapDefaultParam) {
    zoomLevel = view->zoomLevel;
    centre = {ReadNumber(view->latitude, 0.), ReadNumber(view->longitude, 0.)};
  }
  hasOwnView_ = zoomLevel != 0 && centre.latitude != 0 && centre.longitude != 0;
  if (hasOwnView_) distance = DistanceOf(zoomLevel);
}

// Returns the spots that the view should contain. Spots that are done, or far from the player, count only if
// there are no others.
std::vector<StampRallyWork::SpotRef> StampRallyWork::SpotsToShow(
    const field::SpotWork::Player& player) const {
  constexpr double kNear = 20'000;  // metres
  std::vector<SpotRef> shown = spots_;
  const auto prefer = [&](auto isWanted) {
    if (std::ranges::any_of(shown, isWanted)) std::erase_if(shown, std::not_fn(isWanted));
  };
  prefer([this](const SpotRef& spot) { return !IsDone(spot); });
  prefer([&](const SpotRef& spot) { return spot->GetDistance(player).value_or(0) < kNear; });
  return shown;
}

void StampRallyWork::UpdateSpots(std::vector<SpotRef> spots, const field::SpotWork::Player& player) {
  spots_ = std::move(spots);
  // The player may have checked in since the record was made.
  const auto done = std::ranges::count_if(spots_, [this](const SpotRef& spot) { return IsDone(spot); });
  checkinedSpotCount = std::max(checkinedSpotCount, std::min(static_cast<int>(done), requiredSpotCount));
  if (hasOwnView_ || spots_.empty()) return;
  const std::vector<SpotRef> shown = SpotsToShow(player);
  GeoBox area{shown.front()->location, shown.front()->location};
  for (const SpotRef& spot : shown) area.Include(spot->location);
  centre = {(area.southWest.latitude + area.northEast.latitude) / 2,
            (area.southWest.longitude + area.northEast.longitude) / 2};
  distance = DistanceFor(area);
}

void StampRallyWork::UpdateSpot(const SpotRef& spot) {
  const auto known = std::ranges::find(spots_, spot->uniqId, [](const SpotRef& s) { return s->uniqId; });
  if (known != spots_.end()) *known = spot;
}

bool StampRallyWork::isExpired() const {
  return availablePeriodEndTime >= 0 &&
         availablePeriodEndTime < TimeManager::instance()->GetUnixTimeMillisecond();
}

float StampRallyWork::progress() const {
  return requiredSpotCount > 0 ? static_cast<float>(checkinedSpotCount) / requiredSpotCount : 0;
}

std::string StampRallyWork::GetPeriodText() const {
  if (availablePeriodEndTime < 0) return "";
  return ui::TextTag::ReplaceValue(ui::ClientText("STAMPRALLY_PERIOD"),
                                   ui::DateWords("DATE_DAY_TIME", availablePeriodEndTime / 1000));
}

}  // namespace screens
