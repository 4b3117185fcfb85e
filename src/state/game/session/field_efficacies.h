#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/event.h"
#include "network/request/shared_records.h"
#include "state/game/efficacies/efficacy_schedule.h"
#include "state/game/session/session_context.h"

namespace masterdata {
enum class EfficacyKind : std::int32_t;
}

namespace state {

class Circle;

// The efficacies that the player has, at most one of each kind.
class FieldEfficacies {
 public:
  using Efficacies = std::vector<network::records::FieldEfficacy>;

  FieldEfficacies(SessionContext& session, Circle& circle);

  const std::map<masterdata::EfficacyKind, network::records::FieldEfficacy>& byKind() const {
    return byKind_;
  }
  const network::records::FieldEfficacy* Find(masterdata::EfficacyKind kind) const;
  bool ContainsEfficacyKind(masterdata::EfficacyKind kind) const { return byKind_.contains(kind); }
  bool IsRunning(masterdata::EfficacyKind kind) const;  // false once the efficacy's time is over

  // Raised as a reminder before an efficacy ends, with its name, its icon and the seconds that are left.
  engine::Event<const std::string&, int, int> onTimerFinish;
  void UpdateTime() { schedule_.Update(); }

  void Reflect(const std::optional<Efficacies>& efficacies);

 private:
  void Add(const network::records::FieldEfficacy& efficacy);

  SessionContext& session_;
  Circle& circle_;
  ReplyOrder order_;
  std::map<masterdata::EfficacyKind, network::records::FieldEfficacy> byKind_;
  EfficacySchedule schedule_;
};

}  // namespace state
