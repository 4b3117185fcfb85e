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

namespace state {

class Circle;

// The efficacies that run for the player, at most one of a kind.
class FieldEfficacies {
 public:
  using Efficacies = std::vector<network::records::FieldEfficacy>;

  FieldEfficacies(SessionContext& session, Circle& circle);

  const std::map<int, network::records::FieldEfficacy>& byKind() const { return byKind_; }
  const network::records::FieldEfficacy* Find(int kind) const;
  bool ContainsEfficacyKind(int kind) const { return byKind_.contains(kind); }
  bool EnableEfficacyKind(int kind) const;  // and its time isn't over

  // Reminders before an efficacy ends: its name, its icon, the seconds that are left.
  engine::Event<const std::string&, int, int> onTimerFinish;
  void UpdateTime() { schedule_.Update(); }

  void Reflect(const std::optional<Efficacies>& efficacies);

 private:
  void Add(const network::records::FieldEfficacy& efficacy);

  SessionContext& session_;
  Circle& circle_;
  ReplyOrder order_;
  std::map<int, network::records::FieldEfficacy> byKind_;
  EfficacySchedule schedule_;
};

}  // namespace state
