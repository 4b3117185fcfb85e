#pragma once

#include <glm/vec4.hpp>
#include <map>
#include <memory>

#include "engine/render/texture.h"
#include "field/look/model_picture.h"

namespace App::Field::Look {

// Pictures of models in one texture, each drawn when somebody first asks for it.
class StickerSheet {
 public:
  explicit StickerSheet(const PictureView& view) : m_View(view) {}
  static StickerSheet& Icons();    // of the flat map: with a white border
  static StickerSheet& Distant();  // of what is too far away to be a model

  static constexpr int kPixels = 96;
  const PictureView& view() const { return m_View; }

  // Its place in the texture: left, lower, width, height, each from 0 to 1. When the sheet is full, the place
  // of the first sticker.
  glm::vec4 Find(int modelId);
  const std::shared_ptr<engine::Texture>& texture() const { return m_Texture; }

 private:
  static constexpr int kColumns = 8;
  const PictureView m_View;
  std::shared_ptr<engine::Texture> m_Texture =
      std::make_shared<engine::Texture>(kPixels * kColumns, kPixels* kColumns);
  std::map<int, int> m_Cells;  // by model
};

}  // namespace App::Field::Look
