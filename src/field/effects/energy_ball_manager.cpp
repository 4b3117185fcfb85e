#include "field/effects/energy_ball_manager.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

#include "engine/render/camera.h"
#include "field/camera/place_of_map.h"
#include "field/effects/effect_look.h"
#include "framework/maths/collision_utilities.h"

namespace field {

using glm::vec3;

namespace {

// The width of a ball is a share of its distance, so that it looks equally large from near and far. But it
// has a limit in world units, because the balls would cover their block where that looks small.
constexpr float kWidth = .015f, kWidest = 12;
constexpr float kShrinks = 8;      // frames until a ball disappears after its arrival
constexpr float kStep = 1 / 30.f;  // seconds; longer frames take several steps, so that tails stay short

// The colours of the balls, by EnergyBallManager::Kind.
constexpr glm::vec4 kColours[] = {{1, .77f, .28f, 1}, {.96f, .44f, .53f, 1}, {.31f, .66f, .94f, 1}};

}  // namespace

void EnergyBallManager::Put(const MeshData& ground, const vec3& relativeShift, Kind kind) {
  if (!targetPosition_ || ground.vertices.empty()) return;
  const int bank = nextBank_;
  nextBank_ = (bank + kBanks - 1) % kBanks;
  vec3 low = ground.vertices.front(), high = low;
  for (const vec3& v : ground.vertices) low = glm::min(low, v), high = glm::max(high, v);
  const std::vector<int> indices(ground.triangles.begin(), ground.triangles.end());
  for (int i = 0; i < kBank; ++i) {
    const vec3 at = glm::mix(low, high, vec3(i % kSide, 0, i / kSide) / (kSide - 1.f));
    const float away = Random(.1f, 40), angle = Random(-glm::pi<float>(), glm::pi<float>());
    const vec3 point(at.x + away * std::sin(angle), 0, at.z + away * std::cos(angle));
    if (!framework::CollisionUtilities::IsInMeshXZ(ground.vertices, indices, point)) continue;
    Start(balls_[bank * kBank + i], point + relativeShift, kind);
  }
}

void EnergyBallManager::Start(Ball& ball, const vec3& position, Kind kind) {
  ball = {.flight = {position, random_}, .size = 1, .kind = kind};
  ball.positions.fill(position);
}

void EnergyBallManager::SetTargetPosition(const std::optional<vec3>& position) {
  targetPosition_ = position;
  if (!position) balls_ = {};
}

void EnergyBallManager::SetListenerOfFinish(OnArrive call) { onArrive_ = std::move(call); }

int EnergyBallManager::aliveCount() const {
  return static_cast<int>(std::ranges::count_if(balls_, &Ball::isAlive));
}

void EnergyBallManager::OnUpdate() {
  const float delta = engine::Engine::Current().clock().delta;
  const int steps = std::max(1, static_cast<int>(std::lround(delta / kStep)));
  for (Ball& ball : balls_) {
    for (int step = 0; step < steps && ball.isAlive(); ++step) Advance(ball, delta / steps);
  }
}

void EnergyBallManager::Advance(Ball& ball, float delta) {
  using Phase = EnergyFlight::Phase;
  ball.flight.Advance(delta, *targetPosition_, random_);
  const vec3& at = ball.flight.position();
  std::shift_left(ball.positions.begin(), ball.positions.end(), 1);
  ball.positions.back() = at;
  const Phase phase = ball.flight.phase();
  const bool hasArrived = ball.size < 1 || phase == Phase::Arrived ||
                          (phase == Phase::MoveToPlayer && onArrive_ && onArrive_(at, ball.kind));
  if (hasArrived) ball.size -= 1 / kShrinks;
}

void EnergyBallManager::AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) {
  const glm::mat4 map = PlaceOfMap(map_);
  const float widest = kWidest * glm::length(glm::vec3(map[0]));
  mesh_->Clear();
  for (const Ball& ball : balls_) {
    if (!ball.isAlive()) continue;
    const glm::vec4& colour = kColours[static_cast<int>(ball.kind)];
    const vec3 place = map * glm::vec4(ball.positions.back(), 1);
    const float distance = glm::distance(camera.object().position(), place);
    const float width = ball.size * std::min(kWidth * distance, widest);
    std::array<engine::RibbonPoint, kTail> tail;
    for (int i = 0; i < kTail; ++i) {
      const float along = i / (kTail - 1.f);
      tail[i] = {map * glm::vec4(ball.positions[i], 1), width * along, colour * glm::vec4(1, 1, 1, along)};
    }
    AddFlyingLight(*mesh_, camera, tail, width, colour);
  }
  if (mesh_->positions.empty()) return;
  mesh_->RecomputeBounds();
  items.push_back(Item(mesh_, EffectMaterial(false)));
}

}  // namespace field
