#pragma once

#include <memory>

#include "engine/render/material.h"
#include "ui/tweens/tweens.h"

namespace ui {

// Animates a colour of a material, for everything that is drawn with it. Does nothing if the material has no
// such colour.
class TweenMaterialColor : public ValueTween<engine::Colour> {
 public:
  TweenMaterialColor() : ValueTween(engine::Colour(1), engine::Colour(1)) {}
  std::shared_ptr<engine::Material> m_Material;
  int m_ColorPropertyId = engine::ValueId("_Color");

 protected:
  std::optional<engine::Colour> Read() const override;
  void Write(const engine::Colour& colour) override;
};

// Start tweens with one call, without a template. Each tween is destroyed when it ends.
//   TweenerExtensions::TweenScaleXYZ(star, 0, 1, {.duration = .5f, .curve = EasingType::Sin_Out});
namespace TweenerExtensions {

enum class EasingType { Linear, Sin_In, Sin_Out };

struct Property {
  float duration = 3;  // seconds
  float delay = 0;
  int loops = 1;             // −1: endless
  bool isRoundTrip = false;  // goes there and back within one duration
  bool isDeltaTime = true;   // false: runs in real time
  EasingType curve = EasingType::Linear;
  std::function<void()> onEnd{};
};

void TweenScaleXYZ(engine::Object& object, float startScale, float endScale, Property property = {});
// The tween is a component of `owner`. It waits while the owner is inactive, and is destroyed with it.
void TweenColor(std::shared_ptr<engine::Material> material, engine::Object& owner,
                const engine::Colour& startColor, const engine::Colour& endColor, Property property = {},
                std::string_view colorPropName = "_Color");

}  // namespace TweenerExtensions

}  // namespace ui
