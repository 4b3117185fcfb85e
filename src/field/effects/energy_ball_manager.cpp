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

constexpr float kHeadSize = 1.5f;  // half the diagonal of a ball's head
constexpr int kLastFrames = 8;
constexpr float kStep = 1 / 30.f;     // seconds; longer frames take several steps, so that tails stay short
constexpr int kVertices = 4 + 2 * 8;  // per ball: 4 for its head, and 2 for each point of the tail

// The colours of the balls, by EnergyBallManager::Kind. RGBA, with red in the lowest byte.
struct Colours {
  std::uint32_t body, tail;
};
constexpr Colours kColours[] = {{0xFF48C4FF, 0x8070D4FF}, {0xFF8870F5, 0x80A898FF}, {0xFFF0A850, 0x80FFD090}};

}  // namespace

void EnergyBallManager::OnCreate() {
  engine::Mesh& mesh = *mesh_;
  mesh.positions.resize(kBalls * kVertices);
  mesh.colours.resize(mesh.positions.size());
  const glm::vec4 cell = *FindShape("spot");
  const auto uv = [&](float x, float y) {
    mesh.uvs.emplace_back(glm::mix(cell.x, cell.z, x), glm::mix(cell.y, cell.w, y));
  };
  for (std::uint32_t first = 0; first < mesh.positions.size(); first += kVertices) {
    uv(0, 0), uv(1, 0), uv(0, 1), uv(1, 1);
    for (const std::uint32_t corner : {0, 1, 2, 2, 1, 3}) mesh.indices.push_back(first + corner);
    for (int n = 0; n < kTail; ++n) {
      const float along = n * .5f / (kTail - 1);
      uv(0, along), uv(1, along);
      if (n == kTail - 1) break;
      const std::uint32_t point = first + 4 + 2 * n;
      for (const std::uint32_t corner : {0, 1, 2, 2, 1, 3}) mesh.indices.push_back(point + corner);
    }
  }
  renderer_ = object().Add<engine::MeshView>(mesh_, EffectMaterial(false));
  renderer_->SetEnabled(false);
  object().Add<StaysOnMap>(map_);
}

void EnergyBallManager::Put(const MeshData& ground, const vec3& relativeShift, Kind kind) {
  if (ground.vertices.empty()) return;
  renderer_->SetEnabled(true);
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
  ball = {.flight = {position, random_}, .lastCount = kLastFrames, .kind = kind, .alive = true};
  ball.positions.fill(position);
}

void EnergyBallManager::SetTargetPosition(const std::optional<vec3>& position) { targetPosition_ = position; }

void EnergyBallManager::SetListenerOfFinish(OnArrive call) { onArrive_ = std::move(call); }

void EnergyBallManager::Clear() {
  for (int i = 0; i < kBalls; ++i) Hide(i);
  renderer_->SetEnabled(false);
}

int EnergyBallManager::aliveCount() const {
  return static_cast<int>(std::ranges::count_if(balls_, &Ball::alive));
}

void EnergyBallManager::OnUpdate() {
  if (!renderer_->enabled()) return;
  const auto* camera = engine::Camera::Main();
  const vec3 right = camera != nullptr ? camera->object().right() * kHeadSize : vec3(kHeadSize, 0, 0);
  const vec3 up = camera != nullptr ? camera->object().up() * kHeadSize : vec3(0, kHeadSize, 0);
  const float delta = engine::Engine::Current().clock().delta;
  const int steps = std::max(1, static_cast<int>(std::lround(delta / kStep)));
  bool alive = false;
  for (int i = 0; i < kBalls; ++i) {
    Ball& ball = balls_[i];
    if (!ball.alive) continue;
    alive = true;
    std::optional<float> size = 1.f;
    for (int step = 0; step < steps && size; ++step) size = Advance(ball, delta / steps);
    if (size) {
      Write(i, ball, *size, right, up);
    } else {
      Hide(i);
    }
  }
  if (!alive) return renderer_->SetEnabled(false);
  mesh_->Changed();
}

std::optional<float> EnergyBallManager::Advance(Ball& ball, float delta) {
  using Phase = EnergyFlight::Phase;
  const bool arrived = ball.flight.phase() == Phase::Arrived;
  ball.flight.Advance(delta, targetPosition_.value_or(vec3(0)), random_);
  const vec3& at = ball.flight.position();
  std::shift_left(ball.positions.begin(), ball.positions.end(), 1);
  ball.positions.back() = at;
  if (arrived) {
    if (ball.lastCount < 0) return std::nullopt;
    return static_cast<float>(ball.lastCount--) / kLastFrames;
  }
  if (ball.flight.phase() == Phase::MoveToPlayer && ball.check && onArrive_ && onArrive_(at, ball.kind)) {
    ball.check = false;
  }
  return 1.f;
}

void EnergyBallManager::Write(int index, const Ball& ball, float size, const vec3& right, const vec3& up) {
  const Colours& colours = kColours[static_cast<int>(ball.kind)];
  vec3* position = &mesh_->positions[index * kVertices];
  std::uint32_t* colour = &mesh_->colours[index * kVertices];
  const vec3 x = right * size, y = up * size, &head = ball.positions.back();
  for (const vec3& corner : {head + x, head + y, head - y, head - x}) {
    *position++ = corner;
    *colour++ = colours.body;
  }
  for (const vec3& point : ball.positions) {
    *position++ = point + x;
    *position++ = point - x;
    *colour++ = colours.tail;
    *colour++ = colours.tail;
  }
}

void EnergyBallManager::Hide(int index) {
  balls_[index].alive = false;
  std::fill_n(mesh_->positions.begin() + index * kVertices, kVertices, vec3(0));
  std::fill_n(mesh_->colours.begin() + index * kVertices, kVertices, 0);
}

}  // namespace field
