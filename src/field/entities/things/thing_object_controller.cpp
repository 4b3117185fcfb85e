#include "field/entities/things/thing_object_controller.h"

#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "field/entities/things/thing_icons.h"
#include "field/entities/things/thing_names.h"
#include "field/world/map.h"
#include "ui/widgets/sound_setting.h"

namespace field {

namespace {

constexpr float kModelWidth = 3;  // for which the effects of things are made

bool IsInSight(const glm::vec3& position) {
  const engine::Camera* camera = engine::Camera::Main();
  if (camera == nullptr) return false;
  const glm::vec3 at = camera->WorldToScreen(position);
  const glm::vec2 size = engine::Screen::size();
  return at.z > 0 && at.x > 0 && at.y > 0 && at.x < size.x && at.y < size.y;
}

}  // namespace

void ThingObjectController::OnCreate() {
  m_View = object().Add<ThingView>();
  m_TouchCollider = object().Add<engine::Volume>();
  m_TouchCollider->pictureFrom = ThingView::kModelReach;
}

void ThingObjectController::Initialize(const std::string& uniqId, const Look& look,
                                       const glm::vec3& position) {
  m_UniqId = uniqId;
  m_Look = look;
  m_State = State::Plain;
  object().SetPosition(position);
  object().SetLocalRotation(glm::quat(1, 0, 0, 0));
  object().SetLocalScale(glm::vec3(look.scale));
  m_View->SetModel(look.modelId, look.turns);
  m_TouchCollider->radius = m_View->radius();
  m_TouchCollider->height = m_View->height();
  m_TouchCollider->centre = {0, m_View->height() / 2, 0};
  SetState(State::Plain);
}

void ThingObjectController::SetDisplayMode(DisplayMode displayMode) {
  m_DisplayMode = displayMode;
  Show();
}

void ThingObjectController::SetEnabledOfCollider(bool enabled) {
  m_EnabledOfCollider = enabled;
  Show();
}

void ThingObjectController::SetHidden(bool hidden) { SetActive(m_IsActive, hidden); }

void ThingObjectController::SetActive(bool active, bool hidden) {
  m_IsActive = active;
  m_IsHidden = hidden;
  object().SetActive(active && !hidden);
}

void ThingObjectController::SetState(State state, bool glitters) {
  m_State = state;
  m_Glitters = glitters;
  m_View->SetLively(state == State::Lively);
  m_View->SetPale(state == State::Pale);
  Show();
}

void ThingObjectController::Become(int modelId) {
  m_Look.modelId = modelId;
  m_View->SetModel(modelId, m_Look.turns);
  m_View->Hop();
  SetState(State::Plain);
}

void ThingObjectController::Appear() {
  if (m_DisplayMode == DisplayMode::Off || !isActiveAndEnabled()) return;
  m_View->Appear();
  if (!IsInSight(position())) return;
  const float size = m_DisplayMode == DisplayMode::Display2D ? ThingIcons::HalfWidth() / kModelWidth : 1;
  if (m_Map.effects)
    m_Map.effects->CreateEffectOneShot("500100602", {.position = position(), .scale = glm::vec3(size)});
  ui::SoundSetting::PlaySound("SE_APPEAR_PLACE");
}

void ThingObjectController::OnResetPosition(const glm::vec3& worldShift) {
  object().SetPosition(object().position() + worldShift);
}

void ThingObjectController::OnDisable() {
  EffectManager::DestroyEffect(m_Glitter, true);
  EffectManager::DestroyEffect(m_Halo, true);
  if (m_Map.icons) m_Map.icons->Remove(object());
  if (m_Map.thingNames) m_Map.thingNames->Remove(object());
  if (m_Map.lookPoints) m_Map.lookPoints->RemoveLookPoint(*this);
}

// At no time both forms.
void ThingObjectController::Show() {
  if (!m_View) return;  // still being made
  const bool takesTaps = m_EnabledOfCollider && m_Look.takesTaps;
  m_View->SetEnabled(m_DisplayMode == DisplayMode::Display3D);
  m_TouchCollider->SetEnabled(m_DisplayMode == DisplayMode::Display3D && takesTaps);
  ShowEffects();
  if (auto* looks = m_Map.lookPoints.get()) {
    if (isActiveAndEnabled() && m_DisplayMode == DisplayMode::Display3D) {
      looks->AddLookPoint(*this);
    } else {
      looks->RemoveLookPoint(*this);
    }
  }
  if (auto* names = m_Map.thingNames.get()) {
    if (isActiveAndEnabled() && m_DisplayMode != DisplayMode::Off && !m_Look.name.empty()) {
      const float height = m_Look.nameHeight > 0 ? m_Look.nameHeight : m_View->height() * m_Look.scale;
      names->Set(object(), {m_Look.name, height, m_View->radius() * m_Look.scale,
                            m_DisplayMode == DisplayMode::Display2D, m_Look.logoId,
                            m_Look.isNameOptional && !m_Look.isSought, takesTaps});
    } else {
      names->Remove(object());
    }
  }
  ThingIcons* const icons = m_Map.icons.get();
  if (icons == nullptr) return;
  if (isActiveAndEnabled() && m_DisplayMode == DisplayMode::Display2D) {
    icons->Set(object(), {.position = position(),
                          .modelId = m_Look.modelId,
                          .state = static_cast<ThingIcons::State>(m_State),
                          .takesTaps = takesTaps,
                          .isSought = m_Look.isSought});
  } else {
    icons->Remove(object());
  }
}

void ThingObjectController::ShowEffects() {
  if (!m_Map.effects) return;
  const bool glitters = m_Glitters && isActiveAndEnabled() && m_DisplayMode == DisplayMode::Display3D;
  const bool hasHalo =
      m_Look.halo != nullptr && isActiveAndEnabled() && m_DisplayMode == DisplayMode::Display2D;
  if (!glitters) {
    EffectManager::DestroyEffect(m_Glitter, true);
  } else if (!m_Glitter) {
    m_Glitter = m_Map.effects->CreateEffect("500100601", object());
  }
  if (!hasHalo) {
    EffectManager::DestroyEffect(m_Halo, true);
  } else if (!m_Halo) {
    m_Halo = m_Map.effects->CreateEffect(m_Look.halo, [this] {
      return EffectPlace{.position = position(), .scale = glm::vec3(ThingIcons::HalfWidth())};
    });
  }
}

void ThingObjectController::OnPointerClick(engine::PointerEvent& event) {
  if (event.isPrimary() && onPointerClick) onPointerClick(m_UniqId);
}

}  // namespace field
