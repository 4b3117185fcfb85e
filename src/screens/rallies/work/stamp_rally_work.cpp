#include "screens/rallies/work/stamp_rally_work.h"

#include <algorithm>

#include "framework/clock/date_text.h"
#include "framework/text/numbers.h"
#include "masterdata/store/database.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/text_tag.h"

namespace App::Sequence::StampRally {

using engine::GeoBox;
using engine::GeoPoint;
using Fwk::Core::ReadNumber;
using General::TimeManager;

namespace {

// What the map shows at a row of its zoom, in the middle of the country. Only the spans matter.
struct View {
  int zoomLevel;
  GeoBox box;
};
constexpr View kViews[] = {{6, {{35.679949, 139.75178}, {35.693526, 139.763066}}},
                           {5, {{35.646921, 139.73751}, {35.689317, 139.76768}}},
                           {4, {{35.535718, 139.677772}, {35.79512, 139.829006}}},
                           {3, {{34.577256, 138.911132}, {36.885112, 140.648345}}},
                           {2, {{32.161662, 135.054931}, {42.629917, 144.733886}}},
                           {1, {{24.016361, 128.781738}, {50.324422, 147.32666}}}};
constexpr int kViewOfTheWorld = 2;

GeoPoint SpanOf(const GeoBox& box) {
  return {box.northEast.latitude - box.southWest.latitude, box.northEast.longitude - box.southWest.longitude};
}

// By the longer side.
bool Fits(const GeoPoint& span, const GeoBox& view) {
  const GeoPoint room = SpanOf(view);
  return span.latitude > span.longitude ? span.latitude < room.latitude : span.longitude < room.longitude;
}

}  // namespace

StampRallyWork::StampRallyWork(const Network::Entity::StampRalliesResponse& rally)
    : id(rally.id),
      name(rally.name),
      description(rally.description),
      requiredSpotCount(rally.requiredSpotCount),
      checkinedSpotCount(rally.checkinedSpotCount),
      sortNum{rally.sortNum, rally.sortNumByName},
      availablePeriodEndTime(ReadNumber<std::int64_t>(rally.availablePeriodEndTime, -1)) {
  const auto* database = Data::Database::instance();
  const auto row = database != nullptr ? database->stampRalliesDictionary().Find(id) : nullptr;
  if (row != nullptr) {
    spotAttributeId = row->spotAttributeId;
    zoomLevel = row->mapDefaultZoomLevel;
    centre = {row->mapDefaultLatitude, row->mapDefaultLongitude};
  }
  if (const auto& view = rally.mapDefaultParam) {
    zoomLevel = view->zoomLevel;
    centre = {ReadNumber(view->latitude, 0.), ReadNumber(view->longitude, 0.)};
  }
}

void StampRallyWork::UpdateSpots(std::vector<SpotRef> spots) {
  m_Spots = std::move(spots);
  // The player may have checked in since the record was made.
  const auto isDone = [this](const SpotRef& spot) {
    return spot->GetAttributeCheckInCount(spotAttributeId) > 0;
  };
  const int done = static_cast<int>(std::ranges::count_if(m_Spots, isDone));
  checkinedSpotCount = std::max(checkinedSpotCount, std::min(done, requiredSpotCount));
  const bool hasView = zoomLevel != 0 && centre.latitude != 0 && centre.longitude != 0;
  if (hasView || m_Spots.empty()) return;
  GeoBox box{m_Spots.front()->location, m_Spots.front()->location};
  for (const SpotRef& spot : m_Spots) box.Include(spot->location);
  const GeoPoint span = SpanOf(box);
  centre = {box.southWest.latitude + span.latitude / 2, box.southWest.longitude + span.longitude / 2};
  const auto* view = std::ranges::find_if(kViews, [&](const View& v) { return Fits(span, v.box); });
  zoomLevel = view != std::end(kViews) ? view->zoomLevel : kViewOfTheWorld;
}

void StampRallyWork::UpdateSpot(const SpotRef& spot) {
  const auto known = std::ranges::find(m_Spots, spot->uniqId, [](const SpotRef& s) { return s->uniqId; });
  if (known != m_Spots.end()) *known = spot;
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
  const auto end = TimeManager::UnixTimeToDate(availablePeriodEndTime / 1000);
  return UI::TextTag::ReplaceValue(UI::ClientText("STAMPRALLY_PERIOD"),
                                   General::DateText(end, "yyyy/MM/dd HH:mm"));
}

}  // namespace App::Sequence::StampRally
