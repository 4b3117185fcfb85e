#include "server/upgrade.h"

#include <algorithm>
#include <ctime>
#include <iterator>
#include <limits>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "framework/text/sha256.h"
#include "server/painting.h"
#include "server/player.h"
#include "server/post.h"
#include "server/record_kinds.h"
#include "server/town/town.h"

namespace server {

namespace {

// The experience for each rank before and after a change. Between two ranks, players keep their relative
// progress.
using Ranks = std::span<const std::pair<int64_t, int64_t>>;

int64_t Moved(Ranks ranks, int64_t experience) {
  const auto next =
      std::ranges::upper_bound(ranks, experience, {}, [](const auto& rank) { return rank.first; });
  const auto& [from, to] = next[-1];
  if (next == ranks.end()) return experience - from + to;
  return to + (experience - from) * (next->second - to) / (next->first - from);
}

// Converts the experience of all players, so that they keep their rank and their progress to the next one.
void MovePlayers(Store& store, Ranks ranks, int64_t most = std::numeric_limits<int64_t>::max()) {
  std::vector<std::pair<std::string, int64_t>> players;
  auto row =
      store.Query("SELECT id, json_extract(record, '$.experience') FROM players WHERE json_valid(record)");
  while (row.Next()) players.emplace_back(row.Text(0), std::min(most, Moved(ranks, row.Number(1))));
  for (const auto& [id, experience] : players)
    store.Run("UPDATE players SET record = json_set(record, '$.experience', ?) WHERE id = ?", experience, id);
}

void MoveToLongerLadder(Store& store) {
  constexpr std::pair<int64_t, int64_t> kRanks[] = {
      {0, 0},        {650, 650},    {1350, 9000},  {2300, 14000},  {3600, 19500},
      {5200, 26000}, {7200, 33000}, {9700, 42000}, {12700, 52700}, {2'303'100, 2'343'100}};
  constexpr int64_t kNewRank = 2'558'100;  // experience for a new rank that nobody has reached yet
  MovePlayers(store, kRanks, kNewRank - 1);
}

void MoveToEvenLadder(Store& store) {
  constexpr std::pair<int64_t, int64_t> kRanks[] = {
      {0, 0},         {650, 650},      {9000, 4000},     {14000, 7400},   {19500, 11200},
      {26000, 15400}, {33000, 20000},  {42000, 25000},   {52700, 30500},  {56200, 36500},
      {60300, 43000}, {65100, 50100},  {70600, 57800},   {76900, 66200},  {84100, 75300},
      {92300, 85100}, {101600, 95600}, {112100, 106900}, {124100, 119100}};
  MovePlayers(store, kRanks);
}

void MoveToEarlierFeatures(Store& store) {
  constexpr std::pair<int64_t, int64_t> kRanks[] = {{0, 0},        {650, 650},    {4000, 1100},
                                                    {7400, 1800},  {11200, 3300}, {15400, 5800},
                                                    {20000, 9800}, {25000, 14800}};
  MovePlayers(store, kRanks);
}

void DropWhatNobodyReads(Store& store) {
  store.Run("DROP TABLE IF EXISTS walks");  // walks were stored without their positions
  store.Run("DELETE FROM things WHERE player = '' AND kind IN ('clock', 'whole')");
}

void KeepPurchasesOfEachPeriod(Store& store) {
  store.Run(
      "UPDATE things SET id = id || ' ' || (record ->> '$.period'), record = record ->> '$.count' WHERE kind "
      "= ?",
      kinds::kStonePurchases.name);
}

// Check-ins were records without the kind of their spot, which takes a while to find again.
void GiveCheckinsTheirTable(Store& store) {
  town::Town town;
  auto row = store.Query("SELECT player, id FROM things WHERE kind = ?", kinds::kCheckin.name);
  while (row.Next()) {
    const auto spot = town.FindSpot(row.Text(1));
    store.Run(
        "INSERT INTO checkins SELECT player, id, ?, record ->> '$.count', record ->> '$.first', "
        "record ->> '$.last', record ->> '$.lately' FROM things WHERE player = ? AND kind = ? AND id = ?",
        spot ? int(spot->fixture) : 0, row.Text(0), kinds::kCheckin.name, row.Text(1));
  }
  store.Run("DELETE FROM things WHERE kind = ?", kinds::kCheckin.name);
}

// Names could contain characters that nobody can type again, and a transfer code needs the name.
void MakeNamesTypable(Store& store) {
  std::vector<std::pair<std::string, std::string>> players;
  auto row = store.Query("SELECT id, record ->> '$.name' FROM players WHERE json_valid(record)");
  while (row.Next()) players.emplace_back(row.Text(0), row.Text(1));
  for (const auto& [id, before] : players) {
    std::string name = TypableName(before);
    if (name == before) continue;
    if (name.empty()) name = "Walker";
    store.Run("UPDATE players SET record = json_set(record, '$.name', ?) WHERE id = ?", name, id);
    auto code = store.Query("SELECT record ->> '$.code' FROM things WHERE player = ? AND kind = ?", id,
                            kinds::kRecovery.name);
    if (!code.Next()) continue;
    store.Run("UPDATE things SET id = ? WHERE player = ? AND kind = ?",
              framework::Sha256(name + code.Text(0)), id, kinds::kRecovery.name);
  }
}

// Blocks that were painted from afar, and that the player hasn't reached since, bring the rest of their
// experience after a walk. Those of Wow and auto paint, and those that were tapped or passed on a ride, look
// like walked ones.
void FindUnwalked(Store& store) {
  store.Run("INSERT OR IGNORE INTO unwalked SELECT player, block FROM blocks WHERE state = ? AND visited = 0",
            BlockState::kPainted);
}

// Painting from afar has moved from the third rank to the fourth, and harvests the other way. Whoever had the
// third rank gets the fourth with all that it brings, and a letter about harvests: the game tells about new
// ranks only.
void KeepPaintingFromAfar(Store& store) {
  std::vector<std::string> players;
  auto row = store.Query(
      "SELECT id FROM players WHERE json_valid(record) AND record ->> '$.experience' BETWEEN 650 AND 1099");
  while (row.Next()) players.push_back(row.Text(0));
  town::Town town;
  Tables tables("");  // contains only these two ranks, as they were then
  tables.ranks = {{.rank = 3, .rankExp = 650, .maxQmp = 300},
                  {.rank = 4, .rankExp = 1100, .qmp = 100, .walkStone = 10, .maxQmp = 350}};
  for (const std::string& id : players) {
    Call call{store, town, tables, std::time(nullptr)};
    call.playerId = id;
    try {
      SendMessage(call, {"畑で収穫できるようになりました", "Fields now yield walk stones"},
                  {"実って黄色く光ったら、タップしてください。", "Ripe ones pulse yellow: tap them."}, {});
      AddExperience(call, tables.ranks[1].rankExp - call.player().experience);
      call.SavePlayer();
    } catch (const json::exception&) {
      // The record can't be read, so this player can't play. The others of the world can.
    }
  }
}

// The steps for old worlds. Each world remembers how many it has taken. Add new steps at the end.
constexpr void (*kSteps[])(Store&) = {
    MoveToLongerLadder,        DropWhatNobodyReads,    MoveToEvenLadder,
    KeepPurchasesOfEachPeriod, GiveCheckinsTheirTable, MakeNamesTypable,
    MoveToEarlierFeatures,     FindUnwalked,           KeepPaintingFromAfar};

}  // namespace

void Upgrade(Store& store) {
  Store::Transaction all(store);
  size_t taken = 0;
  {
    // In worlds that have taken only the first step, the record is "true" instead of a number.
    auto row =
        store.Query("SELECT record ->> '$' FROM things WHERE player = '' AND kind = ?", kinds::kSteps.name);
    if (row.Next()) taken = size_t(row.Number(0));
  }
  if (taken >= std::size(kSteps)) return;
  for (; taken < std::size(kSteps); ++taken) kSteps[taken](store);
  store.Run("INSERT OR REPLACE INTO things VALUES('', ?, '', ?)", kinds::kSteps.name, std::to_string(taken));
  all.Commit();
}

}  // namespace server
