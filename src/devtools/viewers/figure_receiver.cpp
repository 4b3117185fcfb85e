#include "devtools/viewers/figure_receiver.h"

#include <algorithm>
#include <glm/common.hpp>

#include "app/sound/sound_manager.h"
#include "field/camera/main_camera.h"
#include "field/entities/character_figure.h"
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
  const auto now = [] { return engine::Engine::Current().clock().time; };
  const engine::Ref<Object> end(Node(flight->endNodeName));
  effect = EffectManager::CreateEffect(
      parameter.name,
      [=, flight = *flight, start = now()] {
        const float way = std::min(static_cast<float>(now() - start) / flight.time, 1.f);
        const glm::vec3 target = end ? end->TransformPoint(flight.endNodeOffset) : begin;
        return glm::mix(begin, target, way) + glm::vec3(0, flight.height * 4 * way * (1 - way), 0);
      },
      field::kFigureLayer);
}

void FigureReceiver::NotifyEffectFinish(Effect& effect) { EffectManager::DestroyEffect(effect, false); }

void FigureReceiver::NotifyPlaySound(const std::string& soundId) {
  if (!soundId.empty()) app::SoundManager::instance().Play(soundId);
}

}  // namespace devtools
