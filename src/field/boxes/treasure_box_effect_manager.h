#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "engine/scene/object.h"
#include "field/effects/effect_manager.h"
#include "field/effects/energy_flight.h"

namespace field {

struct Map;

// Boxes that the player gets: one appears, stands for a moment, and what it held flies to a target.
class TreasureBoxEffectManager : public engine::Component {
 public:
  explicit TreasureBoxEffectManager(const Map& map) : map_(map) {}

  void Put(const std::string& uniqId, int modelId, const glm::vec3& position,
           const glm::vec3& lookAtPosition);
  // An empty box goes up in a puff. There are two types, of several models that take turns.
  void PutNonEffective(int type, const glm::vec3& position, const glm::vec3& lookAtPosition);

  // While there is no target, everything waits. Follows the caller from frame to frame.
  void SetTargetPosition(const std::optional<glm::vec3>& position) { targetPosition_ = position; }
  // Asked on the way to the target, until it answers true.
  using OnArrive = std::function<bool(const glm::vec3& position)>;
  void SetListenerOfFinish(OnArrive call) { onArrive_ = std::move(call); }
  void Clear();
  bool IsBusy() const { return !boxes_.empty(); }  // until the last of it has arrived

  void OnCreate() override;
  void OnDestroy() override { Clear(); }
  void OnUpdate() override;

 private:
  struct Schedule {
    std::string uniqId;
    int modelId = 0;
    glm::vec3 position{0};
    bool got = true;
    float time = 0;  // left for the box, and again at the target
    bool check = true;
    bool isFlying = false;  // the box has gone, and what it held is on its way
    EnergyFlight flight{};
    EffectManager::Player effect{};
  };
  void Start(Schedule schedule, const glm::vec3& lookAtPosition);
  void TakeAway(const std::string& uniqId) const;
  bool Advance(const std::shared_ptr<Schedule>& schedule, float delta);  // true when it has ended

  const Map& map_;
  std::vector<std::shared_ptr<Schedule>> boxes_;
  std::optional<glm::vec3> targetPosition_;
  OnArrive onArrive_;
  unsigned nonEffectiveCounter_ = 0;
  std::minstd_rand random_{std::random_device()()};
};

}  // namespace field
