#pragma once

#include <cstdint>
#include <vector>

#include "network/request/shared_records.h"
#include "state/game/session/session_context.h"

namespace state {

// The circle around the player. Walking visits the blocks inside it. Its radius depends on the player's rank;
// convenient functions and efficacies widen it.
class Circle {
 public:
  using Efficacies = std::vector<network::records::FieldEfficacy>;

  explicit Circle(const SessionContext& session) : session_(session) {}

  float radius() const;                                         // the current radius
  const Efficacies& efficacies() const { return efficacies_; }  // the efficacies that widen the circle
  // Returns the radius at another time, with the efficacies of that time if they are given.
  float GetRadiusByUnixTime(std::int64_t unixTime, const Efficacies* efficacies = nullptr) const;

  void SetRank(float radius, bool hasConvenientFunctions);
  void ClearEfficacies() { efficacies_.clear(); }
  void AddEfficacy(const network::records::FieldEfficacy& efficacy) { efficacies_.push_back(efficacy); }

 private:
  const SessionContext& session_;
  float rankRadius_ = 0;  // radius by the player's rank; 0: no player yet
  bool hasConvenientFunctions_ = false;
  Efficacies efficacies_;
};

}  // namespace state
