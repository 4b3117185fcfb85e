#pragma once

#include "engine/render/drawable.h"
#include "engine/render/renderer.h"
#include "field/entities/things/thing_forms.h"

namespace field {

// Once, after the renderer was made.
void AddDistantShader(engine::Renderer& renderer);

// A small model that stands where its object stands. Its motions are made while it is drawn, from the time
// alone: what nobody sees costs nothing.
class ThingView : public engine::Drawable {
 public:
  // From the camera: farther away it is a picture that faces the viewer, and then nothing.
  static constexpr float kModelReach = 78, kReach = 700;

  // A model that turns shows its front to the viewer, from wherever they look.
  void SetModel(int modelId, bool turns);
  float height() const { return forms_ ? forms_->height : 0; }
  float radius() const { return forms_ ? forms_->radius : 0; }
  glm::vec3 place() const;  // where it is seen, in the world

  void Appear();  // grows out of the ground
  void Hop();     // once, for joy
  // Calls the player: something can be done here now.
  void SetLively(bool lively) { lively_ = lively; }
  // Nothing more to do here for the moment.
  void SetPale(bool pale) { pale_ = pale; }

 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  glm::mat4 Moved(const glm::mat4& place) const;

  std::shared_ptr<const ThingForms> forms_;
  double appeared_ = -1, hopped_ = -1;  // when; before 0: long ago
  bool lively_ = false, pale_ = false, turns_ = false;
};

}  // namespace field
