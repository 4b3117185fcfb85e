#include "screens/treasure_box/box_stage.h"

#include <cmath>
#include <glm/gtc/constants.hpp>

#include "engine/render/drawable.h"
#include "engine/scene/maths.h"
#include "engine/scene/now.h"
#include "field/look/box_models.h"
#include "field/look/shadows.h"
#include "field/world/map.h"
#include "ui/theme/look.h"
#include "ui/theme/night.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
using glm::vec3;

namespace {

constexpr int kLayer = 28;  // only visible to this camera, while the field isn't drawn
constexpr float kArrived = .25f, kShakes = .3f, kOpens = .62f, kLidFlies = .55f;  // seconds

// Returns the progress, from 0 to 1, of something that starts at `begin` and takes `seconds`.
float Progress(float time, float begin, float seconds) {
  return glm::clamp((time - begin) / seconds, 0.f, 1.f);
}

}  // namespace

void BoxStage::Begin() {
  object().SetActive(true);
  startTime_ = RealTime();
  time_ = 0;
  isSkipped_ = hasShaken_ = false;
  for (auto& light : std::exchange(light_, {})) field::EffectManager::DestroyEffect(light, true);
  ui::SoundSetting::PlaySound("SE_OBJECTIVE_CHEST");
  Pose();
}

void BoxStage::Skip() {
  if (RealTime() - startTime_ < kIgnoreSkip) return;
  isSkipped_ = true;
  time_ = std::max(time_, kOpens + kLidFlies);
  Pose();
}

void BoxStage::OnUpdate() {
  time_ += Engine::Current().clock().delta;
  if (time_ >= kShakes && !std::exchange(hasShaken_, true)) m_Shake->Shake();
  Pose();
}

void BoxStage::Pose() {
  const float arrived = Progress(time_, 0, kArrived), flown = Progress(time_, kOpens, kLidFlies);
  const float bounce = std::sin(flown * glm::pi<float>() * 3) * (1 - flown) * .12f;
  m_Box->SetLocalScale(vec3(1 + bounce, 1 - bounce, 1 + bounce) *
                       (arrived + .25f * std::sin(arrived * glm::pi<float>())));
  // The lid flies up and over, and lands flat on the ground behind the box.
  const float lidHeight = field::WrappedBox().lidHeight;
  m_Lid->SetLocalPosition({-6.4f * flown, lidHeight * (1 - flown) + 26 * flown * (1 - flown), 4.4f * flown});
  m_Lid->SetLocalRotation(FromEuler({0, 50 * flown, 360 * flown}));
  if (time_ < kOpens || !light_.empty() || !map_.effects) return;
  for (const char* effect : {"500100704", "BoxLight"})
    light_.push_back(map_.effects->CreateEffect(effect, *m_Box, {.layer = kLayer}));
}

BoxStage& AddBoxStage(Object& parent, const field::Map& map) {
  Object& object = Object::Create("BoxStage", &parent);
  BoxStage& stage = object.Add<BoxStage>(map);

  Object& eye = Object::Create("Eye", &object);
  eye.SetLocalPosition({0, 19, -44});
  eye.SetLocalRotation(FromEuler({22, 0, 0}));
  Camera& camera = eye.Add<Camera>();
  camera.drawOrder = 1;
  camera.cullingMask = 1u << kLayer;
  const bool isNight = ui::theme::night.share > .5f;
  camera.background = ui::theme::Rgb(isNight ? 0x192856 : 0x2B4A55);
  camera.fieldOfView = 46;

  using enum field::Solid::Shape;
  const field::Solid ground[] = {
      {.shape = Soft, .foot = {0, -1.6f, 0}, .size = {19.6f, 1.2f, 19.6f}, .colour = 0x23855B, .around = 1},
      {.shape = Soft,
       .foot = {0, -1.1f, 0},
       .size = {18, 1.1f, 18},
       .colour = isNight ? 0x6E7481 : 0xD9C9A3,
       .around = 1}};
  field::AddModel(Object::Create("Ground", &object), field::BuildModel(ground));
  Object& box = Object::Create("Box", &object);
  const auto model = field::WrappedBox();
  field::AddModel(box, field::BuildModel(model.body));
  box.Add<MeshView>(field::ShadowMesh(5.5f), field::ShadowMaterial(true));
  Object& lid = Object::Create("Lid", &box);
  field::AddModel(lid, field::BuildModel(model.lid));
  box.SetLocalRotation(FromEuler({0, 24, 0}));
  auto& shake = box.Add<ui::TransformShake>();
  shake.m_TimeSeconds = kOpens - kShakes;
  shake.m_PositionIntenseX = 5;
  shake.m_PositionIntenseY = 2;
  stage.m_Shake = shake;
  stage.m_Box = box;
  stage.m_Lid = lid;

  object.SetLayerRecursively(kLayer);
  object.SetActive(false);
  return stage;
}

}  // namespace screens
