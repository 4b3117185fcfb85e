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
  return {};  // damaged: the day begins now
}

}  // namespace

void Today::Begin() {
  if (m_Begin) return;
  m_Begin = ReadDayBegin(m_Session.save.progress.dayBegin);
  Update();
}

void Today::Update() {
  const std::int64_t day = DayOf(Now()).time_since_epoch().count();
  if (!m_Begin || day == m_Begin->day) return;
  m_Begin = DayBegin{day, m_Profile.totalMoveDistance, m_Profile.totalBlockArea};
  Keep();
}

void Today::SetMoveDistance(std::int64_t metres) {
  Update();
  const std::int64_t begin = m_Profile.totalMoveDistance - metres;
  if (!m_Begin || std::exchange(m_Begin->moveDistance, begin) == begin) return;
  Keep();
}

void Today::Keep() {
  save::Progress& progress = m_Session.save.progress;
  progress.dayBegin = Kept::Serialize(*m_Begin);
  progress.Save();
}

std::int64_t Today::moveDistance() const {
  return m_Begin ? std::max<std::int64_t>(0, m_Profile.totalMoveDistance - m_Begin->moveDistance) : 0;
}
std::int64_t Today::blockArea() const {
  return m_Begin ? std::max<std::int64_t>(0, m_Profile.totalBlockArea - m_Begin->blockArea) : 0;
}

}  // namespace state
