#pragma once

#include <memory>

#include "engine/render/material.h"
#include "ui/tweens/tweens.h"

namespace ui {

// A colour of a material, for all who draw with it. Nothing where the material doesn't have it.
class TweenMaterialColor : public ValueTween<engine::Colour> {
 public:
  TweenMaterialColor() : ValueTween(engine::Colour(1), engine::Colour(1)) {}
  std::shared_ptr<engine::Material> m_Material;
  int m_ColorPropertyId = engine::ValueId("_Color");

 protected:
  std::optional<engine::Colour> Read() const override;
  void Write(const engine::Colour& colour) override;
};

// Tweens that code starts with one call, where no template has prepared them. Each goes with its end.
//   TweenerExtensions::TweenScaleXYZ(star, 0, 1, {.duration = .5f, .curve = EasingType::Sin_Out});
namespace TweenerExtensions {

enum class EasingType { Linear, Sin_In, Sin_Out };

struct Property {
  float duration = 3;  // seconds
  float delay = 0;
  int loops = 1;             // −1: without end
  bool isRoundTrip = false;  // there and back within one duration
  bool isDeltaTime = true;   // else in real time
  EasingType curve = EasingType::Linear;
  std::function<void()> onEnd{};
};

void TweenScaleXYZ(engine::Object& object, float startScale, float endScale, Property property = {});
// The tween lives and waits with its owner.
void TweenColor(std::shared_ptr<engine::Material> material, engine::Object& owner,
                const engine::Colour& startColor, const engine::Colour& endColor, Property property = {},
                std::string_view colorPropName = "_Color");

}  // namespace TweenerExtensions

}  // namespace ui
