#pragma once

#include <array>
#include <chrono>

#include "engine/canvas/graphic.h"
#include "engine/scene/engine.h"

namespace devtools {

// A graph of the last frames: one column for each with the time of its parts, and a line for every 10 ms.
class FrameGraph : public engine::Graphic {
 public:
  static constexpr float kFullSeconds = .05f;
  enum Part { FixedSteps, Updates, Drawing, kParts };  // Updates: everything up to the layout of the canvases
  static constexpr std::array<engine::Colour, kParts> kColours{engine::Colour(.91f, .44f, .23f, 1),
                                                               engine::Colour(.30f, .70f, .45f, 1),
                                                               engine::Colour(.36f, .56f, .84f, 1)};

  void OnPopulateMesh(engine::Geometry& geometry) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  static constexpr int kFrames = 160;
  using Clock = std::chrono::steady_clock;

  void Begin();
  void Add(Part part);  // adds the time since the last call to this part

  std::array<std::array<float, kParts>, kFrames> frames_{};  // seconds
  int now_ = 0;
  Clock::time_point last_;
  std::vector<std::shared_ptr<void>> hooks_;
};

}  // namespace devtools
