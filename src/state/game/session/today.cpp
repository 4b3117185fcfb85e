#include "state/game/session/today.h"

#include <algorithm>
#include <utility>

#include "framework/records/json.h"
#include "framework/records/make_shape.h"
#include "save/player_save.h"
#include "save/progress.h"
#include "state/game/reading/reading.h"
#include "state/game/session/profile.h"

namespace state {

BOOST_DESCRIBE_STRUCT(DayBegin, (), (day, moveDistance, blockArea))

namespace {

using Kept = framework::Json<DayBegin>;

DayBegin ReadDayBegin(const std::string& kept) try {
  return kept.empty() ? DayBegin() : Kept::Deserialize(kept).value_or(DayBegin());
} catch (const framework::JsonError&) {
  return {};  // the saved day is damaged: a new one begins
}

}  // namespace

void Today::Begin() {
  if (begin_) return;
  begin_ = ReadDayBegin(session_.save.progress.dayBegin);
  Update();
}

void Today::Update() {
  const std::int64_t day = DayOf(Now()).time_since_epoch().count();
  if (!begin_ || day == begin_->day) return;
  begin_ = DayBegin{day, profile_.totalMoveDistance, profile_.totalBlockArea};
  Keep();
}

void Today::SetMoveDistance(std::int64_t metres) {
  Update();
  const std::int64_t begin = profile_.totalMoveDistance - metres;
  if (!begin_ || std::exchange(begin_->moveDistance, begin) == begin) return;
  Keep();
}

void Today::Keep() {
  save::Progress& progress = session_.save.progress;
  progress.dayBegin = Kept::Serialize(*begin_);
  progress.Save();
}

std::int64_t Today::moveDistance() const {
  return begin_ ? std::max<std::int64_t>(0, profile_.totalMoveDistance - begin_->moveDistance) : 0;
}
std::int64_t Today::blockArea() const {
  return begin_ ? std::max<std::int64_t>(0, profile_.totalBlockArea - begin_->blockArea) : 0;
}

}  // namespace state
