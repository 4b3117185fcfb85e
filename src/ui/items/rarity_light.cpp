#include "ui/items/rarity_light.h"

#include <algorithm>

#include "ui/theme/building.h"
#include "ui/theme/look.h"
#include "ui/theme/shapes.h"
#include "ui/tweens/tweens.h"

namespace ui {

using namespace engine;

void AddRarityLight(Object& parent, float size, std::int32_t rarity) {
  struct Light {
    Colour colour;
    float reach, edge;
  };
  constexpr Light kLights[] = {{theme::Rgb(0x6FC3E8), 12, 3}, {theme::Rgb(0xF6B428), 20, 4}};
  if (rarity < 2) return;
  const Light& light = kLights[std::min<std::size_t>(rarity - 2, std::size(kLights) - 1)];
  const float radius = std::min(size / 4, theme::kRadius);
  Object& frame = Object::Create("RarityLight", &parent);
  RectOf(frame).SetSizeDelta(glm::vec2(size));
  const auto add = [&](const char* name, std::shared_ptr<Sprite> sprite, float beyond) {
    Image& image = theme::AddShape(frame, name, {}, std::move(sprite), light.colour);
    image.rect().Fill(-beyond, -beyond, -beyond, -beyond);
    image.SetTakesHits(false);
  };
  add("Glow", theme::Shadow(radius, light.reach), light.reach);
  add("Edge", theme::Rounded(radius + light.edge), light.edge);
  frame.Add<CanvasGroup>();
  auto& pulse = frame.Add<TweenCanvasGroup>();
  pulse.m_Start = 1;
  pulse.m_End = .55f;
  pulse.m_AnimationStyle = TweenAnimation::AnimationStyle::RoundTrip;
  pulse.m_OneMotionTime = 1.8f;
  pulse.m_BeginsByItself = pulse.m_IsRepeat = pulse.m_IsEndless = true;
  pulse.m_AnimationCurve = Curve({{0, 0, 0, 0}, {1, 1, 0, 0}});
}

}  // namespace ui
