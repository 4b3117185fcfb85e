#include "server/bag.h"

#include <fmt/chrono.h>
#include <fmt/format.h>

#include <algorithm>

#include "server/post.h"
#include "server/sign_ins.h"

namespace server {

int64_t CountInBag(Call& call, int item) {
  return call.Find(kinds::kItem, std::to_string(item)).value_or(json(0)).get<int64_t>();
}

namespace {

int64_t MostPlaces(const Call& call) { return call.tables.Constant("ITEM_BOX_LIMIT"); }

// Returns how many places the efficacy adds to the bag; 0 if it has another effect.
int64_t PlacesOf(const Call& call, int efficacy) {
  const bool isTimed = call.tables.EfficacyKind(efficacy) != rows::EfficacyKind();
  return isTimed ? 0 : call.tables.Efficacy(efficacy)->efficacyValue;
}

// Adds an event to the reply that tells the game how many of the item are in the bag now.
// `gainedAt`: when the last one came; 0 if it is only listed.
void Tell(Call& call, int item, int64_t count, int64_t gainedAt) {
  const std::string gained = fmt::format("{:%Y-%m-%dT%H:%M:%SZ}", fmt::gmtime(gainedAt));
  call.events.push_back({{"type", "UpdateBag"},
                         {"payload", json{{"itemId", item}, {"count", count}, {"lastGain", gained}}.dump()}});
}

}  // namespace

void ChangeBag(Call& call, int item, int64_t change) {
  const int64_t count = CountInBag(call, item) + change;
  if (count < 0)
    throw Refusal{
        404, NetworkError::NOT_FOUND, {"このアイテムは持っていません。", "You don't have this item."}};
  call.Put(kinds::kItem, std::to_string(item), count);
  Tell(call, item, count, call.now);
}

void TellBag(Call& call) {
  for (const auto& row : call.tables.goods) {
    if (call.Find(kinds::kItem, std::to_string(row.id))) Tell(call, row.id, CountInBag(call, row.id), 0);
  }
}

bool IsPiece(const rows::ItemData& item) { return item.limitCount > 100; }

bool IsOfUse(Call& call, const rows::ItemData& item) {
  const std::vector<int> efficacies = call.tables.EfficaciesOf(item);
  return std::ranges::any_of(efficacies, [&](int id) {
    const int64_t places = PlacesOf(call, id);
    return places == 0 || call.player().inventory + places * CountInBag(call, item.id) < MostPlaces(call);
  });
}

Found FindThings(Call& call, int item, int64_t count, int64_t others) {
  const auto* row = call.tables.Item(item);
  if (row == nullptr) return {};
  if (IsOfUse(call, *row) && !IsPiece(*row)) return {count};  // items that don't fit wait among the presents
  const int64_t taken = std::clamp<int64_t>(RoomFor(call, *row) - others, 0, count);
  constexpr int kThings = 10;  // number of items that are replaced by one walk stone
  return {taken, (count - taken + kThings - 1) / kThings};
}

int64_t WholeStones(Call& call, int64_t tenths) {
  constexpr char kId[] = "tenths";
  tenths += call.Find(kinds::kPurse, kId).value_or(json(0)).get<int64_t>();
  call.Put(kinds::kPurse, kId, tenths % 10);
  return tenths / 10;
}

int64_t RoomFor(Call& call, const rows::ItemData& item) {
  constexpr int kTool = 90000010;  // the type of tools
  if (item.efficacyGroupId != 0 && !IsOfUse(call, item)) return 0;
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
  const bool isNew = !call.Find(kinds::kItem, std::to_string(item));
  ChangeBag(call, item, taken);
  // Usable items wait among the presents until there is room.
  const bool waits = rest > 0 && row->efficacyGroupId != 0;
  if (waits) {
    constexpr int kDays = 90;
    SendPresent(call, {"持ちきれなかった分です", "What you couldn't carry"},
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
  if (places >= MostPlaces(call))
    throw Refusal{400,
                  NetworkError::BAD_REQUEST_MAX_INVENTORY_COUNT,
                  {"これ以上は広げられません。", "It can't become any larger."}};
  places += more;
}

namespace {

// Returns the item that has only this efficacy.
const rows::ItemData* ThingFor(const Call& call, int efficacy) {
  const auto found = std::ranges::find_if(call.tables.goods, [&](const rows::ItemData& item) {
    return call.tables.EfficaciesOf(item) == std::vector{efficacy};
  });
  return found != call.tables.goods.end() ? &*found : nullptr;
}

}  // namespace

void UseItem(Call& call, int item, int64_t count) {
  const auto* row = call.tables.Item(item);
  const std::vector<int> efficacies = row != nullptr ? call.tables.EfficaciesOf(*row) : std::vector<int>();
  if (efficacies.empty() || count < 1)
    throw Refusal{404, NetworkError::NOT_FOUND, {"このアイテムは使えません。", "This item can't be used."}};
  const auto runs = [&](int id) { return HasEfficacy(call, call.tables.EfficacyKind(id), call.now); };
  if (std::ranges::all_of(efficacies, runs))
    throw Refusal{400,
                  NetworkError::BAD_REQUEST_INVALID_ALL_EFFICACY_ACTIVATED_ERROR,
                  {"同じ効果が続いています。", "Its effect is still running."}};
  for (const int id : efficacies) {
    const int64_t places = PlacesOf(call, id), missing = MostPlaces(call) - call.player().inventory;
    if (places > 0) count = std::min(count, std::max<int64_t>(1, (missing + places - 1) / places));
  }
  Overwrite(call, "item " + std::to_string(item));
  ChangeBag(call, item, -count);
  for (const int id : efficacies) {
    if (const int64_t places = PlacesOf(call, id); places > 0) {
      WidenBag(call, places * count);
    } else if (!runs(id)) {
      StartEfficacy(call, id, count);
    } else if (const auto* part = ThingFor(call, id)) {
      ChangeBag(call, part->id, count);
    }
  }
}

bool OwnsSkin(Call& call, const rows::Skin& skin) {
  const bool isInitial = std::ranges::any_of(call.tables.skins, [&](const rows::Skin& other) {
    return other.initialSkin && other.itemId == skin.itemId;
  });
  return isInitial || CountInBag(call, skin.itemId) > 0;
}

namespace {

constexpr int kRallyStones = 20, kRalliesForACostume = 3;

int64_t RalliesUntilCostume(Call& call) {
  return kRalliesForACostume - call.player().counters[Counter::StampRallyCount] % kRalliesForACostume;
}

// Returns the next costume that the player doesn't have yet.
const rows::ItemData* NextCostume(Call& call) {
  const auto& skins = call.tables.skins;
  const auto next = std::ranges::find_if(skins, [&](const auto& skin) { return !OwnsSkin(call, skin); });
  return next != skins.end() ? call.tables.Item(next->itemId) : nullptr;
}

}  // namespace

town::Text PrizeOfRally(Call& call) {
  const auto* costume = NextCostume(call);
  if (costume == nullptr || RalliesUntilCostume(call) > 1)
    return {fmt::format("あゆみ石{}個", kRallyStones), fmt::format("{} walk stones", kRallyStones)};
  return call.tables.TextOf(costume->nameTextId);
}

void RewardRally(Call& call, const town::Text& rally) {
  const town::Text why{"「" + rally.ja + "」のごほうびです。\n",
                       "It is the prize for \"" + rally.en + "\".\n"};
  const auto* prize = NextCostume(call);
  const bool isCostume = prize != nullptr && RalliesUntilCostume(call) == 1;
  ++call.player().counters[Counter::StampRallyCount];
  if (isCostume) {
    ChangeBag(call, prize->id, 1);
    const town::Text costume = call.tables.TextOf(prize->nameTextId);
    return SendMessage(call, {costume.ja + "をもらいました", "New: " + costume.en},
                       {why.ja + "ステータスの「着がえる」で着られます。",
                        why.en + "You can put it on under Status, Costumes."},
                       {});
  }
  SendMessage(call, {"ラリーのごほうび", "The prize for your stamp rally"},
              {why.ja + "ラリーを3つ達成するごとに、\n衣装がもらえます（全部そろうまで）。",
               why.en + "Every third rally brings a new costume, until you have them all."},
              {.stones = kRallyStones});
}

}  // namespace server
