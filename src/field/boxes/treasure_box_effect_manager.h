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

// Shows the boxes that the player gets: a box appears, stands for a moment, and its content flies to a
// target.
class TreasureBoxEffectManager : public engine::Component {
 public:
  explicit TreasureBoxEffectManager(const Map& map) : map_(map) {}

  void Put(const std::string& uniqId, int modelId, const glm::vec3& position,
           const glm::vec3& lookAtPosition);
  // Shows an empty box, which disappears in a puff.
  void PutNonEffective(const glm::vec3& position, const glm::vec3& lookAtPosition);

  // Sets the target, which may move from frame to frame. Without a target, all boxes wait.
  void SetTargetPosition(const std::optional<glm::vec3>& position) { targetPosition_ = position; }
  // Called every frame while the content approaches the target, until it returns true.
  using OnArrive = std::function<bool(const glm::vec3& position)>;
  void SetListenerOfFinish(OnArrive call) { onArrive_ = std::move(call); }
  void Clear();
  bool IsBusy() const { return !boxes_.empty(); }  // true until the last content has arrived

  void OnCreate() override;
  void OnDestroy() override { Clear(); }
  void OnUpdate() override;

 private:
  struct Schedule {
    std::string uniqId;
    int modelId = 0;
    glm::vec3 position{0};
    bool got = true;
    float time = 0;  // seconds left for the box, later for the effect at the target
    bool check = true;
    bool isFlying = false;  // the box has disappeared, and its content is on its way
    EnergyFlight flight{};
    EffectManager::Player effect{};
  };
  void Start(Schedule schedule, const glm::vec3& lookAtPosition);
  void TakeAway(const std::string& uniqId) const;
  bool Advance(const std::shared_ptr<Schedule>& schedule, float delta);  // returns true when the box is done

  const Map& map_;
  std::vector<std::shared_ptr<Schedule>> boxes_;
  std::optional<glm::vec3> targetPosition_;
  OnArrive onArrive_;
  unsigned nonEffectiveCounter_ = 0;
  std::minstd_rand random_{std::random_device()()};
};

}  // namespace field
