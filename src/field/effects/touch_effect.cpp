#include "field/effects/touch_effect.h"

#include <cmath>
#include <glm/common.hpp>
#include <glm/gtc/constants.hpp>
#include <glm/trigonometric.hpp>

#include "engine/input/input.h"
#include "engine/render/ribbon.h"
#include "engine/render/texture.h"
#include "field/world/map.h"
#include "ui/tweens/tweener.h"
#include "ui/widgets/scaling_trail.h"

namespace field {

using engine::Finger;

namespace {

constexpr float kHeight = 20;  // height of the screen in units of the marks
constexpr float kDistance = 10;
constexpr float kFadeTime = 1, kGrowTime = .15f;

// Returns the material of the trail, which has soft sides and ends.
const std::shared_ptr<engine::Material>& TrailLook() {
  static const std::shared_ptr<engine::Material> look = [] {
    constexpr int kSize = 32;
    auto texture = std::make_shared<engine::Texture>(kSize, kSize, engine::PixelFormat::R8);
    for (int i = 0; i < kSize * kSize; ++i) {
      const glm::vec2 wave = glm::sin((glm::vec2(i % kSize, i / kSize) + .5f) * (glm::pi<float>() / kSize));
      texture->pixels[i] = static_cast<std::uint8_t>(std::lround(255 * wave.x * wave.y));
    }
    auto material = std::make_shared<engine::Material>();
    material->queue = 3000;
    material->values.Set(engine::ValueId("_MainTex"), texture);
    return material;
  }();
  return look;
}

}  // namespace

TouchEffect::Touch TouchEffect::Begin(const glm::vec3& position) {
  engine::Object& trail = engine::Object::Create("Trail", &object());
  trail.SetLayer(object().layer());
  trail.SetPosition(position);
  auto& band = trail.Add<engine::Trail>();
  band.lifetime = .22f;
  band.width = .7f;
  band.material = TrailLook();
  band.startColour = {1, .87f, .72f, .9f};
  band.endColour = {1, .95f, .88f, 0};
  trail.Add<ui::ScalingTrail>();
  ui::TweenerExtensions::TweenScaleXYZ(trail, 0, 1, {.duration = kGrowTime});
  return {map_.effects->CreateEffect("TouchMark", object(), {.layer = object().layer()}), trail};
}

void TouchEffect::End(Touch& touch) {
  EffectManager::DestroyEffect(touch.mark, false);
  ui::TweenerExtensions::TweenScaleXYZ(
      *touch.trail, 1, 0,
      {.duration = kGrowTime, .onEnd = [trail = touch.trail] { engine::Destroy(*trail); }});
}

void TouchEffect::OnUpdate() {
  for (const Finger& finger : engine::Input::Current().fingers()) {
    if (finger.simulated) continue;
    const glm::vec3 position = camera_->ScreenToWorld({finger.position, kDistance});
    if (finger.phase == Finger::Began) touches_[finger.index] = Begin(position);
    const auto touch = touches_.find(finger.index);
    if (touch == touches_.end()) continue;
    if (touch->second.mark) touch->second.mark->object().SetPosition(position);
    touch->second.trail->SetPosition(position);
    fading_ = kFadeTime;
    if (finger.phase != Finger::Ended) continue;
    End(touch->second);
    touches_.erase(touch);
  }
  fading_ -= engine::Engine::Current().clock().unscaledDelta;
  camera_->SetEnabled(fading_ > 0);
}

void BuildTouchEffect(engine::Object& object, const Map& map, int layer) {
  object.SetLayer(layer);
  engine::Camera& camera = object.Add<engine::Camera>();
  camera.drawOrder = 10;  // draws over the field and its labels
  camera.clear = engine::Clear::Depth;
  camera.cullingMask = 1u << layer;
  camera.orthographic = true;
  camera.orthographicSize = kHeight / 2;
  camera.SetEnabled(false);
  object.Add<TouchEffect>(map);
}

}  // namespace field
