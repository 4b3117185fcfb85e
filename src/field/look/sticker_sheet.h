#pragma once

#include <glm/vec2.hpp>
#include <map>
#include <memory>

#include "engine/render/texture.h"
#include "field/look/model_picture.h"

namespace field {

// Pictures of models in one texture, each drawn when somebody first asks for it.
class StickerSheet {
 public:
  explicit StickerSheet(const PictureView& view) : view_(view) {}
  static StickerSheet& Icons();    // of the flat map: with a white border
  static StickerSheet& Distant();  // of what is too far away to be a model

  static constexpr int kPixels = 96;
  const PictureView& view() const { return view_; }

  struct Sticker {
    glm::vec2 from{0}, to{1};  // what isn't empty of its square
    glm::vec2 cell{0};         // the square's place in the texture, kCell wide
    glm::vec2 At(glm::vec2 inSquare) const { return cell + inSquare * kCell; }
  };
  static constexpr float kCell = 1.f / 8;
  // When the sheet is full, one of the others takes its place.
  const Sticker& Find(int modelId);
  const std::shared_ptr<engine::Texture>& texture() const { return texture_; }

 private:
  static constexpr int kColumns = 8;
  const PictureView view_;
  std::shared_ptr<engine::Texture> texture_ =
      std::make_shared<engine::Texture>(kPixels * kColumns, kPixels* kColumns);
  std::map<int, Sticker> stickers_;  // by model
};

}  // namespace field
