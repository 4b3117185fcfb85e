#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "field/effects/effect_manager.h"
#include "field/effects/energy_flight.h"
#include "framework/objects/singleton.h"

namespace field {

// Boxes that the player gets: one appears, stands for a moment, and what it held flies to a target.
class TreasureBoxEffectManager : public framework::SingletonBehaviour<TreasureBoxEffectManager> {
 public:
  void Put(const std::string& uniqId, int modelId, const glm::vec3& position,
           const glm::vec3& lookAtPosition);
  // One with nothing in it goes up in a puff. There are two types, of several models that take turns.
  void PutNonEffective(int type, const glm::vec3& position, const glm::vec3& lookAtPosition);

  // While there is no target, everything waits. Follows the caller from frame to frame.
  static void SetTargetPosition(const std::optional<glm::vec3>& position);
  // Asked on the way to the target, until it answers true.
  using OnArrive = std::function<bool(const glm::vec3& position)>;
  static void SetListenerOfFinish(OnArrive call);
  static void Clear();
  static bool IsBusy();  // until the last of it has arrived

  void OnUpdate() override;

 protected:
  void OnCreateSingleton() override;
  void OnDestroySingleton() override { ResetSchedule(); }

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
  bool Advance(const std::shared_ptr<Schedule>& schedule, float delta);  // true when it has ended
  void ResetSchedule();

  std::vector<std::shared_ptr<Schedule>> m_ScheduleList;
  std::optional<glm::vec3> m_TargetPosition;
  OnArrive m_OnArrive;
  unsigned m_NonEffectiveCounter = 0;
  std::minstd_rand m_Random{std::random_device()()};
};

}  // namespace field
