#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/render/material.h"

namespace engine {

class Camera;

// Adds items to what a camera is about to draw; asked once a frame for every camera. Items outside its layers
// or its view are dropped afterwards, so a source need not look. Those whose mesh has no bounds always stay.
using DrawSource = std::function<void(const Camera&, std::vector<DrawItem>&)>;
// The source is asked as long as the handle lives.
[[nodiscard]] std::shared_ptr<void> AddDrawSource(DrawSource source);

// Adds items that lie on the screen, over all cameras, in pixels from the lower left corner. Those of a
// canvas have orders from its own one times this on.
constexpr int kOrdersOfCanvas = 1 << 20;
using ScreenSource = std::function<void(std::vector<DrawItem>&)>;
[[nodiscard]] std::shared_ptr<void> AddScreenSource(ScreenSource source);

// What the whole screen shows in this frame, without the canvases from this order on. The texture is empty
// until the end of the frame.
[[nodiscard]] std::shared_ptr<Texture> TakePicture(int belowCanvas);

// Whether a camera saw the item in the last drawn frame; `seen` is what DrawItem::seen points at.
bool WasSeen(std::uint64_t seen);

}  // namespace engine
