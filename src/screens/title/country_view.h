#pragma once

#include "engine/render/material.h"
#include "engine/scene/wiring.h"
#include "screens/title/country_painting.h"

namespace engine {
class Renderer;
}

namespace screens {

// Once, after the renderer was made.
void AddCountryShader(engine::Renderer& renderer);

// Shows the country below all canvases, over the whole window, with waves that run out from the shores.
class CountryView : public engine::Component {
 public:
  // Paints it on another thread, one wish after the other. The last picture stays until then; the first one
  // is a coarse one that is there at once.
  void Show(const CountryPainting::Wish& wish);

  void OnEnable() override;
  void OnDisable() override { source_.reset(); }
  void OnUpdate() override;

 private:
  struct Picture {
    std::shared_ptr<engine::Material> material;
    glm::vec2 size{1};  // pixels
  };

  void AddItems(std::vector<engine::DrawItem>& items) const;
  void Paint();
  void Take(const CountryPainting& painting);

  CountryPainting::Wish wish_;
  std::shared_ptr<engine::Mesh> window_;
  Picture shown_, before_;
  bool isPainting_ = false;
  float coming_ = 1;  // how far the new picture has faded in over the one before
  std::shared_ptr<void> source_;
};

}  // namespace screens
