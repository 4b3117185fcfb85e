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
    AddReminder(key + std::to_string(number++), efficacyName, efficacyIcon, Now(), finishTime, seconds);
  }
}

void EfficacySchedule::AddReminder(const std::string& key, const std::string& efficacyName, int efficacyIcon,
                                   std::int64_t currentTime, std::int64_t finishTime, int scheduleTime) {
  const std::int64_t checkTime = finishTime - scheduleTime;
  if (currentTime < checkTime) {
    reminders_[key] = {efficacyName, efficacyIcon, checkTime, scheduleTime};
  } else if (reminders_.erase(key) == 0) {
    return;
  }
  dirty_ = true;
}

void EfficacySchedule::Update() {
  if (std::exchange(dirty_, false)) {
    next_ = std::ranges::min_element(reminders_, {}, [](const auto& e) { return e.second.checkTime; });
  }
  if (next_ == reminders_.end() || Now() < next_->second.checkTime) return;
  const Reminder due = next_->second;
  reminders_.erase(next_);
  dirty_ = true;
  framework::Call(onFinish_, due.efficacyName, due.efficacyIcon, due.scheduleTime);
}

}  // namespace state
