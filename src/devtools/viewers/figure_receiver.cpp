#include "devtools/viewers/figure_receiver.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "app/sound/sound_manager.h"
#include "devtools/wires/primitive_renderer.h"
#include "engine/scene/catalogue.h"
#include "engine/scene/maths.h"
#include "engine/scene/now.h"
#include "field/camera/main_camera.h"
#include "field/effects/popup_label_manager.h"
#include "field/entities/things/thing_view.h"
#include "field/world/map.h"
#include "framework/maths/line.h"
#include "framework/objects/scene_search.h"
#include "ui/theme/look.h"
#include "ui/tweens/transform_shake.h"
#include "ui/tweens/tweens.h"

namespace devtools {

using engine::Object;
using field::EffectManager;
namespace theme = ui::theme;

namespace {

constexpr float kShake = .6f, kBeforeTheEyes = 12, kBeforeTheBody = 2.5f;
constexpr const char* kFlash = "Flash";       // name of the light that flashes at a hit
constexpr int kHarm = 100, kHeavyHarm = 200;  // harm of a hit without bonuses or penalties

// Shows a number that rises and fades. Its colour tells whether it is lower than, equal to or higher than
// usual.
void ShowNumber(int number, int usual, const glm::vec3& place) {
  static const auto draw = [](const engine::Colour& colour) {
    return theme::DrawNumerals(colour, theme::Icon::Star);
  };
  static const theme::Numerals less = draw(theme::kInkSoft), same = draw(theme::kAccent),
                               more = draw(theme::kDanger);
  const theme::Numerals& numerals = number > usual ? less : number < usual ? more : same;
  Object& object = engine::Instantiate("HitNumber", nullptr, [&](Object& o) {
    field::BuildPopupLabel(o, numerals).m_Scale *= 2;  // enlarged: the stage takes up half of the screen
    o.SetLayer(field::kFigureLayer);
  });
  object.Get<ui::NumbersMesh>()->Setup(number, place, [&object] { engine::Destroy(object); });
}

}  // namespace

void FigureReceiver::OnCreate() {
  for (const char* name : {kBottom, kMiddle, kTop, kScreen}) Object::Create(name, &object());
  auto& shake = object().Add<ui::TransformShake>();
  shake.m_PositionIntenseX = kShake;
  Object& flash = Object::Create(kFlash, &object());
  flash.Add<engine::Light>();
  auto& fade = flash.Add<ui::TweenLight>();
  fade.m_Start = glm::vec3(1.5f);
  fade.m_End = glm::vec3(0);
  fade.m_AnimationTime = .3f;
  fade.m_ShowsStart = false;  // no light before the first hit
  fade.ReflectEnd();
}

void FigureReceiver::SetHeight(float height) {
  for (const auto& [name, share] : {std::pair(kBottom, 0.f), std::pair(kMiddle, .5f), std::pair(kTop, 1.f)}) {
    Node(name).SetLocalPosition({0, height * share, 0});
    Node(name).SetLocalScale(1.f / object().localScale());
  }
}

void FigureReceiver::StandAt(float x, float degrees) {
  object().Get<ui::TransformShake>()->SetEnabled(false);  // the shake would restore the old position
  object().SetLocalPosition({x, 0, 0});
  object().SetLocalRotation(engine::FromEuler({0, degrees, 0}));
}

void FigureReceiver::OnLateUpdate() {
  const Object& eye = map_.mainCamera->object();
  Node(kScreen).SetPosition(eye.position() + eye.forward() * kBeforeTheEyes);
}

Object& FigureReceiver::Node(const std::string& name) const {
  if (name == kTarget) return target ? target->Node(kMiddle) : map_.mainCamera->object();
  Object* part = framework::FindRecursively(object(), name);
  return part != nullptr ? *part : object();
}

void FigureReceiver::NotifyAnimationStart(const std::string& name) {
  if (settings_.areStill) return;
  if (auto* animator = object().Get<engine::Animator>()) return animator->SetTrigger(name);
  if (auto* animal = object().Get<field::ThingView>()) animal->Hop();  // animals have no other motion
}

// ---- Hits

void FigureReceiver::NotifyHitStart(Effect& effect, const field::EffectParameter& parameter,
                                    const std::string& node, const std::string&) {
  if (!target) return;
  const HitEffects& effects = kHitEffects[settings_.hits];
  field::EffectParameter hit = parameter;
  if (hit.name.empty())
    hit.name = target->kind_ == Kind::Animal ? effects.onAnimal
               : settings_.areHeavy          ? effects.heavy
                                             : effects.onPlayer;
  const Object& place = target->Node(node);
  const glm::vec3 toEye = map_.mainCamera->object().position() - place.position();
  hit.position += place.InverseTransformPoint(place.position() + glm::normalize(toEye) * kBeforeTheBody);
  target->NotifyEffectStart(effect, hit, node);
  const int usual = settings_.areHeavy ? kHeavyHarm : kHarm;
  target->TakeHit(HarmOf(usual, effects.kind, work, target->work), usual);
}

void FigureReceiver::TakeHit(int harm, int usualHarm) {
  object().Get<ui::TransformShake>()->Shake();
  Object& flash = Node(kFlash);
  flash.SetRotation(map_.mainCamera->object().rotation());
  flash.Get<ui::TweenLight>()->Begin();
  ShowNumber(-harm, -usualHarm, Node(kTop).position());
}

void FigureReceiver::NotifyCollisionStart(const field::CollisionParameter& collision) {
  using enum PrimitiveType;
  constexpr std::pair<std::string_view, PrimitiveType> kTypes[] = {
      {"SPHERE", SPHERE}, {"BOX", BOX}, {"CAPSULE", CAPSULE}};
  constexpr std::pair<std::string_view, glm::vec4> kColours[] = {{"DAMAGE_UP", {1, 0, 0, 1}},
                                                                 {"DAMAGE_DOWN", {.25f, .45f, 1, 1}}};
  const auto type = std::ranges::find(kTypes, collision.collisionType, [](const auto& t) { return t.first; });
  if (type == std::end(kTypes)) return;
  Object& shape = Object::Create(collision.name, &Node(collision.partName));
  shape.SetLocalPosition(collision.position);
  shape.SetLocalRotation(collision.rotation);
  shape.SetLocalScale(collision.scale);
  shape.SetLayer(field::kFigureLayer);
  auto& wires = shape.Add<PrimitiveRenderer>(Primitive{type->second, collision.center, collision.size});
  const auto colour = std::ranges::find(kColours, collision.name, [](const auto& c) { return c.first; });
  if (colour != std::end(kColours)) wires.lineColour = colour->second;
  wires.SetEnabled(settings_.showsCollisions);
  collisions_.emplace_back(collision, shape);
}

void FigureReceiver::NotifyCollisionFinish(const field::CollisionParameter& collision) {
  const auto shown = std::ranges::find(collisions_, collision, [](const auto& c) { return c.first; });
  if (shown == collisions_.end()) return;
  framework::SafeDestroy(shown->second);
  collisions_.erase(shown);
}

// ---- Effects and sounds

void FigureReceiver::NotifyEffectStart(Effect& effect, const field::EffectParameter& parameter,
                                       const std::string& node) {
  effect = map_.effects->CreateEffect(parameter.name, WayOf(parameter, node));
}

field::EffectPlayer::Updater FigureReceiver::WayOf(const field::EffectParameter& parameter,
                                                   const std::string& node) const {
  Object& from = Node(node);
  const glm::vec3 begin = from.TransformPoint(parameter.position);
  const bool faces = parameter.objectVerticalBillboard;
  const glm::quat turn = faces ? parameter.rotation * field::TurnToCamera(begin) : parameter.rotation;
  std::function<glm::vec3()> flight;
  if (const auto& moving = parameter.movingSetting; moving && moving->time > 0) {
    const glm::vec3 end = Node(moving->endNodeName).TransformPoint(moving->endNodeOffset);
    const glm::vec3 nodes[] = {begin, (begin + end) / 2.f + glm::vec3(0, moving->height, 0), end};
    const framework::CubicSpline way(nodes);
    const auto now = [] { return engine::GameTime(); };
    flight = [way, now, speed = way.length() / moving->time, start = now()] {
      return way.EvaluateNonuniform(speed * static_cast<float>(now() - start));
    };
  }
  field::EffectPlace place{.position = begin,
                           .rotation = faces ? turn : from.rotation() * turn,
                           .scale = parameter.scale,
                           .layer = field::kFigureLayer};
  return [place, flight, turn, from = engine::Ref<Object>(from), parameter]() mutable {
    if (flight) place.position = flight();
    if (from && parameter.followPosition) place.position = from->TransformPoint(parameter.position);
    if (from && parameter.followRotation) place.rotation = from->rotation() * turn;
    return place;
  };
}

void FigureReceiver::NotifyEffectFinish(Effect& effect) { EffectManager::DestroyEffect(effect, false); }

void FigureReceiver::NotifyPlaySound(const std::string& soundId) {
  if (!soundId.empty()) app::SoundManager::instance().Play(soundId);
}

}  // namespace devtools
