#pragma once

#include <cstdint>
#include <limits>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <string>
#include <vector>

namespace masterdata {
enum class AchievementType : std::int8_t;
enum class EfficacyKind : std::int32_t;
}  // namespace masterdata

namespace server {

class Call;

// What goals count.
using Counter = masterdata::AchievementType;

// Days as the game counts them: those of Japan.
constexpr int64_t kDay = 86400, kJapan = 9 * 3600;  // seconds; its clocks are ahead by so many
inline int64_t DayOf(int64_t time) { return (time + kJapan) / kDay; }
// For so long, what is over is only hidden, not deleted: the machine's clock may be wrong for a while.
constexpr int64_t kForGood = 2 * 366 * kDay;

struct Efficacy {
  int id = 0;
  int64_t applied = 0, duration = 0;
  int64_t early = std::numeric_limits<int64_t>::max();  // when it began by a clock that was behind
  int64_t begin(int64_t now) const { return applied <= now ? applied : early; }
  int64_t end() const { return applied + duration; }
  bool runs(int64_t time) const { return begin(time) <= time && time - begin(time) < duration; }
};

// What the server keeps of a player beside the blocks and the things in the store. Times in Unix seconds.
struct Player {
  std::string name;
  int skin = 0, sex = 1;
  int64_t experience = 0;
  int64_t paid_stones = 0, free_stones = 0, gold = 0;
  int64_t points = 0, points_at = 0;  // walking points at a time; they grow by themselves
  int64_t largest_block = 0, area = 0, distance = 0;
  int64_t last_wow = 0;
  int64_t notes_left = 10, inventory = 100;
  int64_t untold_metres = 0, untold_points = 0;  // that walking has brought since the last report
  std::set<int64_t> unsettled;                   // days of which more may be told
  int64_t greeted_on = 0;                        // the last day that was counted
  int64_t latest = 0;                            // that the clock has told so far
  int64_t prepaid_paints = 0;
  std::vector<int> appeals;
  std::vector<Efficacy> efficacies;
  std::map<Counter, int64_t> counters;
  std::map<int, int64_t> spots;       // visited ones by attribute, as far as goals have asked since the last
  std::map<int64_t, int64_t> starts;  // metres walked before an event began, or ended, by that time
  std::map<int, int64_t> achieved;    // when, by achievement
};

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Efficacy, id, applied, duration, early)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Player, name, skin, sex, experience, paid_stones, free_stones,
                                                gold, points, points_at, largest_block, area, distance,
                                                last_wow, notes_left, inventory, untold_metres, untold_points,
                                                unsettled, greeted_on, latest, prepaid_paints, appeals,
                                                efficacies, counters, spots, starts, achieved)

// Walking points now, and spending them; false when there are too few.
int64_t PointsOf(Call& call);
void AddPoints(Call& call, int64_t points);
bool SpendPoints(Call& call, int64_t points);

// Free stones go first. Refuses a player who has too few.
void SpendStones(Call& call, int64_t stones);

// Returns the walk stones that new ranks brought.
int64_t AddExperience(Call& call, int64_t experience);

// The walk stones that fields have brought since midnight.
int64_t HarvestOfToday(Call& call);

// Timed effects, by the rows of the master data: one of a kind at a time. An effect that is paid for while
// another runs makes that last longer.
void StartEfficacy(Call& call, int id, int64_t times = 1);
bool HasEfficacy(Call& call, masterdata::EfficacyKind kind, int64_t time);  // now, or earlier

// Radius in metres within which walking visits blocks: now, or as wide as it was.
double CircleOf(Call& call);
double CircleAt(Call& call, int64_t time);

// The name that a player wants; refused when it can't be read or is too long.
std::string NameOf(const nlohmann::json& body);

// The records that many replies share.
nlohmann::json PlayerRecord(Call& call);
nlohmann::json EfficacyRecords(Call& call);
nlohmann::json StoneRecord(Call& call, int64_t earned = 0, int64_t spent = 0);
nlohmann::json BadgeRecord(Call& call);
nlohmann::json PointsRecord(Call& call);
nlohmann::json HarvestRecord(Call& call);

}  // namespace server
