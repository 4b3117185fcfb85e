#pragma once

#include <array>
#include <functional>
#include <optional>
#include <random>

#include "engine/render/drawable.h"
#include "engine/render/mesh.h"
#include "engine/scene/object.h"
#include "field/effects/energy_flight.h"
#include "field/meshes/mesh_plan.h"

namespace field {

struct Map;

// Glowing balls that burst out of a painted block, bounce, shoot up and fly to a target: what the player
// earns. All of them are one mesh, of which only positions and colours change.
class EnergyBallManager : public engine::Component {
 public:
  explicit EnergyBallManager(const Map& map) : map_(map) {}

  enum class Kind { None, Hp, Mp };

  // A burst over one ground of a block, which stands at `relativeShift`.
  void Put(const MeshData& ground, const glm::vec3& relativeShift, Kind kind);
  // Where they fly to; the world's origin where nobody says. Follows the caller from frame to frame.
  void SetTargetPosition(const std::optional<glm::vec3>& position);
  // Asked for every ball on its way to the target, until it answers true.
  using OnArrive = std::function<bool(const glm::vec3& position, Kind kind)>;
  void SetListenerOfFinish(OnArrive call);
  void Clear();

  int aliveCount() const;

  void OnCreate() override;
  void OnUpdate() override;

 private:
  static constexpr int kSide = 8;  // balls along each side of a burst
  static constexpr int kBank = kSide * kSide, kBanks = 4, kBalls = kBank * kBanks;
  static constexpr int kTail = 8;

  struct Ball {
    std::array<glm::vec3, kTail> positions{};  // the last ones; the present one is the last
    EnergyFlight flight;
    int lastCount = 0;  // frames left after its arrival
    Kind kind = Kind::None;
    bool alive = false;
    bool check = true;  // the listener hasn't taken notice yet
  };

  void Start(Ball& ball, const glm::vec3& position, Kind kind);
  // Gives its size; none once it has ended.
  std::optional<float> Advance(Ball& ball, float delta);
  void Write(int index, const Ball& ball, float size, const glm::vec3& right, const glm::vec3& up);
  void Hide(int index);
  float Random(float from, float to) { return std::uniform_real_distribution(from, to)(random_); }

  const Map& map_;
  std::shared_ptr<engine::Mesh> mesh_ = std::make_shared<engine::Mesh>();
  engine::Ref<engine::MeshView> renderer_;
  std::array<Ball, kBalls> balls_;
  std::optional<glm::vec3> targetPosition_;
  OnArrive onArrive_;
  int nextBank_ = 0;
  std::minstd_rand random_;
};

}  // namespace field
