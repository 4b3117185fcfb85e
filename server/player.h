#pragma once

#include <cstdint>
#include <limits>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "server/stored_as_json.h"

namespace masterdata {
enum class AchievementType : std::int8_t;
enum class EfficacyKind : std::int32_t;
}  // namespace masterdata

namespace server {

class Call;

// The things that goals count.
using Counter = masterdata::AchievementType;

// Days as the game counts them, in Japan's time zone.
constexpr int64_t kDay = 86400, kJapan = 9 * 3600;  // seconds; kJapan: offset from UTC
inline int64_t DayOf(int64_t time) { return (time + kJapan) / kDay; }
// Seconds for which the server keeps things that have ended. They are deleted so late because the machine's
// clock may be wrong for a while.
constexpr int64_t kForGood = 2 * 366 * kDay;

struct Efficacy {
  int id = 0;
  int64_t applied = 0, duration = 0;
  int64_t early = std::numeric_limits<int64_t>::max();  // start, if the clock was set back after it
  int64_t begin(int64_t now) const { return applied <= now ? applied : early; }
  int64_t end() const { return applied + duration; }
  bool runs(int64_t time) const { return begin(time) <= time && time - begin(time) < duration; }
};

// The server's data about a player, except for blocks and records. Times are in Unix seconds.
struct Player {
  std::string name;
  int skin = 0, sex = 1;
  int64_t experience = 0;
  int64_t paid_stones = 0, free_stones = 0, gold = 0;
  int64_t points = 0, points_at = 0;  // walking points at the time points_at; they recover by themselves
  int64_t largest_block = 0, area = 0, distance = 0;
  int64_t last_wow = 0;
  int64_t notes_left = 10, inventory = 100;
  int64_t untold_metres = 0, untold_points = 0;  // earned by walking since the last report
  std::set<int64_t> unsettled;                   // days for which more positions may arrive
  int64_t greeted_on = 0;                        // the last day on which the player was greeted
  int64_t latest = 0;                            // the latest time that the clock has shown
  int64_t prepaid_paints = 0;
  std::vector<int> appeals;
  std::vector<Efficacy> efficacies;
  std::map<Counter, int64_t> counters;
  std::map<int, int64_t> spots;       // visits by the spots' attributes, when goals were last checked
  std::map<int64_t, int64_t> starts;  // total distance when an event began or ended, by that time
  std::map<int, int64_t> achieved;    // when each goal was achieved
};

STORED_AS_JSON(Efficacy, id, applied, duration, early)
STORED_AS_JSON(Player, name, skin, sex, experience, paid_stones, free_stones, gold, points, points_at,
               largest_block, area, distance, last_wow, notes_left, inventory, untold_metres, untold_points,
               unsettled, greeted_on, latest, prepaid_paints, appeals, efficacies, counters, spots, starts,
               achieved)

// Reads, adds and spends walking points. SpendPoints returns false if there are too few.
int64_t PointsOf(Call& call);
void AddPoints(Call& call, int64_t points);
bool SpendPoints(Call& call, int64_t points);

// Spends free stones first. Refuses the request if there are too few.
void SpendStones(Call& call, int64_t stones);

// Adds experience. Returns the walk stones that the player gets for reaching new ranks.
int64_t AddExperience(Call& call, int64_t experience);

// Returns the walk stones from fields since midnight.
int64_t HarvestOfToday(Call& call);

// Starts an efficacy from the master data; only one of each kind runs at a time. If the player pays for one
// that is already running, it lasts longer. Refuses one of which half would be over by now if it had started
// when the player asked for it: without a connection, the request may arrive when nobody is walking any more.
void StartEfficacy(Call& call, int id, int64_t times = 1);
bool HasEfficacy(Call& call, masterdata::EfficacyKind kind, int64_t time);  // `time` may not be in the future

// The radius in metres in which walking visits blocks, now or at an earlier time.
double CircleOf(Call& call);
double CircleAt(Call& call, int64_t time);

// Reads a player's new name, and refuses it if it is unreadable or too long.
std::string NameOf(const nlohmann::json& body);
// Removes emoji, and their invisible characters, as the game does when players enter a name.
std::string TypableName(std::string_view name);

// Return records that are part of many replies.
nlohmann::json PlayerRecord(Call& call);
nlohmann::json EfficacyRecords(Call& call);
nlohmann::json StoneRecord(Call& call, int64_t earned = 0, int64_t spent = 0);
nlohmann::json BadgeRecord(Call& call);
nlohmann::json PointsRecord(Call& call);
nlohmann::json HarvestRecord(Call& call);

}  // namespace server
