#include "server/bag.h"

#include <fmt/chrono.h>
#include <fmt/format.h>

#include <algorithm>

namespace server {

int64_t CountInBag(Call& call, int item) {
  return call.Find("item", std::to_string(item)).value_or(json(0)).get<int64_t>();
}

// Travels as an event that tells the new number.
void ChangeBag(Call& call, int item, int64_t change) {
  const int64_t count = CountInBag(call, item) + change;
  if (count < 0) throw Refusal{404, 1300, "このアイテムは持っていません。"};
  call.Put("item", std::to_string(item), count);
  const std::string gained = fmt::format("{:%Y-%m-%dT%H:%M:%SZ}", fmt::gmtime(call.now));
  call.events.push_back({{"type", "UpdateBag"},
                         {"payload", json{{"itemId", item}, {"count", count}, {"lastGain", gained}}.dump()}});
}

bool OwnsSkin(Call& call, const rows::Skin& skin) {
  const bool isInitial = std::ranges::any_of(call.tables.skins, [&](const rows::Skin& other) {
    return other.initialSkin && other.itemId == skin.itemId;
  });
  return isInitial || CountInBag(call, skin.itemId) > 0;
}

void GiveCostume(Call& call) {
  const auto& skins = call.tables.skins;
  const auto next = std::ranges::find_if(skins, [&](const auto& skin) { return !OwnsSkin(call, skin); });
  if (next != skins.end()) ChangeBag(call, next->itemId, 1);
}

}  // namespace server
