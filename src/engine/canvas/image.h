#pragma once

#include "engine/canvas/graphic.h"
#include "engine/canvas/layout.h"
#include "engine/render/sprite.h"

namespace engine {

// OuterUv returns the texture coordinates of a whole sprite, InnerUv those of the part inside its border.
Area OuterUv(const Sprite& sprite);
Area InnerUv(const Sprite& sprite);

// Shows a sprite: stretched, sliced (the border keeps its size, the middle stretches) or filled up to an
// amount. Without a sprite it is a plain rectangle.
class Image : public Graphic, public LayoutSource {
 public:
  enum class Type { Simple, Sliced, Filled };
  enum class FillWay { Horizontal, Vertical, Radial };  // radial: clockwise from the top

  const std::shared_ptr<Sprite>& sprite() const { return sprite_; }
  void SetSprite(std::shared_ptr<Sprite> sprite);

  Type type() const { return type_; }
  void SetType(Type type);
  void SetFillsCentre(bool fill);  // whether the middle of a sliced sprite is drawn

  float fillAmount() const { return fillAmount_; }
  void SetFillAmount(float amount);                       // 0 to 1
  void SetFillWay(FillWay way, bool fromFarEnd = false);  // far end: right, top, or counter-clockwise

  void SetNativeSize() override;

  void OnPopulateMesh(Geometry& geometry) override;
  std::shared_ptr<Texture> texture() const override;
  LayoutLength LengthOn(int axis) const override;

 private:
  template <class T>
  void Change(T& value, T to);
  void FillSliced(Geometry& geometry, const Sprite& sprite) const;
  void FillPart(Geometry& geometry, const Area& area, const Area& uv) const;
  void FillRadial(Geometry& geometry, const Area& area, const Area& uv) const;

  std::shared_ptr<Sprite> sprite_;
  Type type_ = Type::Simple;
  FillWay fillWay_ = FillWay::Horizontal;
  float fillAmount_ = 1;
  bool fromFarEnd_ = false;
  bool fillsCentre_ = true;
};

// Shows a texture as it is, such as a downloaded picture or what a camera draws.
class RawImage : public Graphic {
 public:
  RawImage() { role = Role::Picture; }

  void SetTexture(std::shared_ptr<Texture> texture);
  void SetNativeSize() override;

  void OnPopulateMesh(Geometry& geometry) override;
  std::shared_ptr<Texture> texture() const override { return texture_; }

 protected:
  bool sharesAtlas() const override { return false; }

 private:
  std::shared_ptr<Texture> texture_;
};

}  // namespace engine
