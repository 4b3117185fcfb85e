#include "field/entities/things/thing_object_controller.h"

#include "field/entities/things/thing_icons.h"
#include "field/entities/things/thing_names.h"
#include "ui/widgets/sound_setting.h"

namespace field {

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
  if (m_DisplayMode != DisplayMode::Display3D) return;
  m_View->Appear();
  EffectManager::CreateEffectOneShot("500100602", {.position = position()});
  ui::SoundSetting::PlaySound("SE_APPEAR_PLACE");
}

void ThingObjectController::OnResetPosition(const glm::vec3& worldShift) {
  object().SetPosition(object().position() + worldShift);
}

void ThingObjectController::OnDisable() {
  ShowGlitter(false);
  if (auto* icons = ThingIcons::instance()) icons->Remove(object());
  if (auto* names = ThingNames::instance()) names->Remove(object());
  if (auto* looks = LookPointManager::instance()) looks->RemoveLookPoint(*this);
}

// At no time both forms.
void ThingObjectController::Show() {
  if (!m_View) return;  // still being made
  const bool takesTaps = m_EnabledOfCollider && m_Look.takesTaps;
  m_View->SetEnabled(m_DisplayMode == DisplayMode::Display3D);
  m_TouchCollider->SetEnabled(m_DisplayMode == DisplayMode::Display3D && takesTaps);
  ShowGlitter(m_Glitters && isActiveAndEnabled() && m_DisplayMode == DisplayMode::Display3D);
  if (auto* looks = LookPointManager::instance()) {
    isActiveAndEnabled() && m_DisplayMode == DisplayMode::Display3D ? looks->AddLookPoint(*this)
                                                                    : looks->RemoveLookPoint(*this);
  }
  if (auto* names = ThingNames::instance()) {
    if (isActiveAndEnabled() && m_DisplayMode != DisplayMode::Off && !m_Look.name.empty()) {
      names->Set(object(), {m_Look.name, m_View->height() * m_Look.scale, m_View->radius() * m_Look.scale,
                            m_DisplayMode == DisplayMode::Display2D, m_Look.logoId,
                            m_Look.isNameOptional && !m_Look.isSought, takesTaps});
    } else {
      names->Remove(object());
    }
  }
  ThingIcons* const icons = ThingIcons::instance();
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

void ThingObjectController::ShowGlitter(bool shown) {
  if (shown == static_cast<bool>(m_Glitter)) return;
  if (shown) {
    m_Glitter = EffectManager::CreateEffect("500100601", object());
  } else {
    EffectManager::DestroyEffect(m_Glitter, true);
  }
}

void ThingObjectController::OnPointerClick(engine::PointerEvent& event) {
  if (event.isPrimary() && onPointerClick) onPointerClick(m_UniqId);
}

}  // namespace field
