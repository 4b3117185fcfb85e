#include "server/post.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <tuple>

#include "engine/random/random.h"
#include "server/bag.h"

namespace server {

namespace {

constexpr int64_t kKept = 90;  // days until a letter expires
// The reasons for letters, with their numbers in the game.
enum Reason { kLetter = 0, kAreaBonus = 1000001, kBatchPaint = 1000002 };

json InBoth(const town::Text& text) { return {{"ja", text.ja}, {"en", text.en}}; }

bool IsWaiting(const json& message) {
  const bool hasGift = !message["freeWalkStoneCount"].is_null() || !message["noteCount"].is_null();
  return message[hasGift ? "receiveAt" : "readAt"].is_null();
}

std::vector<json> Current(Call& call, RecordKind kind) {
  std::vector<json> records = call.All(kind);
  std::erase_if(records, [&](const json& record) {
    const int64_t end = record["expire"];
    if (end < call.now - kForGood) call.Remove(kind, record["id"].get<std::string>());
    return end < call.now;
  });
  std::ranges::sort(records, [](const json& a, const json& b) {
    return std::tie(a["created"], a["id"]) > std::tie(b["created"], b["id"]);
  });
  for (json& record : records) record = InPlayersLanguage(call, std::move(record));
  return records;
}

// Returns a new id. Ids increase with time, so that letters of the same second keep their order, too.
std::string NextId() {
  const auto now = std::chrono::system_clock::now().time_since_epoch();
  return fmt::format("{:016x}", std::chrono::nanoseconds(now).count()) + engine::RandomHex(4);
}

// Deletes read messages, the oldest first, if there are too many.
void MakeRoom(Call& call) {
  constexpr size_t kMost = 200;
  std::vector<json> messages = Messages(call);
  for (size_t count = messages.size(); count >= kMost && !messages.empty(); messages.pop_back()) {
    if (IsWaiting(messages.back())) continue;
    call.Remove(kinds::kMessage, messages.back()["id"].get<std::string>());
    --count;
  }
}

// Returns items that are neither found on blocks nor won in rallies, except those of which the player has
// enough.
std::vector<int> RareThings(Call& call) {
  std::vector<int> ids;
  for (const auto& item : call.tables.goods) {
    const auto holds = [&](const rows::CriterionBox& box) {
      return box.itemId1 == item.id || box.itemId2 == item.id || box.itemId3 == item.id;
    };
    const bool isElsewhere = IsPiece(item) || std::ranges::any_of(call.tables.boxes, holds) ||
                             std::ranges::count(call.tables.skins, item.id, &rows::Skin::itemId) > 0;
    if (!isElsewhere && RoomFor(call, item) > 0) ids.push_back(item.id);
  }
  return ids;
}

}  // namespace

void SendMessage(Call& call, const town::Text& title, const town::Text& text, const Gift& gift) {
  MakeRoom(call);
  const std::string id = NextId();
  call.Put(kinds::kMessage, id,
           {{"id", id},
            {"reasonType", kLetter},
            {"freeWalkStoneCount", OrNull(gift.stones)},
            {"noteCount", OrNull(gift.notes)},
            {"title", InBoth(title)},
            {"description", InBoth(text)},
            {"expire", call.LatestTime() + kKept * kDay},
            {"created", call.now},
            {"readAt", nullptr},
            {"receiveAt", nullptr}});
}

namespace {

void PutPresent(Call& call, Reason reason, const town::Text& why, const Gift& gift, int64_t days) {
  const std::string id = NextId();
  call.Put(kinds::kPresent, id,
           {{"id", id},
            {"item", gift.item != 0 ? json{{"id", gift.item}, {"count", gift.count}} : json(nullptr)},
            {"treasureBoxKeyCount", nullptr},
            {"freeWalkStoneCount", OrNull(gift.stones)},
            {"noteCount", OrNull(gift.notes)},
            {"walkingPoints", gift.walkingPoints},
            {"reasonTextId", nullptr},
            {"reasonFreeMsg", InBoth(why)},
            {"reasonType", reason},
            {"created", call.now},
            {"expire", call.LatestTime() + days * kDay},
            {"isNew", true}});
}

}  // namespace

void SendPresent(Call& call, const town::Text& why, const Gift& gift, int64_t days) {
  PutPresent(call, kLetter, why, gift, days);
}

void SendAreaBonus(Call& call, const town::RegionFacts& area, int walkingPoints) {
  const auto words = [&](std::string name) {
    // Uses no-break spaces, because the game removes normal ones from this name: Japanese names have none.
    for (size_t at = 0; (at = name.find(' ', at)) != name.npos;) name.replace(at, 1, "\u00A0");
    return json{{"blockId", area.id}, {"blockName", name}}.dump();
  };
  // The full English name begins with those of all surrounding areas, which would be unreadable without
  // spaces.
  const std::string own = area.name.en.substr(area.name.en.rfind('|') + 1);
  PutPresent(call, kAreaBonus, {words(area.name.ja), words(own)}, {.walkingPoints = walkingPoints}, kKept);
}

void TellBatchPaint(Call& call, int64_t blocks) {
  const std::string words = json{{"paintCount", blocks}}.dump();
  PutPresent(call, kBatchPaint, {words, words}, {}, kKept);
}

void ExchangeStuckPresents(Call& call) {
  std::map<int, int64_t> waiting;  // items in the presents that still fit into the bag
  std::vector<std::string> stuck;
  int64_t things = 0;  // number of items to replace, ten for one walk stone
  for (const json& present : Presents(call)) {
    if (present["item"].is_null()) continue;
    const int64_t count = present["item"]["count"];
    const auto* item = call.tables.Item(present["item"]["id"]);
    if (item == nullptr || IsOfUse(call, *item)) continue;  // the player can use some to make room
    if (waiting[item->id] + count <= RoomFor(call, *item)) {
      waiting[item->id] += count;
    } else {
      stuck.push_back(present["id"]);
      things += count;
    }
  }
  if (stuck.empty()) return;
  if (const int64_t stones = WholeStones(call, things); stones > 0)
    SendPresent(call, {"持ちきれなかったものの代わりです", "In place of what you couldn't carry"},
                {.stones = stones}, kKept);
  for (const std::string& id : stuck) call.Remove(kinds::kPresent, id);
}

void Welcome(Call& call) {
  SendMessage(call, {"ようこそ！", "Welcome!"},
              {"町を歩いて、ブロックを塗ってみましょう。", "Walk through the town and paint its blocks."},
              {.stones = 100});
  SendPresent(call, {"はじめての散歩に", "For your first walk"}, {.stones = 50}, kKept);
}

void GreetOnNewDay(Call& call) {
  constexpr int kStones = 3, kStonesOfWeek = 10, kDays = 7;
  Player& player = call.player();
  const int64_t today = DayOf(call.now), before = std::exchange(player.greeted_on, today);
  if (before == today) return;
  call.Put(kinds::kGreeted, std::to_string(before), before);
  int64_t last = 0;
  for (const json& day : call.All(kinds::kGreeted)) {
    if (day == today) return;  // already greeted today, if the clock was set back
    if (day < today) last = std::max(last, day.get<int64_t>());
  }
  if (last != 0) call.Put(kinds::kReturn, "days", today - last);
  const int64_t day = ++player.counters[Counter::LoginCount];
  if (day % kDays == 0) {
    const town::Text why{fmt::format("{}日遊んだ記念に", day), fmt::format("For playing on {} days", day)};
    SendPresent(call, why, {.stones = kStonesOfWeek}, kDays);
    const std::vector<int> rare = RareThings(call);
    if (!rare.empty())
      SendPresent(call, why, {.item = rare[size_t(day / kDays) % rare.size()], .count = 1}, kDays);
    return;
  }
  std::vector<Gift> gifts{{.stones = kStones}};
  for (const auto& item : call.tables.goods) {
    if (IsPiece(item) && RoomFor(call, item) > 0) gifts.push_back({.item = item.id, .count = 1});
  }
  SendPresent(call, {"お散歩のおともに", "For your walk"}, gifts[size_t(day) % gifts.size()], kDays);
}

namespace {

// Describes the newest present.
std::string NewestGift(Call& call) {
  for (const json& present : Presents(call)) {
    if (const auto& stones = present["freeWalkStoneCount"]; !stones.is_null())
      return call.Say({"あゆみ石×", "Walk stones ×"}) + stones.dump();
    if (present["item"].is_null()) continue;
    if (const auto* item = call.tables.Item(present["item"]["id"]))
      return call.Say(call.tables.TextOf(item->nameTextId)) + call.Say({"×", " ×"}) +
             present["item"]["count"].dump();
  }
  return "";
}

}  // namespace

json WelcomeBack(Call& call) {
  const auto days = call.Find(kinds::kReturn, "days");
  const std::string gift = NewestGift(call);
  if (!days || gift.empty()) return json::array();  // the player may have taken it already
  constexpr int kLongAway = 3;
  const std::string count = days->dump();
  const bool isLong = *days >= kLongAway;
  const town::Text away{count + "日ぶりですね。\n", "It has been " + count + " days.\n"};
  return {{{"title", call.Say(isLong ? town::Text{"おかえりなさい", "Welcome back"}
                                     : town::Text{"あなたへのプレゼント", "A gift for you"})},
           {"description", (isLong ? call.Say(away) : "") +
                               call.Say({gift + "が届いています。\n受信箱で受け取ってください。",
                                         gift + "\nThis gift waits in your inbox,\namong your presents."})}}};
}

void EndWelcomeBack(Call& call) { call.Remove(kinds::kReturn, "days"); }

void CongratulateOnRank(Call& call, int rank) {
  SendMessage(call,
              {fmt::format("ランク{}になりました", rank), fmt::format("You have reached rank {}", rank)},
              {"おめでとうございます！\n思い出を地図に残すメモを贈ります。",
               "Congratulations! Here is a note, to leave a memory on the map."},
              {.notes = 1});
}

json InPlayersLanguage(const Call& call, json letter) {
  for (json& part : letter) {
    if (part.contains("ja")) part = json(part[call.english ? "en" : "ja"]);
  }
  return letter;
}

std::vector<json> Messages(Call& call) { return Current(call, kinds::kMessage); }
std::vector<json> Presents(Call& call) { return Current(call, kinds::kPresent); }

int WaitingLetters(Call& call) {
  // Nearly every answer contains this number, and some players leave thousands of presents where they are.
  auto presents = call.store.Query(
      "SELECT count(*) FROM things WHERE player = ? AND kind = ? AND record ->> '$.expire' >= ?",
      call.playerId, kinds::kPresent.name, call.now);
  presents.Next();
  return int(presents.Number(0) + std::ranges::count_if(Messages(call), IsWaiting));
}

}  // namespace server
