#include "server/reserved.h"

#include <fmt/format.h>

#include "server/post.h"

namespace server {

std::vector<std::string> PassBlocks(Call& call, Painting& painting, const std::vector<std::string>& ids,
                                    int64_t time, Touch touch) {
  Player& player = call.player();
  std::vector<std::string> painted;
  for (const std::string& id : ids) {
    const bool isLeft = touch == Touch::Pass && LoadBlock(call, id).number != BlockState::kPainted,
               isPaid = isLeft && player.prepaid_paints > 0;
    if (isPaid) {
      --player.prepaid_paints;
      ++player.counters[Counter::PaintReservedCount];
    } else if (isLeft && !call.Find(kinds::kReservedRide, id)) {
      call.Put(kinds::kReservedRide, id, time);
    }
    if (!painting.Apply(id, isPaid ? Touch::Paint : touch, time)) continue;
    ++player.counters[Counter::BackgroundPaint];
    painted.push_back(id);
  }
  return painted;
}

std::vector<std::string> ReservedBlocks(Call& call, RecordKind kind) {
  auto row = call.store.Query(
      "SELECT id FROM things LEFT JOIN blocks ON blocks.player = things.player AND block = id "
      "WHERE things.player = ? AND kind = ? AND ifnull(state, 0) <> ? ORDER BY CAST(record AS INTEGER), id",
      call.playerId, kind.name, BlockState::kPainted);
  std::vector<std::string> ids;
  while (row.Next()) ids.push_back(row.Text(0));
  return ids;
}

int64_t CountReserved(Call& call, int64_t most) {
  auto row = call.store.Query(
      "SELECT count(*) FROM (SELECT 1 FROM things LEFT JOIN blocks ON blocks.player = things.player AND "
      "block = id WHERE things.player = ? AND kind = ? AND ifnull(state, 0) <> ? LIMIT ?)",
      call.playerId, kinds::kReservedRide.name, BlockState::kPainted, most);
  row.Next();
  return row.Number(0);
}

void PaintWalked(Call& call) {
  const std::vector<std::string> ids = ReservedBlocks(call, kinds::kReserved);
  if (ids.empty()) return;
  Painting painting(call, Painting::kNothing);
  for (const std::string& id : ids)
    call.player().counters[Counter::BackgroundPaint] += painting.Apply(id, Touch::Walk);
  painting.Finish();
  call.store.Run("DELETE FROM things WHERE player = ? AND kind = ?", call.playerId, kinds::kReserved.name);
}

json PaintReserved(Call& call, int64_t most) {
  std::vector<std::string> ids = ReservedBlocks(call);
  if (int64_t(ids.size()) > most) ids.resize(size_t(most));
  const int64_t kept = most - int64_t(ids.size());
  call.player().prepaid_paints += kept;
  Painting painting(call, {.areas = false});
  for (const std::string& id : ids) {
    painting.Apply(id, Touch::Paint);
    call.Remove(kinds::kReservedRide, id);
  }
  call.player().counters[Counter::PaintReservedCount] += int64_t(ids.size());
  const std::string count = std::to_string(ids.size()), rest = std::to_string(kept);
  if (!ids.empty()) TellBatchPaint(call, int64_t(ids.size()));
  if (kept > 0) {
    SendMessage(
        call, {"まとめ塗りが" + rest + "ブロック分余りました", "Batch paint left over: " + rest + " blocks"},
        {"アプリを閉じて乗り物に乗ると使われます。\n残りは「便利機能」で見られます。",
         "Rides with the app closed use it.\nSee what is left under \"Extras\"."},
        {});
  }
  return {{"paint_reserved.painted", count}, {"paint_reserved.player_update", painting.Finish().dump()}};
}

}  // namespace server
