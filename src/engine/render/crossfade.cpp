/*
 * Fades between two cameras: while the ratio lies between 0 and 1, the other camera draws into a
 * screen-sized texture, which the own camera's command puts on its target with the ratio as alpha.
 */
#include "engine/render/crossfade.h"

#include "engine/render/screen.h"

namespace engine {

void Crossfade::Operate(Camera& other, float ratio) {
  Camera& own = *object().Get<Camera>();
  const bool mixes = ratio > 0 && ratio < 1;
  own.SetEnabled(ratio < 1);
  own.commands.clear();
  other.SetEnabled(ratio > 0);
  other.target = {};
  other_ = other;
  // At either end only one camera is enabled, so the texture is given up and the other camera
  // keeps its empty target.
  if (!mixes) {
    target_ = {};
    return;
  }
  const glm::ivec2 size = Screen::size();
  if (target_.colour == nullptr || target_.size() != size) {
    target_ = {Texture::Drawn(size.x, size.y, PixelFormat::Rgba8),
               Texture::Drawn(size.x, size.y, PixelFormat::Depth24)};
  }
  other.target = target_;
  other.drawOrder = std::min(other.drawOrder, own.drawOrder - 1);  // its picture has to be there by then
  auto mix = std::make_shared<Material>();
  mix->queue = 3000;
  mix->values.Set(ValueId("_Color"), glm::vec4(1, 1, 1, ratio));
  own.commands = {{target_.colour, own.target, std::move(mix)}};
}

void Crossfade::OnDestroy() {
  if (other_) other_->target = {};
  if (auto* own = object().Get<Camera>()) own->commands.clear();
}

}  // namespace engine
