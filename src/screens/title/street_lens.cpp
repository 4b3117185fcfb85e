#include "screens/title/street_lens.h"

#include <cmath>
#include <numbers>

#include "engine/canvas/canvas.h"
#include "engine/render/camera.h"
#include "engine/render/texture.h"

namespace screens {

using namespace engine;

void StreetLens::OnPopulateMesh(Geometry& geometry) {
  constexpr int kCorners = 64;
  constexpr glm::vec2 kMiddle(.5f, .36f);  // the character's middle; its head is in the picture's middle
  constexpr float kReach = .36f;
  const Area area = rect().area();
  const auto add = [&](glm::vec2 from) {
    geometry.vertices.push_back({area.PointAt(from * .5f + .5f), kMiddle + from * kReach, packedColour()});
  };
  add({0, 0});
  for (std::uint32_t i = 0; i < kCorners; ++i) {
    const float turn = i * 2 * std::numbers::pi_v<float> / kCorners;
    add({std::cos(turn), std::sin(turn)});
    geometry.indices.insert(geometry.indices.end(), {0, i + 1, (i + 1) % kCorners + 1});
  }
}

// Makes the picture twice as fine as the window, for smooth edges.
void StreetLens::OnUpdate() {
  constexpr float kFine = 2;
  Camera* camera = Camera::Main();
  if (isReleased_ || camera == nullptr || canvas() == nullptr) return;
  const int pixels = static_cast<int>(rect().size().x * canvas()->scaleFactor() * kFine);
  if (picture_ == nullptr || picture_->width != pixels) {
    picture_ = Texture::Drawn(pixels, pixels, PixelFormat::Rgba8);
    camera->target = {picture_, Texture::Drawn(pixels, pixels, PixelFormat::Depth24)};
    SetDirty();
  }
}

void StreetLens::Release() {
  isReleased_ = true;
  if (Camera* camera = Camera::Main()) camera->target = {};
}

void StreetLens::OnDisable() {
  Graphic::OnDisable();
  Release();
}

}  // namespace screens
