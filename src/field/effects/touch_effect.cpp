#include "field/effects/touch_effect.h"

#include "engine/input/input.h"

namespace field {

using engine::Finger;

namespace {

constexpr float kHeight = 20;  // of the screen, in units of the marks
constexpr float kDistance = 10;
constexpr float kFadeTime = 1;

}  // namespace

void TouchEffect::OnUpdate() {
  for (const Finger& finger : engine::Input::Current().fingers()) {
    if (finger.simulated) continue;
    const glm::vec3 position = m_Camera->ScreenToWorld({finger.position, kDistance});
    if (finger.phase == Finger::Began) {
      m_TouchDictionary[finger.index] =
          EffectManager::CreateEffect("TouchMark", object(), {.layer = object().layer()});
    }
    const auto touch = m_TouchDictionary.find(finger.index);
    if (touch == m_TouchDictionary.end()) continue;
    if (touch->second) touch->second->object().SetPosition(position);
    m_Fading = kFadeTime;
    if (finger.phase != Finger::Ended) continue;
    EffectManager::DestroyEffect(touch->second, false);
    m_TouchDictionary.erase(touch);
  }
  m_Fading -= engine::Engine::Current().clock().unscaledDelta;
  m_Camera->SetEnabled(m_Fading > 0);
}

void BuildTouchEffect(engine::Object& object, int layer) {
  object.SetLayer(layer);
  engine::Camera& camera = object.Add<engine::Camera>();
  camera.drawOrder = 10;  // over the field and its labels
  camera.clear = engine::Clear::Depth;
  camera.cullingMask = 1u << layer;
  camera.orthographic = true;
  camera.orthographicSize = kHeight / 2;
  camera.SetEnabled(false);
  object.Add<TouchEffect>();
}

}  // namespace field
