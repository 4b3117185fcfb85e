#pragma once

#include <glm/vec2.hpp>
#include <memory>
#include <vector>

#include "engine/render/texture.h"

namespace devtools {

// A white picture onto which others are copied.
class Sheet {
 public:
  explicit Sheet(glm::ivec2 size);
  // Copies a picture, with its upper left corner at `corner`. The whole picture must fit onto the sheet.
  void Put(const engine::Texture& picture, glm::ivec2 corner);
  const engine::Texture& picture() const { return picture_; }

 private:
  engine::Texture picture_;
};

// Arranges small pictures in rows, each below its caption.
Sheet Combine(const std::vector<std::shared_ptr<engine::Texture>>& pictures,
              const std::vector<std::shared_ptr<engine::Texture>>& captions);

}  // namespace devtools
