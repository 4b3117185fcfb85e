#pragma once

#include <chrono>

#include "devtools/frames/frame_graph.h"
#include "engine/canvas/names.h"
#include "engine/render/renderer.h"

namespace devtools {

// Shows the selected figures in a corner over the game: frame rate and drawing statistics, memory, and the
// graph of frame times.
class FrameDisplay : public engine::Component {
 public:
  explicit FrameDisplay(const engine::Renderer& renderer) : renderer_(renderer) {}

  // -- Parts of the template
  engine::Wired<engine::Text> m_Text{"m_Text"};
  engine::Wired<FrameGraph> m_Graph{"m_Graph"};

  void ShowRate(bool shown) { Switch(rate_, shown); }
  void ShowMemory(bool shown) { Switch(memory_, shown); }
  void ShowGraph(bool shown);

  void OnUpdate() override;

 private:
  using Clock = std::chrono::steady_clock;
  static constexpr float kInterval = .5f;  // seconds between two texts

  void Switch(bool& what, bool shown);
  std::string RateWords(float seconds) const;

  const engine::Renderer& renderer_;
  bool rate_ = false, memory_ = false;
  int frames_ = 0;  // frames since the last text
  Clock::time_point since_;
};

FrameDisplay& CreateFrameDisplay(const engine::Renderer& renderer);

}  // namespace devtools
