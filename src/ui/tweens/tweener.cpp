#include "ui/tweens/tweener.h"

#include <numbers>

namespace ui {

using namespace engine;

std::optional<Colour> TweenMaterialColor::Read() const {
  const Values::Value* value = m_Material != nullptr ? m_Material->values.Find(m_ColorPropertyId) : nullptr;
  const auto* colour = value != nullptr ? std::get_if<glm::vec4>(value) : nullptr;
  return colour != nullptr ? std::optional(*colour) : std::nullopt;
}
void TweenMaterialColor::Write(const Colour& colour) {
  if (Read()) m_Material->values.Set(m_ColorPropertyId, colour);
}

namespace TweenerExtensions {

namespace {

// Returns a curve for an easing type. Sine curves are made of two cubics, which are close enough.
Curve CurveOf(EasingType type) {
  constexpr float kSteep = std::numbers::pi_v<float> / 2, kMiddle = std::numbers::sqrt2_v<float> / 2;
  constexpr float kSlope = kSteep * kMiddle;
  switch (type) {
    case EasingType::Sin_In:
      return Curve({{0, 0, 0, 0}, {.5f, 1 - kMiddle, kSlope, kSlope}, {1, 1, kSteep, kSteep}});
    case EasingType::Sin_Out:
      return Curve({{0, 0, kSteep, kSteep}, {.5f, kMiddle, kSlope, kSlope}, {1, 1, 0, 0}});
    default:
      return Curve::Linear(0, 0, 1, 1);
  }
}

void Play(TweenAnimation& tween, Property property) {
  tween.m_AnimationTime = property.duration;
  tween.m_DelayTime = property.delay;
  tween.m_UseUnscaledTime = !property.isDeltaTime;
  tween.m_AnimationCurve = CurveOf(property.curve);
  if (property.isRoundTrip) tween.m_AnimationStyle = TweenAnimation::AnimationStyle::RoundTrip;
  tween.onFinish.AddFixed([&tween, left = property.loops, onEnd = std::move(property.onEnd)]() mutable {
    if (left < 0 || --left > 0) {
      tween.m_DelayTime = 0;
      return tween.Begin();
    }
    Destroy(tween);
    if (onEnd) onEnd();
  });
  tween.Begin();
}

}  // namespace

void TweenScaleXYZ(Object& object, float startScale, float endScale, Property property) {
  auto& tween = object.Add<TweenScale>();
  tween.m_Start = glm::vec3(startScale);
  tween.m_End = glm::vec3(endScale);
  Play(tween, std::move(property));
}

void TweenColor(std::shared_ptr<Material> material, Object& owner, const Colour& startColor,
                const Colour& endColor, Property property, std::string_view colorPropName) {
  auto& tween = owner.Add<TweenMaterialColor>();
  tween.m_Material = std::move(material);
  tween.m_ColorPropertyId = ValueId(colorPropName);
  tween.m_Start = startColor;
  tween.m_End = endColor;
  Play(tween, std::move(property));
}

}  // namespace TweenerExtensions

}  // namespace ui
