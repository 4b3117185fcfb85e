#include "engine/render/screenshot.h"

#include "engine/render/screen.h"
#include "engine/render/texture.h"

namespace engine {

void Screenshot::OnCreate() {
  camera().SetEnabled(false);
  camera().beforeDrawing.Add(*this, [this](Camera&) { Prepare(); });
  camera().afterDrawing.Add(*this, [this](Camera&) { Finish(); });
}

void Screenshot::RequestTake(Request request) {
  requests_.push_back(std::move(request));
  camera().SetEnabled(true);
}

void Screenshot::Prepare() {
  const glm::ivec2 size = Screen::size();
  camera().background = requests_.front().background;
  camera().target = {Texture::Drawn(size.x, size.y, PixelFormat::Rgba8),
                     Texture::Drawn(size.x, size.y, PixelFormat::Depth24)};
}

void Screenshot::Finish() {
  const Request request = std::move(requests_.front());
  requests_.pop_front();
  camera().SetEnabled(!requests_.empty());
  const std::shared_ptr<Texture> picture = std::exchange(camera().target, {}).colour;
  request.onFinish(picture);
}

}  // namespace engine
