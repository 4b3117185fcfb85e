#include "screens/rallies/work/stamp_rally_work.h"

#include <algorithm>
#include <functional>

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

constexpr int kNearestView = 6, kViewOfTheWorld = 2;  // indexes into field::kZoomLevels

float DistanceOf(int zoomLevel) { return -field::kZoomLevels[zoomLevel].distance; }

// Returns the camera's distance at which an area of this size fits above the menus, on a phone held upright.
float DistanceFor(const glm::vec3& size) {
  constexpr float kShare = .8f, kWidth = 9 / 16.f;
  return field::DistanceToSee({size.x, size.z / kShare}, kWidth);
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
  GeoBox box{shown.front()->location, shown.front()->location};
  for (const SpotRef& spot : shown) box.Include(spot->location);
  centre = {(box.southWest.latitude + box.northEast.latitude) / 2,
            (box.southWest.longitude + box.northEast.longitude) / 2};
  const glm::vec3 size = tiles::Convert::CalculateWorldPosition(box.southWest, box.northEast);
  zoomLevel = kNearestView;
  while (zoomLevel > 0 && DistanceFor(size) >= DistanceOf(zoomLevel)) --zoomLevel;
  if (zoomLevel == 0) zoomLevel = kViewOfTheWorld;
  constexpr float kMargin = 1.25f;  // factor that leaves room around the spots
  distance = std::clamp(kMargin * DistanceFor(size), DistanceOf(kNearestView), DistanceOf(zoomLevel));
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
