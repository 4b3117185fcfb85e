#pragma once

#include <cstdint>
#include <optional>

#include "engine/scene/event.h"
#include "state/game/session/session_context.h"

namespace network::records {
struct Harvest;
}

namespace state {

// The walk stones that the player has harvested today. The server counts them, up to a maximum.
class HarvestOfDay {
 public:
  explicit HarvestOfDay(const SessionContext& session) : session_(session) {}

  std::int64_t earned() const { return earned_; }
  std::int64_t earnedMax() const { return earnedMax_; }
  bool isOver() const;  // whether nothing more can be harvested today
  // Raised when the player has harvested more stones, unless the maximum was reached before.
  engine::Event<std::int64_t /*earned*/, std::int64_t /*earnedMax*/> onEarned;

  void Reflect(const std::optional<network::records::Harvest>& harvest);

 private:
  const SessionContext& session_;
  std::optional<std::int64_t> updated_;  // time of the day's first record; empty before any record
  std::int64_t earned_ = 0, earnedMax_ = 0;
};

}  // namespace state
