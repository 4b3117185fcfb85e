#pragma once

#include <random>

#include "engine/render/drawable.h"
#include "engine/render/mesh.h"

namespace engine {

// ParticleSystem emits small pictures. Systems on the objects below play and stop with it. Its times don't
// depend on whether anything is drawn, so that object pools can wait for the end. Particles move with their
// object, or stay behind.
class ParticleSystem : public Drawable {
 public:
  float duration = 1;  // seconds for which the system emits
  bool loop = false;
  bool deactivatesWhenStopped = false;  // deactivates the object when it has played and no particle is left

  // Properties of the emitted particles.
  float rate = 10;  // particles per second
  int burst = 0;    // particles emitted together at the start of each round
  float lifetime = 1;
  float startSize = 1, endSize = 1;
  glm::vec4 startColour{1}, endColour{1, 1, 1, 0};
  float radius = 0;             // radius of the ball in which particles start
  glm::vec3 velocity{0, 1, 0};  // velocity in the object's space
  float spread = 0;             // largest additional speed, in a random direction
  glm::vec3 acceleration{0};    // acceleration in world coordinates
  float drag = 0;               // after a second, exp(-drag) of the speed is left
  float spin = 0;               // largest rotation in degrees per second, in either direction
  bool staysBehind = false;     // particles don't move with the object
  // The direction that particles face: to the camera, or up or forward from their object.
  enum class Facing { Camera, Up, Forward };
  Facing facing = Facing::Camera;
  std::shared_ptr<const Material> material;  // none: a soft round spot
  glm::vec4 uv{0, 0, 1, 1};                  // part of the material's texture: left, lower, right, upper

  // Play, StopEmitting and StopAndClear also apply to the systems on the objects below.
  void Play();
  void StopEmitting();
  void StopAndClear();
  // Whether this system, or one below, emits or still has particles.
  bool isAlive() const;
  bool isEmitting() const { return emitting_; }
  std::size_t particleCount() const { return particles_.size(); }

  void OnDisable() override;
  void OnUpdate() override;

 protected:
  void AddItems(const Camera& camera, std::vector<DrawItem>& items) override;

 private:
  struct Particle {
    glm::vec3 at, velocity;
    float age, spin;
  };

  template <class F>
  void ForAll(F&& act) const;
  void Begin();
  void Clear();
  std::pair<glm::vec3, glm::vec3> RightAndUp(const Camera& camera) const;  // axes of a particle's picture
  void Emit(float seconds);
  void Emit(int count, float longestAge);
  glm::vec3 RandomInBall();

  std::vector<Particle> particles_;
  bool emitting_ = false, played_ = false;
  float time_ = 0, due_ = 0;  // seconds since the round began; share of the next particle that is due
  std::minstd_rand random_;
  std::shared_ptr<Mesh> mesh_ = std::make_shared<Mesh>();
};

}  // namespace engine
