#pragma once

#include "engine/render/drawable.h"
#include "engine/render/renderer.h"
#include "field/entities/things/thing_forms.h"

namespace field {

// Adds the shader of distant things. Called once, after the renderer has been created.
void AddDistantShader(engine::Renderer& renderer);

// Draws a small model at the place of its object. Its animations are computed from the time while it is
// drawn, so that a hidden model costs nothing.
class ThingView : public engine::Drawable {
 public:
  // Distances from the camera. Beyond kModelReach, the model becomes a flat picture that faces the viewer;
  // beyond kReach, it isn't drawn.
  static constexpr float kModelReach = 78, kReach = 600;

  // How a model behaves towards the viewer and the player.
  struct Manners {
    bool turns = true;      // its front always faces the viewer
    bool makesRoom = true;  // it moves aside if the player stands on it
    bool givesWay = false;  // it is so large that it becomes see-through in front of the player
  };
  void SetModel(int modelId, const Manners& manners);
  float height() const { return forms_ ? forms_->height : 0; }
  float radius() const { return forms_ ? forms_->radius : 0; }
  glm::vec3 place() const;  // where the model is drawn, in the world

  void Appear();  // grows out of the ground
  void Hop();     // hops once
  // Makes the model hop again and again, because the player can do something here now.
  void SetLively(bool lively) { lively_ = lively; }
  // Makes the colours paler, because there is nothing to do here at the moment.
  void SetPale(bool pale) { pale_ = pale; }

 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  void ChooseSide(const engine::Object& eye);
  float Faded(const glm::vec3& eye, const glm::vec3& place) const;
  glm::mat4 Moved(const glm::mat4& place) const;

  Manners manners_;
  std::shared_ptr<const ThingForms> forms_;
  double appeared_ = -1, hopped_ = -1;  // times; negative for never
  bool lively_ = false, pale_ = false;
  float side_ = 1;  // where it makes room for the player: from -1, on the left, to 1, on the right
};

}  // namespace field
