#include <algorithm>

#include "server/routes/routes.h"

namespace server {

namespace {

const char* const kNever = "-1";

struct Visits {
  int64_t count = 0, first = 0, last = 0;  // milliseconds
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(Visits, count, first, last)

Visits VisitsOf(Call& call, const std::string& spot) {
  return call.Find("checkin", spot).value_or(json(Visits())).get<Visits>();
}

std::string TimeText(int64_t time) { return time ? std::to_string(time) : kNever; }

json SpotRecord(Call& call, const town::SpotFacts& spot) {
  const Visits visits = VisitsOf(call, spot.id);
  return {
      {"id", spot.id},
      {"name", spot.name},
      {"displayName", spot.name},
      {"description", spot.name + "です。"},
      {"fixtureId", town::kSpotFixture},
      {"circleRadius", 50},
      {"visibleCircle", true},
      {"pictureId", spot.id},
      {"availablePeriodStartTime", kNever},
      {"availablePeriodEndTime", kNever},
      {"availableTimeStartTime", kNever},
      {"availableTimeEndTime", kNever},
      {"location", {{"latitude", json(spot.point.lat).dump()}, {"longitude", json(spot.point.lng).dump()}}},
      {"checkinCount", visits.count},
      {"firstCheckinTime", TimeText(visits.first)},
      {"latestCheckinTime", TimeText(visits.last)},
      {"attributes", json::array()}};
}

// A rally counts the spots nearest to the middle of its map.
std::vector<town::SpotFacts> SpotsOf(Call& call, const masterData::stampRallyRecord& rally) {
  return call.town.SpotsNear({rally.mapdefaultlatitude(), rally.mapdefaultlongitude()},
                             size_t(std::clamp(rally.requiredspotcount(), 1, 50)));
}

json RallyRecord(Call& call, const masterData::stampRallyRecord& rally) {
  int64_t done = 0, first = 0, last = 0, total = 0;
  for (const town::SpotFacts& spot : SpotsOf(call, rally)) {
    const Visits visits = VisitsOf(call, spot.id);
    ++total;
    if (visits.count == 0) continue;
    ++done;
    first = first ? std::min(first, visits.first) : visits.first;
    last = std::max(last, visits.first);
  }
  return {{"id", rally.id()},
          {"name", rally.name()},
          {"description", rally.description()},
          {"mapDefaultParam",
           {{"zoomLevel", rally.mapdefaultzoomlevel()},
            {"longitude", json(rally.mapdefaultlongitude()).dump()},
            {"latitude", json(rally.mapdefaultlatitude()).dump()}}},
          {"requiredSpotCount", total},
          {"sortNum", rally.sortnum()},
          {"sortNumByName", rally.sortnumbyname()},
          {"checkinedSpotCount", done},
          {"achieveRate", total ? done * 100 / total : 0},
          {"firstCheckinTime", TimeText(first)},
          {"latestCheckinTime", TimeText(last)},
          {"achievedTime", TimeText(total && done == total ? last : 0)},
          {"availablePeriodStartTime", kNever},
          {"availablePeriodEndTime", kNever}};
}

Reply ReadSpots(Call& call) {
  json values = json::array();
  for (const std::string& id : call.Params("spotIds[]")) {
    if (const auto spot = call.town.FindSpot(id)) values.push_back(SpotRecord(call, *spot));
  }
  return json{{"values", values}};
}

Reply CheckIn(Call& call) {
  constexpr int64_t kDay = 86'400'000, kJapan = 9 * 3'600'000;
  const std::string id = call.body.at("spotId");
  if (!call.town.FindSpot(id)) throw Refusal{404, 1303, "スポットが見つかりません。"};
  Visits visits = VisitsOf(call, id);
  const int64_t now = call.now * 1000;
  if (visits.count > 0 && (visits.last + kJapan) / kDay == (now + kJapan) / kDay) {
    throw Refusal{400, 1027, "今日はもうチェックインしました。"};
  }
  if (visits.count++ == 0) {
    visits.first = now;
    ++call.player().counters[kSpots];
  }
  visits.last = now;
  call.Put("checkin", id, visits);

  json achieved = json::array();
  for (const auto& rally : call.tables.rallies.stamprallyrecord()) {
    const json record = RallyRecord(call, rally);
    if (visits.count == 1 && record["achieveRate"] == 100 && record["achievedTime"] == std::to_string(now)) {
      achieved.push_back(record);
    }
  }
  return json{{"id", id},
              {"checkinTime", std::to_string(now)},
              {"checkinCount", visits.count},
              {"attributes", json::array()},
              {"achieveStampRallies", achieved},
              {"badge", BadgeRecord(call)}};
}

Reply ListRallies(Call& call) {
  const std::vector<std::string> ids = call.Params("stampRallyIds[]");
  json values = json::array();
  for (const auto& rally : call.tables.rallies.stamprallyrecord()) {
    const bool wanted =
        ids.empty() || std::find(ids.begin(), ids.end(), std::to_string(rally.id())) != ids.end();
    if (wanted) values.push_back(RallyRecord(call, rally));
  }
  return json{{"values", values}};
}

Reply ListRallySpots(Call& call) {
  json values = json::array();
  for (const auto& rally : call.tables.rallies.stamprallyrecord()) {
    if (std::to_string(rally.id()) != call.Param("stampRallyId")) continue;
    for (const town::SpotFacts& spot : SpotsOf(call, rally)) values.push_back(SpotRecord(call, spot));
  }
  return json{{"values", values}};
}

}  // namespace

const std::vector<Route> kSpotRoutes = {
    {"GET", "/my/spots", ReadSpots},
    {"PUT", "/my/spots/checkin", CheckIn},
    {"GET", "/my/stampRallies", ListRallies},
    {"GET", "/my/stampRallies/spots", ListRallySpots},
};

}  // namespace server
