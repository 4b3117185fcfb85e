#include "server/clock.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "server/player.h"
#include "server/things.h"

namespace server {

namespace {

constexpr int64_t kShortestLeap = 60;  // seconds: less is nobody's loss

// What the clock says, and what nobody can set: for how long the machine has run since its start.
struct Reading {
  int64_t time = 0, running = 0;
  std::string start;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Reading, time, running, start)

Reading ReadAt(int64_t time) {
  Reading reading;
  reading.time = time;
  std::ifstream("/proc/uptime") >> reading.running;
  std::ifstream("/proc/sys/kernel/random/boot_id") >> reading.start;
  return reading;
}

// Of a time in which nobody has played, a day counts: a longer one may be the clock's, and whoever was away
// for long finds what waited.
int64_t SecondsBetween(const Reading& from, const Reading& to) {
  const bool is_known = !to.start.empty() && from.start == to.start;
  return std::clamp<int64_t>(is_known ? to.running - from.running : to.time - from.time, 0, kDay);
}

struct Leap {
  int64_t seconds, now;
  int64_t before() const { return now - seconds; }  // what the clock would say without it
};

// What has happened can't lie ahead.
void MovePast(const Leap& leap, int64_t& time) {
  if (time > leap.now) time = std::min(time + leap.seconds, leap.now);
}

void Move(const Leap& leap, Player& player) {
  for (int64_t* time : {&player.points_at, &player.last_wow, &player.last_harvest}) MovePast(leap, *time);
  for (auto& [id, time] : player.achieved) MovePast(leap, time);
  player.greeted_on = std::min(player.greeted_on, DayOf(leap.now));
  for (Efficacy& efficacy : player.efficacies) {
    const bool runs = efficacy.end() > leap.before();
    if (runs || efficacy.applied > leap.now) efficacy.applied += leap.seconds;
  }
}

void MovePlayers(Store& store, const Leap& leap) {
  std::vector<std::pair<std::string, Player>> players;
  {
    auto row = store.Query("SELECT id, record FROM players");
    while (row.Next()) players.emplace_back(row.Text(0), nlohmann::json::parse(row.Text(1)).get<Player>());
  }
  for (auto& [id, player] : players) {
    Move(leap, player);
    store.Run("UPDATE players SET record = ? WHERE id = ?", nlohmann::json(player).dump(), id);
  }
}

struct Times {
  Kind kind;
  const char* member;
  int64_t unit = 1;     // parts of a second
  bool is_end = false;  // until when something is there
};
constexpr Times kTimes[] = {{kinds::kMessage, "$.expire", 1, true},
                            {kinds::kMessage, "$.created"},
                            {kinds::kPresent, "$.expire", 1, true},
                            {kinds::kPresent, "$.created"},
                            {kinds::kRecovery, "$.validUntilMsec", 1000, true},
                            {kinds::kCheckin, "$.first", 1000},
                            {kinds::kCheckin, "$.last", 1000},
                            {kinds::kNote, "$.created"},
                            {kinds::kNote, "$.updated"},
                            {kinds::kAchievement, "$"}};

// What was walked on a day that is still to come would be missing from it.
void MoveWays(Store& store, const Leap& leap) {
  constexpr double kHour = 3600;
  store.Run("UPDATE OR REPLACE ways SET hour = hour + ? WHERE hour > ?",
            std::llround(double(leap.seconds) / kHour), leap.now / int64_t(kHour));
  const int64_t today = DayOf(leap.now);
  store.Run(
      "INSERT INTO days SELECT player, min(day + ?1, ?2), sum(metres), sum(told), sum(free_paints) FROM days "
      "WHERE day > ?2 GROUP BY 1, 2 ON CONFLICT(player, day) DO UPDATE SET metres = metres + "
      "excluded.metres, "
      "told = told + excluded.told, free_paints = free_paints + excluded.free_paints",
      std::llround(double(leap.seconds) / double(kDay)), today);
  store.Run("DELETE FROM days WHERE day > ?", today);
}

void MoveAll(Store& store, const Leap& leap) {
  MovePlayers(store, leap);
  MoveWays(store, leap);
  for (const Times& times : kTimes) {
    store.Run(
        "UPDATE things SET record = json_set(record, ?1, (record ->> ?1) + ?2) "
        "WHERE kind = ?3 AND (record ->> ?1) > ?4",
        times.member, leap.seconds * times.unit, times.kind.name, times.is_end ? 0 : leap.now * times.unit);
  }
  store.Run(
      "UPDATE blocks SET visited = visited + (visited > ?2) * ?1, harvested = harvested + (harvested > ?2) * "
      "?1 WHERE visited > ?2 OR harvested > ?2",
      leap.seconds, leap.now);
  store.Run("UPDATE players SET created = created + ?1 WHERE created > ?2", leap.seconds, leap.now);
  store.Run("UPDATE answers SET time = time + ?1 WHERE time > ?2", leap.seconds, leap.now);
}

void KeepReading(Store& store, const Reading& reading) {
  store.Run("INSERT OR REPLACE INTO things VALUES('', ?, '', ?)", kinds::kClock.name,
            nlohmann::json(reading).dump());
}

}  // namespace

void FollowClock(Store& store, int64_t now) {
  std::optional<Reading> last;
  {
    auto row = store.Query("SELECT record FROM things WHERE player = '' AND kind = ?", kinds::kClock.name);
    if (row.Next()) last = nlohmann::json::parse(row.Text(0)).get<Reading>();
  }
  if (last && std::abs(now - last->time) < kShortestLeap) return;
  const Reading reading = ReadAt(now);
  const Leap leap{last ? now - last->time - SecondsBetween(*last, reading) : 0, now};
  if (std::abs(leap.seconds) < kShortestLeap) {
    try {
      KeepReading(store, reading);
    } catch (const framework::UnwritableFile&) {  // the last one does as well
    }
    return;
  }
  Store::Transaction transaction(store);
  MoveAll(store, leap);
  KeepReading(store, reading);
  transaction.Commit();
}

}  // namespace server
