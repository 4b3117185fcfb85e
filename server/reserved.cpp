#include "server/reserved.h"

#include <fmt/format.h>

#include "server/post.h"

namespace server {

namespace {

int64_t FreePaintsLeftOn(Call& call, int64_t day) {
  auto row =
      call.store.Query("SELECT free_paints FROM days WHERE player = ? AND day = ?", call.playerId, day);
  return kFreeOfDay - (row.Next() ? row.Number(0) : 0);
}

}  // namespace

std::vector<std::string> PassBlocks(Call& call, Painting& painting, const std::vector<std::string>& ids,
                                    int64_t time, Touch touch) {
  Player& player = call.player();
  const bool isAuto = HasEfficacy(call, rows::EfficacyKind::AutoPaint, time), isRide = touch != Touch::Walk;
  const int64_t free = isRide ? 0 : FreePaintsLeftOn(call, DayOf(time));
  int64_t left = free;
  std::vector<std::string> painted;
  for (const std::string& id : ids) {
    const bool isBlank = LoadBlock(call, id).number != BlockState::kPainted;
    if (isBlank && !isAuto && left == 0 && player.prepaid_paints == 0) {
      const RecordKind kind = isRide ? kinds::kReservedRide : kinds::kReserved;
      if (!call.Find(kind, id)) call.Put(kind, id, time);
      if (isRide) painting.Apply(id, Touch::Pass, time);
      continue;
    }
    painting.Apply(id, isRide ? Touch::Paint : Touch::Walk, time);
    if (!isBlank) continue;
    if (!isAuto && left > 0) {
      --left;
    } else if (!isAuto) {
      --player.prepaid_paints;
      ++player.counters[Counter::PaintReservedCount];
    }
    ++player.counters[Counter::BackgroundPaint];
    painted.push_back(id);
  }
  if (left < free) {
    call.store.Run(
        "INSERT INTO days VALUES(?, ?, 0, 0, ?) ON CONFLICT(player, day) DO UPDATE SET free_paints = "
        "free_paints + excluded.free_paints",
        call.playerId, DayOf(time), free - left);
  }
  return painted;
}

std::vector<std::string> ReservedBlocks(Call& call) {
  auto row = call.store.Query(
      "SELECT id FROM things LEFT JOIN blocks ON blocks.player = things.player AND block = id "
      "WHERE things.player = ? AND kind IN (?, ?) AND ifnull(state, 0) <> ? "
      "GROUP BY id ORDER BY min(CAST(record AS INTEGER)), id",
      call.playerId, kinds::kReserved.name, kinds::kReservedRide.name, BlockState::kPainted);
  std::vector<std::string> ids;
  while (row.Next()) ids.push_back(row.Text(0));
  return ids;
}

bool IsReservedByWalk(Call& call, const std::string& id) {
  return call.Find(kinds::kReserved, id).has_value();
}

json PaintReserved(Call& call, int64_t most) {
  std::vector<std::string> ids = ReservedBlocks(call);
  if (int64_t(ids.size()) > most) ids.resize(size_t(most));
  const int64_t kept = most - int64_t(ids.size());
  call.player().prepaid_paints += kept;
  Painting painting(call, {.areas = false});
  for (const std::string& id : ids) {
    painting.Apply(id, Touch::Paint);
    for (const RecordKind kind : {kinds::kReserved, kinds::kReservedRide}) call.Remove(kind, id);
  }
  call.player().counters[Counter::PaintReservedCount] += int64_t(ids.size());
  const std::string count = std::to_string(ids.size()), rest = std::to_string(kept);
  if (!ids.empty()) TellBatchPaint(call, int64_t(ids.size()));
  if (kept > 0) {
    SendMessage(
        call, {"まとめ塗りが" + rest + "ブロック分余りました", "Batch paint left over: " + rest + " blocks"},
        {"アプリを閉じて移動すると使われます。\n残りは「便利機能」で見られます。",
         "Walks and rides with the app closed use it.\nSee what is left under \"Extras\"."},
        {});
  }
  return {{"paint_reserved.painted", count}, {"paint_reserved.player_update", painting.Finish().dump()}};
}

}  // namespace server
