#pragma once

#include "engine/render/drawable.h"
#include "engine/render/mesh.h"
#include "ui/theme/numerals.h"
#include "ui/tweens/tween_group.h"

namespace ui {

// A number in the 3D scene, made of pictures of its digits. It always faces the camera. Its tweens move it
// parallel to the screen, in pixels of the pictures.
class NumbersMesh : public engine::Drawable {
 public:
  enum class Anchor { Left, Center, Right };  // the part of the number that is at its position

  // -- Set by the template
  theme::Numerals m_NumberSprites;
  int m_Digit = 10;          // most digits shown, from the lowest one on
  float m_Space = 0;         // distance between the digits, in pixels
  float m_Scale = .01f;      // world units per pixel
  bool m_KeepsSize = false;  // the same size at any distance; m_Scale: share of the view's height per pixel
  Anchor m_Anchor = Anchor::Center;
  engine::Wired<TweenGroup> m_TweenTransition{"m_TweenTransition"};

  // The material, for tweens of its colour.
  const std::shared_ptr<engine::Material>& material() const { return material_; }

  // Shows a number at a position in the parent's coordinates, and plays the tweens.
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
