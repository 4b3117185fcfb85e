#pragma once

#include <chrono>

#include "devtools/frames/frame_graph.h"
#include "engine/canvas/names.h"
#include "engine/render/renderer.h"

namespace devtools {

// In a corner over the game, as far as it is switched on: the frame rate with what was drawn, the memory, and
// the graph.
class FrameDisplay : public engine::Component {
 public:
  explicit FrameDisplay(const engine::Renderer& renderer) : m_Renderer(renderer) {}

  // -- Parts of the template
  engine::Wired<engine::Text> m_Text{"m_Text"};
  engine::Wired<FrameGraph> m_Graph{"m_Graph"};

  void ShowRate(bool shown) { Switch(m_Rate, shown); }
  void ShowMemory(bool shown) { Switch(m_Memory, shown); }
  void ShowGraph(bool shown);

  void OnUpdate() override;

 private:
  using Clock = std::chrono::steady_clock;
  static constexpr float kInterval = .5f;  // seconds between two texts

  void Switch(bool& what, bool shown);
  std::string RateWords(float seconds) const;

  const engine::Renderer& m_Renderer;
  bool m_Rate = false, m_Memory = false;
  int m_Frames = 0;  // since the last text
  Clock::time_point m_Since;
};

FrameDisplay& CreateFrameDisplay(const engine::Renderer& renderer);

}  // namespace devtools
