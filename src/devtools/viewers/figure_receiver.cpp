#include "devtools/viewers/figure_receiver.h"

#include "app/sound/sound_manager.h"
#include "field/camera/main_camera.h"
#include "field/entities/character_figure.h"
#include "framework/maths/line.h"
#include "framework/objects/scene_search.h"

namespace devtools {

using engine::Object;
using field::EffectManager;

void FigureReceiver::OnCreate() {
  using field::kFigureHeight;
  for (const auto& [name, height] :
       {std::pair(kBottom, 0.f), std::pair(kMiddle, kFigureHeight / 2), std::pair(kTop, kFigureHeight)})
    Object::Create(name, &object()).SetLocalPosition({0, height, 0});
}

Object& FigureReceiver::Node(const std::string& name) const {
  if (name == kEye) return field::MainCamera::instance()->object();
  Object* part = framework::FindRecursively(object(), name);
  return part != nullptr ? *part : object();
}

void FigureReceiver::NotifyAnimationStart(const std::string& name) {
  object().Get<engine::Animator>()->SetTrigger(name);
}

void FigureReceiver::NotifyEffectStart(Effect& effect, const field::EffectParameter& parameter,
                                       const std::string& node) {
  Object& from = Node(node);
  const glm::vec3 begin = from.TransformPoint(parameter.position);
  const auto& flight = parameter.movingSetting;
  if (!flight || flight->time <= 0) {
    const bool follows = parameter.followPosition;
    effect = EffectManager::CreateEffect(parameter.name, follows ? from : EffectManager::instance()->object(),
                                         {.position = follows ? parameter.position : begin,
                                          .scale = parameter.scale,
                                          .layer = field::kFigureLayer});
    return;
  }
  const glm::vec3 end = Node(flight->endNodeName).TransformPoint(flight->endNodeOffset);
  const glm::vec3 nodes[] = {begin, (begin + end) / 2.f + glm::vec3(0, flight->height, 0), end};
  const framework::CubicSpline way(nodes);
  const auto now = [] { return engine::Engine::Current().clock().time; };
  effect = EffectManager::CreateEffect(
      parameter.name,
      [way, now, speed = way.length() / flight->time, start = now()] {
        return way.EvaluateNonuniform(speed * static_cast<float>(now() - start));
      },
      field::kFigureLayer);
}

void FigureReceiver::NotifyEffectFinish(Effect& effect) { EffectManager::DestroyEffect(effect, false); }

void FigureReceiver::NotifyPlaySound(const std::string& soundId) {
  if (!soundId.empty()) app::SoundManager::instance().Play(soundId);
}

}  // namespace devtools
