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

// Shows what the player earns as glowing balls, which burst out of a painted block, bounce, shoot up and fly
// to a target.
class EnergyBallManager : public engine::Drawable {
 public:
  explicit EnergyBallManager(const Map& map) : map_(map) {}

  enum class Kind { None, Hp, Mp };

  // Starts a burst of balls over a part of a block's ground, whose mesh is placed at `relativeShift`.
  void Put(const MeshData& ground, const glm::vec3& relativeShift, Kind kind);
  // Sets the target of the balls, which may move from frame to frame. Without one, there are no balls: other
  // screens show the street from nearby, where they would fly through the picture.
  void SetTargetPosition(const std::optional<glm::vec3>& position);
  // Called every frame for each ball that approaches the target, until it returns true, which means that the
  // ball has arrived.
  using OnArrive = std::function<bool(const glm::vec3& position, Kind kind)>;
  void SetListenerOfFinish(OnArrive call);

  int aliveCount() const;

  void OnUpdate() override;

 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  static constexpr int kSide = 8;  // balls along each side of a burst
  static constexpr int kBank = kSide * kSide, kBanks = 4, kBalls = kBank * kBanks;
  static constexpr int kTail = 8;

  struct Ball {
    std::array<glm::vec3, kTail> positions{};  // positions in the last frames, the current one last
    EnergyFlight flight;
    float size = 0;  // 1 until the arrival, after which the ball shrinks
    Kind kind = Kind::None;

    bool isAlive() const { return size > 0; }
  };

  void Start(Ball& ball, const glm::vec3& position, Kind kind);
  void Advance(Ball& ball, float delta);
  float Random(float from, float to) { return std::uniform_real_distribution(from, to)(random_); }

  const Map& map_;
  std::shared_ptr<engine::Mesh> mesh_ = std::make_shared<engine::Mesh>();
  std::array<Ball, kBalls> balls_;
  std::optional<glm::vec3> targetPosition_;
  OnArrive onArrive_;
  int nextBank_ = 0;
  std::minstd_rand random_;
};

}  // namespace field
