#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

namespace state {

// Reminds the player half an hour, a quarter of an hour and a minute before an efficacy ends, and when it has
// ended. One reminder falls due in a frame at most; those that are due together come one after another.
class EfficacySchedule {
 public:
  using OnFinish = std::function<void(const std::string& name, int icon, int secondsBeforeEnd)>;
  explicit EfficacySchedule(OnFinish onFinish) : onFinish_(std::move(onFinish)) {}

  // Takes the place of the reminders for the same kind and bit. Those whose moment has passed are left out.
  void SetEfficacy(const std::string& efficacyName, int efficacyKind, int efficacyBit, int efficacyIcon,
                   std::int64_t finishTime);
  // One reminder; takes the place of the one with its key.
  void AddReminder(const std::string& key, const std::string& efficacyName, int efficacyIcon,
                   std::int64_t currentTime, std::int64_t finishTime, int scheduleTime);
  // Once a frame.
  void Update();

 private:
  struct Reminder {
    std::string efficacyName;
    int efficacyIcon;
    std::int64_t checkTime;  // when it falls due
    int scheduleTime;        // seconds before the end
  };
  using Reminders = std::map<std::string, Reminder>;

  OnFinish onFinish_;
  Reminders reminders_;
  Reminders::iterator next_ = reminders_.end();  // the earliest, unless dirty
  bool dirty_ = false;
};

}  // namespace state
