#pragma once

#include <optional>
#include <vector>

#include "server/call.h"

namespace server {

// From where the player was last, as far as nobody could have driven it.
struct Stretch {
  double speed = 0;  // metres a second
  bool is_walked = true;
  int64_t metres = 0, points = 0;
};
Stretch StretchTo(Call& call, const town::Place& place, int64_t time);
// Counts it, which brings walking points.
Stretch WalkTo(Call& call, const town::Place& place, int64_t time);

// Visits blocks there, on the way to where the server next hears of the player: so it knows of the turns.
void PassBy(Call& call, const town::Place& place);

// Metres of this day, whenever they were told.
int64_t WalkedToday(Call& call);

// A position of an earlier time.
struct WayPoint {
  town::Place place;
  int64_t time = 0;
};
// How many of them can be judged, if others follow: the last ones may have leapt away.
size_t CountSure(const std::vector<WayPoint>& points);
// The same positions, without their tremble. None for one that has leapt away and come back, faster than
// anybody runs.
std::vector<std::optional<town::Place>> Steady(Call& call, const std::vector<WayPoint>& points);

// What the game tells of an earlier time comes point by point, and perhaps again: in other files, in another
// order, from another device. Each moment of it counts once.
class LateWay {
 public:
  explicit LateWay(Call& call);

  struct Step {
    int64_t metres = 0;                // that nothing has told of before
    bool was_counted = false;          // a part of it, by what told less of it
    std::vector<town::Place> between;  // on the way there, where the last point is far off
  };
  // None for a moment that was told before.
  std::optional<Step> GoTo(const town::Place& place, int64_t time, bool is_ride);

 private:
  Call& call_;
  WayEnd last_;          // point
  int64_t since_;        // when the way has come to where it ends now
  int64_t rode_ = 0;     // when the player was last seen on a ride
  bool is_slow_ = true;  // as one who walks or runs
};

// The way counts from there.
void BeginAt(Call& call, const town::Place& place, int64_t time);

// Whether the player comes there faster than anybody runs. Asked for one place of a way after the other.
bool IsRide(const Call& call, Pace& pace, const town::Place& place, int64_t time);

}  // namespace server
