#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/render/material.h"

namespace engine {

class Camera;

// A DrawSource adds items to what a camera is about to draw. It is called once a frame for every camera.
// Items outside the camera's layers or view are dropped afterwards, so a source needn't check that. Items
// whose mesh has no bounds are always drawn.
using DrawSource = std::function<void(const Camera&, std::vector<DrawItem>&)>;
// Calls the source as long as the returned handle exists.
[[nodiscard]] std::shared_ptr<void> AddDrawSource(DrawSource source);

// The number of drawing orders for each canvas. The items of a canvas begin at its own order times this
// number.
constexpr int kOrdersOfCanvas = 1 << 20;
// A ScreenSource adds items that lie on the screen, over all cameras, in pixels from the lower left corner.
using ScreenSource = std::function<void(std::vector<DrawItem>&)>;
[[nodiscard]] std::shared_ptr<void> AddScreenSource(ScreenSource source);

// Returns a picture of the whole screen in this frame, without the canvases of this order and above. The
// texture is empty until the end of the frame.
[[nodiscard]] std::shared_ptr<Texture> TakePicture(int belowCanvas);

// Whether a camera saw the item in the last drawn frame; `seen` is what DrawItem::seen points at.
bool WasSeen(std::uint64_t seen);

}  // namespace engine
