#pragma once

#include <random>

#include "engine/render/drawable.h"
#include "engine/render/mesh.h"

namespace engine {

// Sends out small pictures. Systems on the objects below play and stop with it. All
// times hold whether or not anything is drawn, so that pools may wait for the end. Particles move with its
// object, or stay behind.
class ParticleSystem : public Drawable {
 public:
  float duration = 1;  // for which it emits
  bool loop = false;
  bool deactivatesWhenStopped = false;  // its object, once it has played and nothing is alive

  // What it sends out, over the life of a particle.
  float rate = 10;  // a second
  int burst = 0;    // at once, at the beginning of each round
  float lifetime = 1;
  float startSize = 1, endSize = 1;
  glm::vec4 startColour{1}, endColour{1, 1, 1, 0};
  float radius = 0;             // of the ball in which they begin
  glm::vec3 velocity{0, 1, 0};  // in the object's space
  float spread = 0;             // speed in any direction besides
  glm::vec3 acceleration{0};    // in the world, however its object is turned
  float drag = 0;               // share of the speed that is lost in a second, and more of what is fast
  float spin = 0;               // degrees a second, either way round
  bool staysBehind = false;     // its particles stay where they are when its object moves
  // Whom its particles face: whoever looks, or where its object has this side.
  enum class Facing { Camera, Up, Forward };
  Facing facing = Facing::Camera;
  std::shared_ptr<const Material> material;  // none: a soft round spot
  glm::vec4 uv{0, 0, 1, 1};                  // its part of the material's picture: left, lower, right, upper

  // These three reach the systems below, too.
  void Play();
  void StopEmitting();
  void StopAndClear();
  // Whether it or a system below emits or still has particles.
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
  std::pair<glm::vec3, glm::vec3> RightAndUp(const Camera& camera) const;  // of a particle
  void Emit(float seconds);
  void Emit(int count, float longestAge);
  glm::vec3 RandomInBall();

  std::vector<Particle> particles_;
  bool emitting_ = false, played_ = false;
  float time_ = 0, due_ = 0;  // of this round; parts of a particle
  std::minstd_rand random_;
  std::shared_ptr<Mesh> mesh_ = std::make_shared<Mesh>();
};

}  // namespace engine
