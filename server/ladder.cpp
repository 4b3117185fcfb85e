#include "server/ladder.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "server/things.h"

namespace server {

namespace {

int64_t OnLadder(int64_t experience) {
  // What a rank took, and what it takes. In between, one is as far on the way as before.
  constexpr std::pair<int64_t, int64_t> kRanks[] = {
      {0, 0},        {650, 650},    {1350, 9000},  {2300, 14000},  {3600, 19500},
      {5200, 26000}, {7200, 33000}, {9700, 42000}, {12700, 52700}, {2'303'100, 2'343'100}};
  constexpr int64_t kNewRank = 2'558'100;  // above the one that was the last: it is still to be reached
  const auto next =
      std::ranges::upper_bound(kRanks, experience, {}, [](const auto& rank) { return rank.first; });
  const auto& [from, to] = next[-1];
  if (next == std::end(kRanks)) return std::min(experience - from + to, kNewRank - 1);
  return to + (experience - from) * (next->second - to) / (next->first - from);
}

}  // namespace

void MoveToLadder(Store& store) {
  if (store.Query("SELECT 1 FROM things WHERE player = '' AND kind = ?", kinds::kLadder.name).Next()) return;
  Store::Transaction all(store);
  std::vector<std::pair<std::string, int64_t>> players;
  auto row =
      store.Query("SELECT id, json_extract(record, '$.experience') FROM players WHERE json_valid(record)");
  while (row.Next()) players.emplace_back(row.Text(0), OnLadder(row.Number(1)));
  for (const auto& [id, experience] : players)
    store.Run("UPDATE players SET record = json_set(record, '$.experience', ?) WHERE id = ?", experience, id);
  store.Run("INSERT INTO things VALUES('', ?, '', 'true')", kinds::kLadder.name);
  all.Commit();
}

}  // namespace server
