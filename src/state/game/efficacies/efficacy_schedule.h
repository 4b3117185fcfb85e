#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

namespace state {

// Reminds the player 30, 15 and 1 minutes before an efficacy ends, and when it has ended. At most one
// reminder is shown per frame; if several are due, the others follow in later frames.
class EfficacySchedule {
 public:
  using OnFinish = std::function<void(const std::string& name, int icon, int secondsBeforeEnd)>;
  explicit EfficacySchedule(OnFinish onFinish) : onFinish_(std::move(onFinish)) {}

  // Sets the reminders for an efficacy, in place of those for another one of the same kind and bit. Reminders
  // whose time has passed are left out.
  void SetEfficacy(const std::string& efficacyName, int efficacyKind, int efficacyBit, int efficacyIcon,
                   std::int64_t finishTime);
  // Adds a reminder, which replaces an earlier one with the same key.
  void AddReminder(const std::string& key, const std::string& efficacyName, int efficacyIcon,
                   std::int64_t currentTime, std::int64_t finishTime, int scheduleTime);
  // To be called once a frame.
  void Update();

 private:
  struct Reminder {
    std::string efficacyName;
    int efficacyIcon;
    std::int64_t checkTime;  // when the reminder is due
    int scheduleTime;        // seconds before the end of the efficacy
  };
  using Reminders = std::map<std::string, Reminder>;

  OnFinish onFinish_;
  Reminders reminders_;
  Reminders::iterator next_ = reminders_.end();  // the earliest reminder; invalid while dirty_ is set
  bool dirty_ = false;
};

}  // namespace state
