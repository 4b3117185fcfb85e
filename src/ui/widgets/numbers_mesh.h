#pragma once

#include "engine/render/drawable.h"
#include "ui/tweens/tween_animation.h"
#include "ui/widgets/numbers_image.h"

namespace ui {

// A number in the field, made of pictures of its digits. It faces whoever looks at it.
class NumbersMesh : public engine::Drawable {
 public:
  enum class Anchor { Left, Center, Right };  // where the number has the object's place

  // -- Set by the template
  NumbersImage::Sprites m_NumberSprites;
  int m_Digit = 10;      // at most so many are shown, the lowest ones
  float m_Space = 0;     // between the digits
  float m_Scale = .01f;  // units of the world for a pixel
  engine::Colour color{1};
  Anchor m_Anchor = Anchor::Center;
  engine::Wired<TweenAnimation> m_TweenTransition{"m_TweenTransition"};

  // Shows a number at a place in the world and plays the tween.
  void Setup(int value, const glm::vec3& position, std::function<void()> onFinished);

 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  void SetupMesh(int value);

  std::shared_ptr<engine::Mesh> m_Mesh = std::make_shared<engine::Mesh>();
  engine::Values m_Values;
};

}  // namespace ui
