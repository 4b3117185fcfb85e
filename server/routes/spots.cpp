#include <algorithm>
#include <chrono>
#include <functional>
#include <numeric>

#include "server/bag.h"
#include "server/routes/routes.h"

namespace server {

namespace {

const char* const kNever = "-1";
constexpr int kCircle = 50;  // metres; radius of a spot's circle

// Reads a cell with one line for each language.
town::Text TextIn(const std::string& cell) {
  const size_t end = std::min(cell.find('\n'), cell.size());
  const std::string ja = cell.substr(0, end);
  return {ja, end < cell.size() ? cell.substr(end + 1) : ja};
}

// Returns the attributes for which a check-in counts: that of the kind of spot, and those that all spots
// share.
std::vector<int> AttributesOf(const Call& call, int fixture) {
  const auto& kinds = call.tables.spots;
  const auto kind = std::ranges::find(kinds, fixture, &rows::SpotKind::id);
  if (kind == kinds.end()) return {rows::kAnySpot, rows::kSpotOfTheMonth};
  return {kind->attributeId, rows::kAnySpot, rows::kSpotOfTheMonth};
}

bool Counts(const Call& call, int fixture, int attribute) {
  return std::ranges::count(AttributesOf(call, fixture), attribute) > 0;
}

// A player's visits to a spot.
struct Visits {
  std::string spot;
  int fixture = 0;
  int64_t count = 0, first = 0, last = 0;  // `first`, `last`: Unix time in milliseconds
  int64_t lately = 0;                      // visits in the same month as the last one
};

Visits ReadVisits(const Store::Row& row) {
  return {row.Text(1), int(row.Number(2)), row.Number(3), row.Number(4), row.Number(5), row.Number(6)};
}

Visits VisitsOf(Call& call, const town::SpotFacts& spot) {
  auto row = call.store.Query("SELECT * FROM checkins WHERE player = ? AND spot = ?", call.playerId, spot.id);
  return row.Next() ? ReadVisits(row) : Visits{spot.id, int(spot.fixture)};
}

std::vector<Visits> AllVisits(Call& call) {
  auto row = call.store.Query("SELECT * FROM checkins WHERE player = ?", call.playerId);
  std::vector<Visits> all;
  while (row.Next()) all.push_back(ReadVisits(row));
  return all;
}

std::string TimeText(int64_t time) { return time ? std::to_string(time) : kNever; }

// A period in seconds, from midnight to midnight in Japan.
struct Period {
  int64_t begin, end;
};

Period MonthOf(int64_t now) {
  using namespace std::chrono;
  const year_month_day today(sys_days(days(DayOf(now))));
  const auto begin = [](year_month month) {
    return sys_days(month / 1).time_since_epoch().count() * kDay - kJapan;
  };
  const year_month month = today.year() / today.month();
  return {begin(month), begin(month + months(1)) - 1};
}

// Returns how many of the visits count for an attribute.
int64_t CountFor(int attribute, const Visits& visits, int64_t now) {
  if (attribute != rows::kSpotOfTheMonth) return visits.count;
  return visits.last >= MonthOf(now).begin * 1000 ? visits.lately : 0;
}

// Returns the current or next period in which the spot exists, for spots that come for two weeks at a time.
Period StayOf(const town::SpotFacts& spot, int64_t now) {
  constexpr int64_t kRound = 28 * kDay, kLength = 14 * kDay;
  const int64_t shift = int64_t(std::hash<std::string>()(spot.id) % 14) * kDay;
  const int64_t begin = (now + kJapan) / kRound * kRound - kJapan + shift;
  const bool isOver = now >= begin + kLength;
  return {begin + isOver * kRound, begin + isOver * kRound + kLength - 1};
}

// Returns the greeting of the day. All greetings of the kind appear before one repeats.
town::Text GreetingOf(const std::vector<const rows::SpotGreeting*>& greetings, const std::string& spot,
                      int64_t day) {
  const size_t count = greetings.size();
  size_t step = count * 3 / 5;
  while (std::gcd(step, count) != 1) ++step;
  const auto& row = *greetings[(std::hash<std::string>()(spot) % count + size_t(day) * step) % count];
  return {row.textJa, row.textEn};
}

// Returns the greeting after a check-in, with a picture if the spot has a view.
json Actions(Call& call, const town::SpotFacts& spot) {
  std::vector<const rows::SpotGreeting*> greetings;
  for (const auto& row : call.tables.greetings) {
    if (row.kind == spot.greetings) greetings.push_back(&row);
  }
  if (greetings.empty()) return json::array();
  const std::string picture =
      spot.fixture == town::kViewpoint ? "http://" + call.host + "/resource/2/spots/" + spot.id + ".jpg" : "";
  const town::Text words = GreetingOf(greetings, spot.id, DayOf(call.now));
  return json::array({{{"imageUrl", picture}, {"text", call.Say(words)}}});
}

json AttributeRecords(Call& call, const town::SpotFacts& spot, const Visits& visits) {
  json records = json::array();
  const json actions = Actions(call, spot);
  for (const int attribute : AttributesOf(call, int(spot.fixture))) {
    const auto kind = std::ranges::find(call.tables.spots, attribute, &rows::SpotKind::attributeId);
    const bool isKind = kind != call.tables.spots.end();
    const town::Text name = isKind                        ? TextIn(kind->name)
                            : attribute == rows::kAnySpot ? town::Text{"スポット", "Spots"}
                                                          : town::Text{"今月", "This month"};
    records.push_back({{"attributeId", attribute},
                       {"name", call.Say(name)},
                       {"description", ""},
                       {"availablePeriodStartTime", kNever},
                       {"availablePeriodEndTime", kNever},
                       {"logoId", isKind ? kind->logoId : 0},
                       {"checkinCount", CountFor(attribute, visits, call.now)},
                       {"firstCheckinTime", TimeText(visits.first)},
                       {"latestCheckinTime", TimeText(visits.last)},
                       {"spotCheckinCode", spot.password},
                       {"spotCheckinActions", actions},
                       {"spotDescription", ""},
                       {"spotPictureId", ""}});
  }
  return records;
}

json SpotRecord(Call& call, const town::SpotFacts& spot) {
  const Visits visits = VisitsOf(call, spot);
  const Period stay = spot.visiting ? StayOf(spot, call.now) : Period{0, 0};
  return {
      {"id", spot.id},
      {"name", call.Say(spot.name)},
      {"displayName", call.Say(spot.name)},
      {"description", call.Say(spot.description)},
      {"fixtureId", int(spot.fixture)},
      {"circleRadius", kCircle},
      {"visibleCircle", true},
      {"pictureId", spot.id},
      {"availablePeriodStartTime", TimeText(stay.begin * 1000)},
      {"availablePeriodEndTime", TimeText(stay.end * 1000)},
      {"availableTimeStartTime", std::to_string(spot.opens)},
      {"availableTimeEndTime", std::to_string(spot.closes)},
      {"location", {{"latitude", json(spot.point.lat).dump()}, {"longitude", json(spot.point.lng).dump()}}},
      {"checkinCount", visits.count},
      {"firstCheckinTime", TimeText(visits.first)},
      {"latestCheckinTime", TimeText(visits.last)},
      {"attributes", AttributeRecords(call, spot, visits)}};
}

// Returns the rally's place in the alphabetical order. English names need no stored order.
int PlaceByName(Call& call, const rows::StampRallies& rally) {
  if (!call.english) return rally.sortNumByName;
  const std::string name = TextIn(rally.name).en;
  return int(std::ranges::count_if(call.tables.rallies,
                                   [&](const auto& other) { return TextIn(other.name).en < name; }));
}

size_t NeededFor(const rows::StampRallies& rally) { return size_t(std::max(1, rally.requiredSpotCount)); }

struct Stamp {
  int64_t time;  // of the check-in that counts, in Unix milliseconds
  std::string spot;
};

// Returns the stamps of a rally, which counts check-ins wherever they were made: the earliest ones, as many
// as it needs. The monthly rally begins again each month.
std::vector<Stamp> StampsOf(const Call& call, const std::vector<Visits>& all, const rows::StampRallies& rally,
                            int64_t now) {
  const bool isMonthly = rally.spotAttributeId == rows::kSpotOfTheMonth;
  const auto timeOf = [&](const Visits* visits) { return isMonthly ? visits->last : visits->first; };
  std::vector<const Visits*> counting;
  for (const Visits& visits : all) {
    if (CountFor(rally.spotAttributeId, visits, now) > 0 &&
        Counts(call, visits.fixture, rally.spotAttributeId))
      counting.push_back(&visits);
  }
  std::ranges::stable_sort(counting, {}, timeOf);
  std::vector<Stamp> stamps;
  for (size_t i = 0; i < std::min(counting.size(), NeededFor(rally)); ++i)
    stamps.push_back({timeOf(counting[i]), counting[i]->spot});
  return stamps;
}

json RallyRecord(Call& call, const rows::StampRallies& rally, const std::vector<Visits>& all, int64_t now) {
  const Period period = rally.spotAttributeId == rows::kSpotOfTheMonth ? MonthOf(now) : Period{0, 0};
  const std::vector<Stamp> stamps = StampsOf(call, all, rally, now);
  const size_t needed = NeededFor(rally), done = stamps.size();
  town::Text description = TextIn(rally.description);
  if (done < needed) {
    const town::Text prize = PrizeOfRally(call);
    description.ja += "\nいまのごほうび：" + prize.ja;
    description.en += "\nCurrent prize: " + prize.en;
  }
  json map = nullptr;
  if (rally.mapDefaultZoomLevel != 0) {
    map = {{"zoomLevel", rally.mapDefaultZoomLevel},
           {"longitude", json(rally.mapDefaultLongitude).dump()},
           {"latitude", json(rally.mapDefaultLatitude).dump()}};
  }
  return {{"id", rally.id},
          {"name", call.Say(TextIn(rally.name))},
          {"description", call.Say(description)},
          {"mapDefaultParam", map},
          {"requiredSpotCount", needed},
          {"sortNum", rally.sortNum},
          {"sortNumByName", PlaceByName(call, rally)},
          {"checkinedSpotCount", done},
          {"achieveRate", done * 100 / needed},
          {"firstCheckinTime", TimeText(stamps.empty() ? 0 : stamps.front().time)},
          {"latestCheckinTime", TimeText(stamps.empty() ? 0 : stamps.back().time)},
          {"achievedTime", TimeText(done == needed ? stamps.back().time : 0)},
          {"availablePeriodStartTime", TimeText(period.begin * 1000)},
          {"availablePeriodEndTime", TimeText(period.end * 1000)}};
}

Reply ReadSpots(Call& call) {
  json values = json::array();
  for (const std::string& id : call.Params("spotIds[]")) {
    if (const auto spot = call.town.FindSpot(id)) values.push_back(SpotRecord(call, *spot));
  }
  return json{{"values", values}};
}

bool IsThere(const town::SpotFacts& spot, int64_t now) {
  return !spot.visiting || now >= StayOf(spot, now).begin;
}

bool IsOpen(const town::SpotFacts& spot, int64_t now) {
  if (!IsThere(spot, now)) return false;
  if (spot.opens < 0) return true;
  const int64_t minute = (now + kJapan) % kDay / 60;
  const bool isLate = minute >= spot.opens, isEarly = minute <= spot.closes;
  return spot.closes < spot.opens ? isLate || isEarly : isLate && isEarly;
}

// Whether the player's circle touches that of the spot, with some tolerance for movement.
bool IsInReach(Call& call, const town::SpotFacts& spot) {
  constexpr double kGrace = 20;  // metres of tolerance
  const town::Vec way = town::FromPlace(spot.point) - town::FromPlace(call.place);
  return glm::length(way) < kCircle + CircleAt(call, call.MadeAt()) + kGrace;
}

Reply CheckIn(Call& call) {
  const std::string id = call.body.at("spotId");
  const auto spot = call.town.FindSpot(id);
  if (!spot)
    throw Refusal{
        404, NetworkError::NOT_FOUND_SPOT, {"スポットが見つかりません。", "There is no such spot."}};
  if (!IsInReach(call, *spot))
    throw Refusal{400,
                  NetworkError::SPOTS_INVALID,
                  {"ここからはチェックインできません。", "You can't check in from here."}};
  Visits visits = VisitsOf(call, *spot);
  const int64_t time = call.MadeAt();
  if (DayOf(call.Past(visits.last / 1000)) >= DayOf(time))
    throw Refusal{400,
                  NetworkError::SPOTS_RESTRICTED_BY_TIME,
                  {"今日はもうチェックインしました。", "You have checked in today already."}};
  if (!IsOpen(*spot, time))
    throw Refusal{
        400, NetworkError::SPOTS_RESTRICTED_BY_TIME, {"いまは閉まっています。", "Closed at the moment."}};

  std::vector<Visits> all = AllVisits(call);
  const auto tellRallies = [&] {
    std::vector<json> records;
    for (const auto& rally : call.tables.rallies) records.push_back(RallyRecord(call, rally, all, time));
    return records;
  };
  const std::vector<json> before = tellRallies();
  std::erase_if(all, [&](const Visits& each) { return each.spot == id; });
  if (visits.count++ == 0) {
    visits.first = time * 1000;
    ++call.player().counters[Counter::CheckInSpotCount];
    for (auto& [attribute, count] : call.player().spots) count += Counts(call, visits.fixture, attribute);
  }
  visits.lately = CountFor(rows::kSpotOfTheMonth, visits, time) + 1;
  visits.last = time * 1000;
  call.store.Run("INSERT OR REPLACE INTO checkins VALUES(?, ?, ?, ?, ?, ?, ?)", call.playerId, id,
                 visits.fixture, visits.count, visits.first, visits.last, visits.lately);
  all.push_back(visits);
  const std::vector<json> after = tellRallies();
  json achieved = json::array();
  for (size_t i = 0; i < after.size(); ++i) {
    if (before[i]["achieveRate"] == 100 || after[i]["achieveRate"] < 100) continue;
    achieved.push_back(after[i]);
    RewardRally(call, TextIn(call.tables.rallies[i].name));
  }
  return json{{"id", id},
              {"checkinTime", std::to_string(visits.last)},
              {"checkinCount", visits.count},
              {"attributes", AttributeRecords(call, *spot, visits)},
              {"achieveStampRallies", achieved},
              {"badge", BadgeRecord(call)}};
}

Reply ListRallies(Call& call) {
  const std::vector<std::string> ids = call.Params("stampRallyIds[]");
  json values = json::array();
  const std::vector<Visits> visits = AllVisits(call);
  for (const auto& rally : call.tables.rallies) {
    const bool wanted =
        ids.empty() || std::find(ids.begin(), ids.end(), std::to_string(rally.id)) != ids.end();
    if (wanted) values.push_back(RallyRecord(call, rally, visits, call.now));
  }
  return json{{"values", values}};
}

// Returns the spots of a rally: first a selection of new ones, with near and open spots in front, then those
// with its stamps, however far away.
json SpotsOfRally(Call& call, const rows::StampRallies& rally) {
  const auto isOpen = [&](const town::SpotFacts& spot) { return IsOpen(spot, call.now); };
  const auto isNew = [&](const town::SpotFacts& spot) {
    return IsThere(spot, call.now) && Counts(call, int(spot.fixture), rally.spotAttributeId) &&
           CountFor(rally.spotAttributeId, VisitsOf(call, spot), call.now) == 0;
  };
  const int choice = rally.requiredSpotCount + rally.requiredSpotCount / 2 + 2;
  std::vector<town::SpotFacts> spots = call.town.SpotsNear(call.place, size_t(choice), isNew);
  std::stable_partition(spots.begin(), spots.end(), isOpen);
  for (const Stamp& stamp : StampsOf(call, AllVisits(call), rally, call.now)) {
    if (const auto spot = call.town.FindSpot(stamp.spot)) spots.push_back(*spot);
  }
  json values = json::array();
  for (const town::SpotFacts& spot : spots) values.push_back(SpotRecord(call, spot));
  return values;
}

Reply ListRallySpots(Call& call) {
  const auto& rallies = call.tables.rallies;
  const auto rally =
      std::ranges::find(rallies, std::atoi(call.Param("stampRallyId").c_str()), &rows::StampRallies::id);
  return json{{"values", rally == rallies.end() ? json::array() : SpotsOfRally(call, *rally)}};
}

}  // namespace

int64_t SpotsVisited(Call& call, int attribute) {
  const auto [count, isNew] = call.player().spots.try_emplace(attribute);
  if (!isNew) return count->second;
  count->second = std::ranges::count_if(
      AllVisits(call), [&](const Visits& visits) { return Counts(call, visits.fixture, attribute); });
  return count->second;
}

const std::vector<Route> kSpotRoutes = {
    {"GET", "/my/spots", ReadSpots},
    {"PUT", "/my/spots/checkin", CheckIn},
    {"GET", "/my/stampRallies", ListRallies},
    {"GET", "/my/stampRallies/spots", ListRallySpots},
};

}  // namespace server
