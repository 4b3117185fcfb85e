#include "engine/render/particle_system.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/packing.hpp>

#include "engine/render/camera.h"
#include "engine/render/texture.h"
#include "engine/scene/maths.h"

namespace engine {

namespace {

constexpr std::size_t kMostParticles = 1000;

const std::shared_ptr<const Material>& SoftSpot() {
  static const std::shared_ptr<const Material> material = [] {
    constexpr int kSize = 32;
    auto texture = std::make_shared<Texture>(kSize, kSize, PixelFormat::R8);
    for (int i = 0; i < kSize * kSize; ++i) {
      const glm::vec2 p = (glm::vec2(i % kSize, i / kSize) + .5f) / (kSize / 2.f) - 1.f;
      const float inside = std::max(0.f, 1 - glm::length(p));
      texture->pixels[i] = static_cast<std::uint8_t>(255 * std::min(1.f, inside * 2));
    }
    auto made = std::make_shared<Material>();
    made->queue = 3000;
    made->values.Set(ValueId("_MainTex"), texture);
    return made;
  }();
  return material;
}

}  // namespace

template <class F>
void ParticleSystem::ForAll(F&& act) const {
  for (ParticleSystem* system : object().GetAllInChildren<ParticleSystem>(true)) act(*system);
}

void ParticleSystem::Play() {
  ForAll([](ParticleSystem& s) { s.Begin(); });
}

void ParticleSystem::StopEmitting() {
  ForAll([](ParticleSystem& s) { s.emitting_ = false; });
}

void ParticleSystem::StopAndClear() {
  ForAll([](ParticleSystem& s) { s.Clear(); });
}

bool ParticleSystem::isAlive() const {
  bool alive = false;
  ForAll([&](const ParticleSystem& s) { alive |= s.emitting_ || !s.particles_.empty(); });
  return alive;
}

void ParticleSystem::OnDisable() {
  Drawable::OnDisable();
  Clear();
  played_ = false;
}

void ParticleSystem::Begin() {
  if (emitting_) return;
  static std::uint32_t rounds = 0;
  random_.seed(++rounds * 2654435761u);  // no two rounds look the same
  emitting_ = played_ = true;
  time_ = due_ = 0;
  Emit(burst, 0);
}

void ParticleSystem::Clear() {
  emitting_ = false;
  particles_.clear();
}

void ParticleSystem::OnUpdate() {
  const float delta = Engine::Current().clock().delta;
  const float kept = std::exp(-drag * delta);
  const glm::vec3 pull = staysBehind ? acceleration : glm::inverse(object().rotation()) * acceleration;
  for (Particle& p : particles_) {
    p.age += delta;
    p.velocity = (p.velocity + pull * delta) * kept;
    p.at += p.velocity * delta;
  }
  std::erase_if(particles_, [this](const Particle& p) { return p.age >= lifetime; });
  if (emitting_) Emit(delta);
  if (played_ && deactivatesWhenStopped && !isAlive()) {
    played_ = false;
    object().SetActive(false);
  }
}

void ParticleSystem::Emit(float seconds) {
  while (emitting_) {
    const float now = std::min(seconds, std::max(duration - time_, 0.f));
    time_ += now;
    seconds -= now;
    due_ += rate * now;
    const float whole = std::floor(due_);
    due_ -= whole;
    Emit(static_cast<int>(std::min<float>(whole, kMostParticles)), now);
    if (time_ < duration) return;
    emitting_ = loop && duration > 0;
    time_ = 0;
    if (emitting_) Emit(burst, 0);
    if (seconds <= 0) return;
  }
}

void ParticleSystem::Emit(int count, float longestAge) {
  std::uniform_real_distribution<float> age(0, longestAge), turn(-spin, spin);
  for (int i = 0; i < count && particles_.size() < kMostParticles; ++i) {
    glm::vec3 at = RandomInBall() * radius, speed = velocity + RandomInBall() * spread;
    if (staysBehind) {
      at = object().TransformPoint(at);
      speed = object().localToWorld() * glm::vec4(speed, 0);
    }
    particles_.push_back({at, speed, age(random_), spin == 0 ? 0 : glm::radians(turn(random_))});
  }
}

glm::vec3 ParticleSystem::RandomInBall() {
  std::uniform_real_distribution<float> side(-1, 1);
  for (;;) {
    const glm::vec3 p(side(random_), side(random_), side(random_));
    if (glm::dot(p, p) <= 1) return p;
  }
}

std::pair<glm::vec3, glm::vec3> ParticleSystem::RightAndUp(const Camera& camera) const {
  const Object& own = object();
  if (facing == Facing::Up) return {own.right(), own.forward()};
  if (facing == Facing::Forward) return {-own.right(), own.up()};  // left to right for a viewer in front
  return {camera.object().right(), camera.object().up()};
}

void ParticleSystem::AddItems(const Camera& camera, std::vector<DrawItem>& items) {
  if (particles_.empty()) return;
  Mesh& mesh = *mesh_;
  const std::size_t count = particles_.size();
  if (mesh.indices.size() != count * 6) {
    mesh.indices.clear();
    for (std::uint32_t first = 0; first < count * 4; first += 4) {
      mesh.indices.insert(mesh.indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
  }
  mesh.positions.resize(count * 4);
  mesh.uvs.resize(count * 4);
  mesh.colours.resize(count * 4);
  const glm::mat4 place = staysBehind ? glm::mat4(1) : object().localToWorld();
  const auto [right, up] = RightAndUp(camera);
  const float scale = glm::length(glm::vec3(object().localToWorld()[0])) / 2;
  const glm::vec2 uvs[] = {{uv.x, uv.y}, {uv.x, uv.w}, {uv.z, uv.w}, {uv.z, uv.y}};
  std::size_t vertex = 0;
  for (const Particle& p : particles_) {
    const float t = p.age / std::max(lifetime, 1e-6f), size = Lerp(startSize, endSize, t) * scale;
    const glm::vec3 at = place * glm::vec4(p.at, 1);
    // With t * t, particles keep their colour for long and fade at the end.
    const std::uint32_t colour = glm::packUnorm4x8(Lerp(startColour, endColour, t * t));
    const float angle = p.spin * p.age, along = std::cos(angle) * size, across = std::sin(angle) * size;
    const glm::vec3 x = right * along + up * across, y = up * along - right * across;
    const glm::vec3 corners[] = {at - x - y, at - x + y, at + x + y, at + x - y};
    for (int corner = 0; corner < 4; ++corner, ++vertex) {
      mesh.positions[vertex] = corners[corner];
      mesh.uvs[vertex] = uvs[corner];
      mesh.colours[vertex] = colour;
    }
  }
  mesh.RecomputeBounds();
  mesh.Changed();
  items.push_back(Item(mesh_, material != nullptr ? material : SoftSpot()));
}

}  // namespace engine
