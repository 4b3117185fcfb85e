#include "server/place.h"

#include <charconv>
#include <cmath>
#include <limits>

#include "server/call.h"

namespace server {

namespace {

town::Place OnMap(town::Place place) {
  constexpr double kMostLat = 85, kMostLng = 180;
  if (std::abs(place.lat) <= kMostLat && std::abs(place.lng) <= kMostLng) return place;
  throw Refusal{
      400, NetworkError::BAD_REQUEST, {"この場所は地図にありません。", "This place is not on the map."}};
}

double Number(std::string_view text) {
  double number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  const bool isNumber = error == std::errc() && end == text.data() + text.size();
  return isNumber ? number : std::numeric_limits<double>::quiet_NaN();
}

}  // namespace

town::Place ReadPlace(std::string_view lat, std::string_view lng) {
  return OnMap({Number(lat), Number(lng)});
}

town::Place ReadPlace(const json& record) { return OnMap({record.at("lat"), record.at("lng")}); }

}  // namespace server
