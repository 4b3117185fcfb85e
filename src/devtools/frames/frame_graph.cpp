/*
 * Times the parts of each frame and draws the results as stacked columns. While the graph is
 * enabled, hooks call Begin at the input moment and Add at the later ones. They share last_ as a
 * stopwatch: each Add books the time since the previous call, so the order of the moments decides
 * what a part contains. The results go into a ring of frames in which now_ is the current slot.
 */
#include "devtools/frames/frame_graph.h"

#include <algorithm>

namespace devtools {

using engine::Area;
using engine::Engine;
using engine::Moment;

void FrameGraph::OnEnable() {
  Graphic::OnEnable();
  last_ = Clock::now();
  const auto at = [this](Moment moment, auto action) {
    hooks_.push_back(Engine::Current().At(moment, std::move(action)));
  };
  at(Moment::Input, [this] { Begin(); });
  at(Moment::FixedStep, [this] { Add(FixedSteps); });
  at(Moment::Layout, [this] { Add(Updates); });
  at(Moment::Draw, [this] { Add(Drawing); });
}

void FrameGraph::OnDisable() {
  hooks_.clear();
  Graphic::OnDisable();
}

// Restarts the stopwatch, so the time between the last drawing and this input belongs to no part.
// The slot still holds an old frame and must be cleared, because Add only adds to it.
void FrameGraph::Begin() {
  last_ = Clock::now();
  now_ = (now_ + 1) % kFrames;
  frames_[now_] = {};
  SetDirty();
}

void FrameGraph::Add(Part part) {
  const auto now = Clock::now();
  frames_[now_][part] += std::chrono::duration<float>(now - std::exchange(last_, now)).count();
}

// Draws all frames but the current one, which isn't finished yet.
void FrameGraph::OnPopulateMesh(engine::Geometry& geometry) {
  const Area area = rect().area();
  const glm::vec2 size = area.max - area.min;
  for (float seconds = .01f; seconds < kFullSeconds; seconds += .01f) {
    const float height = area.min.y + size.y * seconds / kFullSeconds;
    geometry.AddQuad({{area.min.x, height}, {area.max.x, height + 1}}, {},
                     engine::PackColour({1, 1, 1, .3f}));
  }
  for (int column = 0; column < kFrames - 1; ++column) {
    // The slot after now_ is the oldest. With now_ = 0 the columns show slots 1 to 159.
    const auto& frame = frames_[(now_ + 1 + column) % kFrames];
    const float left = area.min.x + size.x * column / (kFrames - 1);
    const float right = area.min.x + size.x * (column + 1) / (kFrames - 1);
    float from = area.min.y;
    for (int part = 0; part < kParts; ++part) {
      // At a height of 100, 10 ms take 20 units. A frame beyond 50 ms is cut at the top, and parts
      // that no longer fit are left out.
      const float to = std::min(from + size.y * frame[part] / kFullSeconds, area.max.y);
      if (to > from) geometry.AddQuad({{left, from}, {right, to}}, {}, engine::PackColour(kColours[part]));
      from = to;
    }
  }
}

}  // namespace devtools
