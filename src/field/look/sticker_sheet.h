#pragma once

#include <glm/vec2.hpp>
#include <map>
#include <memory>

#include "engine/render/texture.h"
#include "field/look/model_picture.h"

namespace field {

// Keeps pictures of models in one texture. Each is drawn when it is first requested.
class StickerSheet {
 public:
  explicit StickerSheet(const PictureView& view) : view_(view) {}
  static StickerSheet& Icons();    // icons for the flat map, with a white border
  static StickerSheet& Distant();  // pictures of things that are too far away for a model

  static constexpr int kPixels = 96;
  const PictureView& view() const { return view_; }

  struct Sticker {
    glm::vec2 from{0}, to{1};  // the part of the square that isn't empty
    glm::vec2 cell{0};         // the square's place in the texture, kCell wide
    glm::vec2 At(glm::vec2 inSquare) const { return cell + inSquare * kCell; }
  };
  static constexpr float kCell = 1.f / 8;
  // Returns the picture of a model. When the sheet is full, a new model gets the picture of another one.
  const Sticker& Find(int modelId);
  const std::shared_ptr<engine::Texture>& texture() const { return texture_; }

 private:
  static constexpr int kColumns = 8;
  const PictureView view_;
  std::shared_ptr<engine::Texture> texture_ =
      std::make_shared<engine::Texture>(kPixels * kColumns, kPixels* kColumns);
  std::map<int, Sticker> stickers_;  // keyed by model id
};

}  // namespace field
