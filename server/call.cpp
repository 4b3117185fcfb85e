#include "server/call.h"

#include <algorithm>
#include <charconv>

namespace server {

Player& Call::player() {
  if (!loaded) {
    auto row = store.Query("SELECT record FROM players WHERE id = ?", playerId);
    if (!row.Next())
      throw Refusal{
          404, NetworkError::NOT_FOUND_PLAYER, {"プレイヤーが見つかりません。", "There is no such player."}};
    stored = json::parse(row.Text(0));
    loaded = stored.get<Player>();
    for (Efficacy& each : loaded->efficacies) {
      if (each.applied <= now) continue;
      // The machine's clock now shows a time before the start of this efficacy. If the efficacy was still
      // running, it counts from the earliest time that the clock has shown since, so that it still ends after
      // its normal duration.
      if (each.end() > loaded->latest) each.early = std::min(each.early, now);
      if (now - each.early >= each.duration) each.applied = each.early;
    }
  }
  return *loaded;
}

json Call::PlayerToStore() const {
  json record = stored;
  record.update(json(*loaded));
  return record;
}

void Call::SavePlayer() {
  if (!loaded) return;
  loaded->latest = LatestTime();
  store.Run("UPDATE players SET record = ? WHERE id = ?", PlayerToStore().dump(), playerId);
}

int64_t Call::LatestTime() { return std::max(now, player().latest); }

int64_t Call::MadeAt() const {
  constexpr int64_t kLongestWait = 7 * kDay;
  return asked >= now - kLongestWait && asked <= now ? asked : now;
}

std::string Call::Param(std::string_view name) const {
  const std::vector<std::string> values = Params(name);
  return values.empty() ? "" : values[0];
}

std::vector<std::string> Call::Params(std::string_view name) const {
  std::vector<std::string> values;
  for (const auto& [key, value] : query) {
    if (key == name) values.push_back(value);
  }
  return values;
}

json Call::Page(const std::vector<json>& all) const {
  const auto number = [&](const char* name, size_t fallback) {
    const std::string text = Param(name);
    std::from_chars(text.data(), text.data() + text.size(), fallback);
    return std::min(fallback, all.size());
  };
  const size_t from = number("_offset", 0), count = std::min(number("_limit", all.size()), all.size() - from);
  return {{"values", std::vector<json>(all.begin() + from, all.begin() + from + count)},
          {"totalCount", all.size()}};
}

std::optional<json> Call::Find(RecordKind kind, std::string_view id) {
  auto row = store.Query("SELECT record FROM things WHERE player = ? AND kind = ? AND id = ?", playerId,
                         kind.name, id);
  return row.Next() ? std::optional(json::parse(row.Text(0))) : std::nullopt;
}

std::vector<json> Call::All(RecordKind kind) {
  std::vector<json> records;
  auto row = store.Query("SELECT record FROM things WHERE player = ? AND kind = ?", playerId, kind.name);
  while (row.Next()) records.push_back(json::parse(row.Text(0)));
  return records;
}

void Call::Put(RecordKind kind, std::string_view id, const json& record) {
  store.Run("INSERT OR REPLACE INTO things VALUES(?, ?, ?, ?)", playerId, kind.name, id, record.dump());
}

void Call::Remove(RecordKind kind, std::string_view id) {
  store.Run("DELETE FROM things WHERE player = ? AND kind = ? AND id = ?", playerId, kind.name, id);
}

}  // namespace server
