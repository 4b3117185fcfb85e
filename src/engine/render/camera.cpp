#include "engine/render/camera.h"

#include <algorithm>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/render/frustum.h"

namespace engine {

namespace {

std::vector<Camera*>& EnabledCameras() {
  static auto& cameras = *new std::vector<Camera*>;
  return cameras;
}

}  // namespace

void Camera::OnEnable() { EnabledCameras().push_back(this); }
void Camera::OnDisable() { std::erase(EnabledCameras(), this); }

Camera* Camera::Main() {
  const auto found = std::ranges::find_if(EnabledCameras(), &Camera::isMain);
  return found != EnabledCameras().end() ? *found : nullptr;
}

const std::vector<Camera*>& Camera::All() {
  static std::vector<Camera*> cameras;
  cameras = EnabledCameras();
  if (!std::ranges::is_sorted(cameras, {}, &Camera::drawOrder)) {
    std::ranges::stable_sort(cameras, {}, &Camera::drawOrder);
  }
  return cameras;
}

float Camera::aspectRatio() const {
  if (aspect > 0) return aspect;
  const glm::vec2 size = glm::vec2(target.size()) * glm::vec2(viewport.z, viewport.w);
  return size.x > 0 && size.y > 0 ? size.x / size.y : 1;
}

glm::mat4 Camera::viewMatrix() const {
  return glm::translate(glm::mat4_cast(glm::conjugate(object().rotation())), -object().position());
}

glm::mat4 Camera::projection() const {
  if (orthographic) {
    const float h = orthographicSize, w = h * aspectRatio();
    return glm::orthoLH_NO(-w, w, -h, h, nearPlane, farPlane);
  }
  return glm::perspectiveLH_NO(glm::radians(fieldOfView), aspectRatio(), nearPlane, farPlane);
}

glm::vec3 Camera::WorldToViewport(const glm::vec3& world) const {
  const glm::vec4 seen = viewMatrix() * glm::vec4(world, 1);
  const glm::vec4 clip = projection() * seen;
  const float w = clip.w != 0 ? clip.w : 1e-6f;  // avoids a division by 0 in the plane of the camera
  return {clip.x / w * .5f + .5f, clip.y / w * .5f + .5f, seen.z};
}

glm::vec3 Camera::WorldToScreen(const glm::vec3& world) const {
  const glm::vec3 p = WorldToViewport(world);
  const glm::vec2 size = target.size();
  return {(viewport.x + p.x * viewport.z) * size.x, (viewport.y + p.y * viewport.w) * size.y, p.z};
}

glm::vec3 Camera::ScreenToWorld(const glm::vec3& screen) const {
  const glm::vec2 at = (glm::vec2(screen) / glm::vec2(target.size()) - glm::vec2(viewport.x, viewport.y)) /
                       glm::vec2(viewport.z, viewport.w);
  const auto corners = FrustumCorners(screen.z);
  const glm::vec3 local = corners[0] + (corners[3] - corners[0]) * at.x + (corners[1] - corners[0]) * at.y;
  return object().position() + object().rotation() * local;
}

Ray Camera::ScreenRay(glm::vec2 screen) const {
  const glm::vec3 from = ScreenToWorld({screen, nearPlane});
  const glm::vec3 to = ScreenToWorld({screen, nearPlane + 1});
  return {from, glm::normalize(to - from)};
}

glm::vec2 Camera::WayOnGround(glm::vec2 inPicture) const {
  const glm::vec3 side = object().rotation() * glm::vec3(1, 0, 0);
  const glm::vec2 right = glm::normalize(glm::vec2(side.x, side.z)), ahead(-right.y, right.x);
  return inPicture.x * right + inPicture.y * ahead;
}

std::array<glm::vec3, 4> Camera::FrustumCorners(float distance) const {
  const float h = orthographic ? orthographicSize : distance * std::tan(glm::radians(fieldOfView) / 2);
  const float w = h * aspectRatio();
  return {{{-w, -h, distance}, {-w, h, distance}, {w, h, distance}, {w, -h, distance}}};
}

bool Camera::Sees(const Bounds& world) const {
  return Frustum(projection() * viewMatrix()).Sees(world, glm::mat4(1));
}

}  // namespace engine
