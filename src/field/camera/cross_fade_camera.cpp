#include "field/camera/cross_fade_camera.h"

#include <cmath>
#include <glm/ext/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/render/screen.h"
#include "engine/render/texture.h"
#include "field/camera/main_camera.h"
#include "field/camera/place_of_map.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"

namespace field {

namespace {

constexpr char kTurnVertex[] = R"(
out vec3 at;
void main() { at = vec3(uv, 1.0); Project(position); }
)";
// Blends both pictures. Each of them fades out towards its edges, because the other one may show more ground
// there.
constexpr char kTurnFragment[] = R"(
uniform sampler2D _MainTex, _Before;
uniform vec4 _ToNowX, _ToNowY, _ToNowDepth, _ToBeforeX, _ToBeforeY, _ToBeforeDepth;
uniform float _Passed;
in vec3 at;
vec4 Seen(sampler2D picture, vec4 x, vec4 y, vec4 depth, float share) {
  float ahead = dot(depth.xyz, at);
  if (ahead <= 0.0) return vec4(0.0);
  vec2 place = vec2(dot(x.xyz, at), dot(y.xyz, at)) / ahead;
  vec2 inside = clamp(min(place, 1.0 - place) * 12.0, 0.0001, 1.0);
  return vec4(texture(picture, place).rgb, 1.0) * inside.x * inside.y * share;
}
void main() {
  vec4 both = Seen(_MainTex, _ToNowX, _ToNowY, _ToNowDepth, _Passed) +
              Seen(_Before, _ToBeforeX, _ToBeforeY, _ToBeforeDepth, 1.0 - _Passed);
  pixel = both / max(both.a, 0.00000001);
}
)";

void Set(engine::Material& material, const std::string& name, const glm::mat3& matrix) {
  const glm::mat3 rows = glm::transpose(matrix);
  material.values.Set(engine::ValueId(name + "X"), glm::vec4(rows[0], 0));
  material.values.Set(engine::ValueId(name + "Y"), glm::vec4(rows[1], 0));
  material.values.Set(engine::ValueId(name + "Depth"), glm::vec4(rows[2], 0));
}

}  // namespace

void AddTurnShader(engine::Renderer& renderer) {
  engine::Shader turn;
  turn.vertex = kTurnVertex;
  turn.fragment = kTurnFragment;
  turn.blend = engine::Shader::Blend::Never;
  turn.depth = false;
  turn.bothSides = true;
  renderer.AddShader("Turn", turn);
}

void CrossFadeCamera::OnCreate() {
  camera_ = object().Get<engine::Camera>();
  camera_->clear = engine::Clear::Nothing;
  camera_->cullingMask = 0;
  camera_->SetEnabled(false);
  fade_ = std::make_shared<engine::Material>();
  fade_->shader = "UI";
  turn_ = std::make_shared<engine::Material>();
  turn_->shader = "Turn";
}

void CrossFadeCamera::OnStart() {
  map_.centre->AddListenerOfReset(
      *this, [this](const glm::vec3& shift) { view_.toEye = glm::translate(view_.toEye, -shift); });
}

void CrossFadeCamera::Hold(std::weak_ptr<void> holder) {
  constexpr float kMostSeconds = 1;
  if (holdTime_ <= 0) picture_ = nullptr;
  holdTime_ = kMostSeconds;
  holder_ = std::move(holder);
}

void CrossFadeCamera::BeginCrossfade(float duration, float ratio) {
  constexpr float kSameCut = .1f;  // seconds; a change of the map and the turn after it share one fade
  const bool hasJustBegun = picture_ != nullptr && holdTime_ <= 0 && elapsedTime_ < kSameCut;
  if (duration <= 0 || hasJustBegun || !holder_.expired()) return;
  if (std::exchange(holdTime_, 0) <= 0) picture_ = nullptr;
  elapsedTime_ = duration * ratio;
  duration_ = duration;
}

void CrossFadeCamera::EndCrossfade() { holdTime_ = elapsedTime_ = duration_ = 0; }

