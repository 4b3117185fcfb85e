#include "engine/render/sprite.h"

#include "engine/render/texture.h"

namespace engine {

Sprite::Sprite(std::shared_ptr<Texture> texture) : texture(std::move(texture)), rect(0) {
  if (this->texture != nullptr) rect = {0, 0, this->texture->width, this->texture->height};
}

}  // namespace engine
