#pragma once

#include <algorithm>
#include <memory>
#include <vector>

namespace state {

enum class GameEventType { None };

class IEventInformation {
 public:
  virtual ~IEventInformation() = default;
  virtual int EventId() const = 0;
  virtual GameEventType EventType() const = 0;
  virtual bool EnableReward() const = 0;
  virtual bool IsAvailable() const = 0;
};

// The special events of this session, and how the screens show them. There are none yet.
class EventWork {
 public:
  struct EventStateInformation {
    bool forceUpdate = false, isAppear = false;
  };
  EventStateInformation eventStateInformation;

  std::vector<std::shared_ptr<IEventInformation>> events;
  // Returns null if no event has the id.
  std::shared_ptr<IEventInformation> GetEventInformation(int id) const {
    const auto found = std::ranges::find_if(events, [id](const auto& e) { return e->EventId() == id; });
    return found == events.end() ? nullptr : *found;
  }
  bool HasEvent(int eventId) const { return GetEventInformation(eventId) != nullptr; }
};

}  // namespace state