// Runs late, so that a fade requested by any other update of this frame still begins in this frame.
void CrossFadeCamera::OnLateUpdate() {
  camera_->commands.clear();
  const float delta = engine::Engine::Current().clock().delta;
  const bool isHeld = holdTime_ > 0;
  camera_->SetEnabled(isHeld || elapsedTime_ < duration_);
  if (!camera_->enabled()) {
    picture_ = nullptr;
    return;
  }
  if (picture_ == nullptr) Keep();
  if (!isHeld) {
    elapsedTime_ += delta;
  } else if (holder_.expired() && (holdTime_ -= delta) <= 0) {
    elapsedTime_ = 0;
    duration_ = kDuration;
  }
  const float passed = isHeld ? 0 : std::min(1.f, elapsedTime_ / duration_);
  if (passed > 0 && TurnsTo(Now(), passed)) {
    camera_->commands.push_back({.from = nullptr, .to = {}, .through = turn_});
  } else {
    fade_->values.Set(engine::ValueId("_Color"), glm::vec4(1, 1, 1, 1 - passed));
    camera_->commands.push_back({.from = picture_, .to = {}, .through = fade_});
  }
}

void CrossFadeCamera::Keep() {
  const glm::ivec2 size = engine::Screen::size();
  picture_ = engine::Texture::Drawn(size.x, size.y, engine::PixelFormat::Rgba8);
  view_ = Now();
  camera_->commands.push_back({.from = nullptr, .to = {picture_, nullptr}, .through = nullptr});
}

// ---- From one view to the other

CrossFadeCamera::View CrossFadeCamera::Now() const {
  const engine::Camera& main = map_.mainCamera->cacheCamera();
  const glm::mat4 place = PlaceOfMap(map_);  // its scale is removed, so that views of any scale compare
  return {glm::scale(glm::mat4(1), glm::vec3(1 / place[0][0])) * main.viewMatrix() * place,
          main.projection()};
}

glm::mat3 CrossFadeCamera::View::ToPicture() const {
  const glm::mat4 all = projection * toEye;
  const auto flat = [&](int column) {
    const glm::vec4& way = all[column];
    return glm::vec3((glm::vec2(way) + way.w) / 2.f, way.w);
  };
  return {flat(0), flat(2), flat(3)};
}

// Prepares a turn from the old view to the new one: both pictures lie on the ground as they were taken, and
// are seen from a point between the two views. Returns false if the old picture doesn't show the middle of
// the new one, or was taken from much nearer or farther.
bool CrossFadeCamera::TurnsTo(const View& now, float passed) {
  const glm::mat3 toNow = now.ToPicture(), toBefore = view_.ToPicture();
  const glm::vec3 middle = glm::inverse(toNow) * glm::vec3(.5f, .5f, 1), seen = toBefore * middle;
  if (middle.z <= 0 || seen.z <= 0) return false;
  if (glm::any(glm::greaterThan(glm::abs(glm::vec2(seen) / seen.z - .5f), glm::vec2(.5f)))) return false;

  const glm::vec4 point(middle.x / middle.z, 0, middle.y / middle.z, 1);
  const glm::vec3 from = view_.toEye * point, to = now.toEye * point;
  constexpr float kMuchFarther = 5;  // what stands upright on the street would lie on the ground, and grow
  if (std::max(from.z / to.z, to.z / from.z) > kMuchFarther) return false;
  const glm::vec3 way(glm::vec2(from) * (1 - passed), from.z * std::pow(to.z / from.z, passed));
  const glm::quat turn =
      glm::slerp(glm::quat_cast(glm::mat3(view_.toEye)), glm::quat_cast(glm::mat3(now.toEye)), passed);
  const View between{glm::translate(glm::mat4(1), way) * glm::mat4_cast(turn) *
                         glm::translate(glm::mat4(1), -glm::vec3(point)),
                     now.projection};
  const glm::mat3 toGround = glm::inverse(between.ToPicture());
  Set(*turn_, "_ToNow", toNow * toGround);
  Set(*turn_, "_ToBefore", toBefore * toGround);
  turn_->values.Set(engine::ValueId("_Before"), picture_);
  turn_->values.Set(engine::ValueId("_Passed"), passed);
  return true;
}

}  // namespace field
