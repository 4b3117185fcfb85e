#include "field/entities/things/thing_object_controller.h"

#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "field/entities/things/thing_icons.h"
#include "field/entities/things/thing_names.h"
#include "field/world/map.h"
#include "ui/widgets/sound_setting.h"

namespace field {

namespace {

constexpr float kModelWidth = 3;  // width of a model that the effects are designed for

bool IsInSight(const glm::vec3& position) {
  const engine::Camera* camera = engine::Camera::Main();
  if (camera == nullptr) return false;
  const glm::vec3 at = camera->WorldToScreen(position);
  const glm::vec2 size = engine::Screen::size();
  return at.z > 0 && at.x > 0 && at.y > 0 && at.x < size.x && at.y < size.y;
}

// The volume that takes taps, at the place where the model is drawn.
struct Touch : engine::Volume {
  glm::mat4 PlaceSeenFrom(const glm::vec3& eye) const override {
    glm::mat4 place = Volume::PlaceSeenFrom(eye);
    place[3] = glm::vec4(object().Get<ThingView>()->place(), 1);
    return place;
  }
};

}  // namespace

void ThingObjectController::OnCreate() {
  view_ = object().Add<ThingView>();
  touchCollider_ = object().Add<Touch>();
  touchCollider_->pictureFrom = ThingView::kModelReach;
}

void ThingObjectController::Initialize(const std::string& uniqId, const Look& look,
                                       const glm::vec3& position) {
  uniqId_ = uniqId;
  look_ = look;
  state_ = ThingState::Plain;
  object().SetPosition(position);
  object().SetLocalRotation(glm::quat(1, 0, 0, 0));
  object().SetLocalScale(glm::vec3(look.scale));
  view_->SetModel(look.modelId, look.manners);
  touchCollider_->radius = view_->radius();
  touchCollider_->height = view_->height();
  touchCollider_->centre = {0, view_->height() / 2, 0};
  SetState(ThingState::Plain);
}

void ThingObjectController::SetDisplayMode(DisplayMode displayMode) {
  displayMode_ = displayMode;
  Show();
}

void ThingObjectController::SetEnabledOfCollider(bool enabled) {
  enabledOfCollider_ = enabled;
  Show();
}

void ThingObjectController::SetHidden(bool hidden) { SetActive(isActive_, hidden); }

void ThingObjectController::SetActive(bool active, bool hidden) {
  isActive_ = active;
  isHidden_ = hidden;
  object().SetActive(active && !hidden);
}

void ThingObjectController::SetState(ThingState state, bool glitters) {
  state_ = state;
  glitters_ = glitters;
  view_->SetLively(state == ThingState::Lively);
  view_->SetPale(state == ThingState::Pale || state == ThingState::Done);
  Show();
}

void ThingObjectController::SetSought(bool isSought) {
  if (std::exchange(look_.isSought, isSought) != isSought) Show();
}

void ThingObjectController::Become(int modelId) {
  look_.modelId = modelId;
  view_->SetModel(modelId, look_.manners);
  view_->Hop();
  SetState(ThingState::Plain);
}

void ThingObjectController::Appear() {
  if (displayMode_ == DisplayMode::Off || !isActiveAndEnabled()) return;
  view_->Appear();
  if (!IsInSight(position())) return;
  const bool isIcon = displayMode_ == DisplayMode::Display2D;
  const float size = isIcon ? ThingIcons::HalfWidth() / kModelWidth : 1;
  if (map_.effects)
    map_.effects->CreateEffectOneShot(
        "500100602", {.position = isIcon ? position() : view_->place(), .scale = glm::vec3(size)});
  ui::SoundSetting::PlaySound("SE_APPEAR_PLACE", position());
}

void ThingObjectController::OnResetPosition(const glm::vec3& worldShift) {
  object().SetPosition(object().position() + worldShift);
}

void ThingObjectController::OnDisable() {
  EffectManager::DestroyEffect(glitter_, true);
  EffectManager::DestroyEffect(halo_, true);
  if (map_.icons) map_.icons->Remove(object());
  if (map_.thingNames) map_.thingNames->Remove(object());
  if (map_.lookPoints) map_.lookPoints->RemoveLookPoint(*this);
}

// Shows either the model or the icon, never both.
void ThingObjectController::Show() {
  if (!view_) return;  // OnCreate has not run yet
  const bool takesTaps = enabledOfCollider_ && look_.takesTaps;
  view_->SetEnabled(displayMode_ == DisplayMode::Display3D);
  touchCollider_->SetEnabled(displayMode_ == DisplayMode::Display3D && takesTaps);
  ShowEffects();
  if (auto* looks = map_.lookPoints.get()) {
    if (isActiveAndEnabled() && displayMode_ == DisplayMode::Display3D) {
      looks->AddLookPoint(*this);
    } else {
      looks->RemoveLookPoint(*this);
    }
  }
  if (auto* names = map_.thingNames.get()) {
    if (isActiveAndEnabled() && displayMode_ != DisplayMode::Off && !look_.name.empty()) {
      const float height = look_.nameHeight > 0 ? look_.nameHeight : view_->height() * look_.scale;
      names->Set(object(),
                 {look_.name, height, view_->radius() * look_.scale, displayMode_ == DisplayMode::Display2D,
                  look_.logoId, look_.isNameOptional && !look_.isSought, takesTaps, look_.isSought});
    } else {
      names->Remove(object());
    }
  }
  ThingIcons* const icons = map_.icons.get();
  if (icons == nullptr) return;
  if (isActiveAndEnabled() && displayMode_ == DisplayMode::Display2D) {
    icons->Set(object(), {.position = position(),
                          .modelId = look_.modelId,
                          .state = state_,
                          .takesTaps = takesTaps,
                          .isSought = look_.isSought,
                          .mayCover = look_.mayCover});
  } else {
    icons->Remove(object());
  }
}

void ThingObjectController::ShowEffects() {
  if (!map_.effects) return;
  const bool glitters = glitters_ && isActiveAndEnabled() && displayMode_ == DisplayMode::Display3D;
  const bool hasHalo =
      look_.halo != nullptr && isActiveAndEnabled() && displayMode_ == DisplayMode::Display2D;
  if (!glitters) {
    EffectManager::DestroyEffect(glitter_, true);
  } else if (!glitter_) {
    glitter_ = map_.effects->CreateEffect("500100601", [this] {
      return EffectPlace{.position = view_->place(), .scale = glm::vec3(look_.scale)};
    });
  }
  if (!hasHalo) {
    EffectManager::DestroyEffect(halo_, true);
  } else if (!halo_) {
    halo_ = map_.effects->CreateEffect(look_.halo, [this] {
      return EffectPlace{.position = position(), .scale = glm::vec3(ThingIcons::HalfWidth())};
    });
  }
}

void ThingObjectController::OnPointerClick(engine::PointerEvent& event) {
  if (event.isPrimary() && onPointerClick) onPointerClick(uniqId_);
}

}  // namespace field
