#pragma once

#include <glm/vec2.hpp>
#include <memory>
#include <vector>

#include "engine/render/texture.h"

namespace devtools {

// A white picture that others are put onto.
class Sheet {
 public:
  explicit Sheet(glm::ivec2 size);
  // By its upper left corner. It has to fit.
  void Put(const engine::Texture& picture, glm::ivec2 corner);
  const engine::Texture& picture() const { return picture_; }

 private:
  engine::Texture picture_;
};

// Small pictures side by side, each below its caption, with as many in a row as look best.
Sheet Combine(const std::vector<std::shared_ptr<engine::Texture>>& pictures,
              const std::vector<std::shared_ptr<engine::Texture>>& captions);

}  // namespace devtools
