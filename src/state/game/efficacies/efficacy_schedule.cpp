#include "state/game/efficacies/efficacy_schedule.h"

#include <algorithm>

#include "framework/objects/call.h"
#include "state/game/reading/reading.h"

namespace state {

void EfficacySchedule::SetEfficacy(const std::string& efficacyName, int efficacyKind, int efficacyBit,
                                   int efficacyIcon, std::int64_t finishTime) {
  constexpr int kSecondsBeforeEnd[] = {0, 60, 900, 1800};
  const std::string key = std::to_string(efficacyKind * 10000 + efficacyBit);
  int number = 0;
  for (const int seconds : kSecondsBeforeEnd) {
    AddDictionary(key + std::to_string(number++), efficacyName, efficacyIcon, Now(), finishTime, seconds);
  }
}

void EfficacySchedule::AddDictionary(const std::string& key, const std::string& efficacyName,
                                     int efficacyIcon, std::int64_t currentTime, std::int64_t finishTime,
                                     int scheduleTime) {
  const std::int64_t checkTime = finishTime - scheduleTime;
  if (currentTime < checkTime) {
    m_WorkDictionary[key] = {efficacyName, efficacyIcon, checkTime, scheduleTime};
  } else if (m_WorkDictionary.erase(key) == 0) {
    return;
  }
  m_Dirty = true;
}

void EfficacySchedule::Update() {
  if (std::exchange(m_Dirty, false)) {
    m_Next = std::ranges::min_element(m_WorkDictionary, {}, [](const auto& e) { return e.second.checkTime; });
  }
  if (m_Next == m_WorkDictionary.end() || Now() < m_Next->second.checkTime) return;
  const Work due = m_Next->second;
  m_WorkDictionary.erase(m_Next);
  m_Dirty = true;
  framework::Call(m_OnFinish, due.efficacyName, due.efficacyIcon, due.scheduleTime);
}

}  // namespace state
