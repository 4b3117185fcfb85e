#pragma once

#include "engine/render/drawable.h"
#include "engine/render/mesh.h"
#include "ui/theme/numerals.h"
#include "ui/tweens/tween_group.h"

namespace ui {

// A number in the field, made of pictures of its digits. It faces whoever looks at it, and its tweens move it
// within the plane in which it is seen, a unit for a pixel of the pictures.
class NumbersMesh : public engine::Drawable {
 public:
  enum class Anchor { Left, Center, Right };  // where the number has its place

  // -- Set by the template
  theme::Numerals m_NumberSprites;
  int m_Digit = 10;          // at most so many are shown, the lowest ones
  float m_Space = 0;         // between the digits, in pixels
  float m_Scale = .01f;      // units of the world for a pixel
  bool m_KeepsSize = false;  // wherever it is seen from: then m_Scale is the part of the picture's height
  Anchor m_Anchor = Anchor::Center;
  engine::Wired<TweenGroup> m_TweenTransition{"m_TweenTransition"};

  // The material, for tweens of its colour.
  const std::shared_ptr<engine::Material>& material() const { return material_; }

  // Shows a number at a place, as the object above counts it, and plays the tweens.
  void Setup(int value, const glm::vec3& position, std::function<void()> onFinished);
  void Shift(const glm::vec3& worldShift) { position_ += worldShift; }

  void OnCreate() override;

 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  void SetupMesh(int value);

  std::shared_ptr<engine::Mesh> mesh_ = std::make_shared<engine::Mesh>();
  std::shared_ptr<engine::Material> material_ = std::make_shared<engine::Material>();
  glm::vec3 position_{0};
  std::function<void()> onFinished_;
};

}  // namespace ui
