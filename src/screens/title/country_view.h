#pragma once

#include "engine/render/material.h"
#include "engine/scene/wiring.h"
#include "screens/title/country_painting.h"

namespace engine {
class Renderer;
}

namespace screens {

// Adds the shader that CountryView needs. Call it once, after the renderer was created.
void AddCountryShader(engine::Renderer& renderer);

// Shows the country behind all canvases, in the whole window, with waves that run out from the shores.
class CountryView : public engine::Component {
 public:
  // Paints a picture on another thread. The last one stays until it is ready. The first time, a coarse
  // picture is shown immediately.
  void Show(const CountryPainting::Wish& wish);
  // Returns how far the picture that is seen is one of the night, from 0 to 1.
  float night() const { return glm::mix(float(before_.night), float(shown_.night), coming_); }

  void OnEnable() override;
  void OnDisable() override { source_.reset(); }
  void OnUpdate() override;

 private:
  struct Picture {
    std::shared_ptr<engine::Material> material;
    glm::vec2 size{1};  // pixels
    bool night = false;
  };

  void AddItems(std::vector<engine::DrawItem>& items) const;
  void Paint();
  void Take(const CountryPainting& painting, bool night);

  CountryPainting::Wish wish_;
  std::shared_ptr<engine::Mesh> window_;
  Picture shown_, before_;
  bool isPainting_ = false;
  float coming_ = 1;  // opacity of the new picture over the previous one
  std::shared_ptr<void> source_;
};

}  // namespace screens
