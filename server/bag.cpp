#include "server/bag.h"

#include <fmt/chrono.h>
#include <fmt/format.h>

#include <algorithm>

#include "server/post.h"
#include "server/sign_ins.h"

namespace server {

int64_t CountInBag(Call& call, int item) {
  return call.Find("item", std::to_string(item)).value_or(json(0)).get<int64_t>();
}

namespace {

constexpr int64_t kMostPlaces = 300;

// Travels as an event with the reply.
void Tell(Call& call, int item, int64_t count) {
  const std::string gained = fmt::format("{:%Y-%m-%dT%H:%M:%SZ}", fmt::gmtime(call.now));
  call.events.push_back({{"type", "UpdateBag"},
                         {"payload", json{{"itemId", item}, {"count", count}, {"lastGain", gained}}.dump()}});
}

}  // namespace

void ChangeBag(Call& call, int item, int64_t change) {
  const int64_t count = CountInBag(call, item) + change;
  if (count < 0) throw Refusal{404, 1300, {"このアイテムは持っていません。", "You don't have this item."}};
  call.Put("item", std::to_string(item), count);
  Tell(call, item, count);
}

void TellBag(Call& call) {
  for (const auto& row : call.tables.goods) {
    if (call.Find("item", std::to_string(row.id))) Tell(call, row.id, CountInBag(call, row.id));
  }
}

int64_t RoomFor(Call& call, const rows::ItemData& item) {
  constexpr int kTool = 90000010;  // item type
  const int64_t room = item.limitCount - CountInBag(call, item.id);
  if (item.type != kTool) return room;
  int64_t places = call.player().inventory;
  for (const auto& other : call.tables.goods) {
    if (other.type == kTool) places -= CountInBag(call, other.id);
  }
  return std::min(room, places);
}

json GiveItem(Call& call, int item, int64_t count) {
  const auto* row = call.tables.Item(item);
  const int64_t room = row != nullptr ? RoomFor(call, *row) : count;
  const int64_t taken = std::clamp<int64_t>(room, 0, count), rest = count - taken;
  const bool isNew = !call.Find("item", std::to_string(item));
  ChangeBag(call, item, taken);
  // Things to use wait among the presents until there is room.
  const bool waits = rest > 0 && row->efficacyGroupId != 0;
  if (waits) {
    constexpr int kDays = 90;
    SendPresent(call, {"持ちきれなかった分です", "What did not fit into your item box"},
                {.item = item, .count = int(rest)}, kDays);
  }
  return {{"id", item},
          {"count", count},
          {"isNew", isNew},
          {"presentBox", waits},
          {"destroyedCount", waits ? 0 : rest}};
}

void WidenBag(Call& call, int64_t more) {
  int64_t& places = call.player().inventory;
  if (places >= kMostPlaces)
    throw Refusal{400, 1010, {"これ以上は広げられません。", "It can't become any larger."}};
  places += more;
}

void UseItem(Call& call, int item, int64_t count) {
  const auto* row = call.tables.Item(item);
  const std::vector<int> efficacies = row != nullptr ? call.tables.EfficaciesOf(*row) : std::vector<int>();
  if (efficacies.empty() || count < 1)
    throw Refusal{404, 1300, {"このアイテムは使えません。", "This item can't be used."}};
  const auto addsPlaces = [&](int id) {
    const bool isTimed = call.tables.EfficacyKind(id) != rows::EfficacyKind();
    return isTimed ? 0 : call.tables.Efficacy(id)->efficacyValue;
  };
  const auto runs = [&](int id) { return HasEfficacy(call, call.tables.EfficacyKind(id), call.now); };
  if (std::ranges::all_of(efficacies, runs))
    throw Refusal{400, 1023, {"同じ効果が続いています。", "Its effect is still running."}};
  for (const int id : efficacies) {
    const int64_t places = addsPlaces(id), missing = kMostPlaces - call.player().inventory;
    if (places > 0) count = std::min(count, std::max<int64_t>(1, (missing + places - 1) / places));
  }
  Overwrite(call, "item " + std::to_string(item));
  ChangeBag(call, item, -count);
  for (const int id : efficacies) {
    const int64_t places = addsPlaces(id);
    if (places > 0) WidenBag(call, places * count);
    if (places == 0 && !runs(id)) StartEfficacy(call, id, count);
  }
}

bool OwnsSkin(Call& call, const rows::Skin& skin) {
  const bool isInitial = std::ranges::any_of(call.tables.skins, [&](const rows::Skin& other) {
    return other.initialSkin && other.itemId == skin.itemId;
  });
  return isInitial || CountInBag(call, skin.itemId) > 0;
}

namespace {

constexpr int kRallyStones = 20;  // for those who have all costumes

// The next costume that the player doesn't have yet.
const rows::ItemData* NextCostume(Call& call) {
  const auto& skins = call.tables.skins;
  const auto next = std::ranges::find_if(skins, [&](const auto& skin) { return !OwnsSkin(call, skin); });
  return next != skins.end() ? call.tables.Item(next->itemId) : nullptr;
}

}  // namespace

town::Text PrizeOfRally(Call& call) {
  const auto* costume = NextCostume(call);
  if (costume == nullptr)
    return {fmt::format("あゆみ石{}個", kRallyStones), fmt::format("{} walk stones", kRallyStones)};
  return call.tables.NameOf(*costume);
}

void RewardRally(Call& call, const town::Text& rally) {
  const town::Text why{"「" + rally.ja + "」のごほうびです。\n",
                       "It is the prize for \"" + rally.en + "\".\n"};
  const auto* prize = NextCostume(call);
  if (prize == nullptr) {
    return SendMessage(call, {"スタンプラリーのごほうびです", "The prize for your stamp rally"},
                       {why.ja + "衣装はもう全部そろっているので、あゆみ石を贈ります。",
                        why.en + "You have all costumes by now, so here are some walk stones."},
                       {.stones = kRallyStones});
  }
  ChangeBag(call, prize->id, 1);
  const town::Text costume = call.tables.NameOf(*prize);
  SendMessage(call, {costume.ja + "をもらいました", "New: " + costume.en},
              {why.ja + "ステータスの「着がえる」で着られます。",
               why.en + "You can put it on under Status, Costumes."},
              {});
}

}  // namespace server
