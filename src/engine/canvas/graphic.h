#pragma once

#include <memory>

#include "engine/canvas/geometry.h"
#include "engine/canvas/rect.h"
#include "engine/text/colour.h"

namespace engine {

struct Texture;

// Asked for each hit on its object or below; any refusal lets the hit fall through to what lies behind.
struct HitFilter {
  virtual ~HitFilter() = default;
  virtual bool IsRaycastLocationValid(glm::vec2 screen) const = 0;
};

// Base of everything seen on a canvas. As it stands it fills its rectangle with its colour. A disabled
// graphic neither draws nor takes hits.
class Graphic : public Component, public ResizeListener {
 public:
  const Colour& colour() const { return colour_; }
  void SetColour(const Colour& colour);
  void SetAlpha(float alpha) { SetColour({colour_.r, colour_.g, colour_.b, alpha}); }

  bool takesHits() const { return takesHits_; }
  void SetTakesHits(bool takesHits) { takesHits_ = takesHits; }

  // A second colour multiplied over the first, for states and fades, which leaves colour() alone. It moves in
  // real time; 0 seconds set it at once.
  void CrossFade(const Colour& target, float seconds, bool withAlpha = true);
  void CrossFadeAlpha(float alpha, float seconds);
  const Colour& tint() const { return tint_; }
  float renderAlpha() const { return tint_.a; }
  void SetRenderAlpha(float alpha) { CrossFadeAlpha(alpha, 0); }

  Rect& rect() const;
  Canvas* canvas() const { return rect().canvas(); }
  // Canvas units for one pixel of a picture with this many pixels per unit.
  float UnitsPerPixel(float picturePixelsPerUnit) const;

  // The shape has to be made anew before the next picture.
  void SetDirty() { dirty_ = true; }
  // The size that it asks of a layout has changed.
  void SetLayoutDirty();
  void SetAllDirty() {
    SetDirty();
    SetLayoutDirty();
  }

  // -- For deriving classes
  // Makes the shape, in the object's own space.
  virtual void OnPopulateMesh(Geometry& geometry);
  // What the uvs refer to; null for plain colour.
  virtual std::shared_ptr<Texture> texture() const { return nullptr; }
  virtual void SetNativeSize() {}

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;
  void OnResized() override { SetDirty(); }

 protected:
  std::uint32_t packedColour() const { return PackColour(colour_); }
  // Small pictures share the canvas's atlas, though uvs refer to texture(); those that change often should
  // not.
  virtual bool sharesAtlas() const { return true; }
  // Moved to whole pixels of the screen, where it is neither scaled nor turned.
  virtual bool standsOnPixels() const { return false; }

 private:
  friend class CanvasTree;
  Steps Fade(Colour target, float seconds);

  mutable Rect* rect_ = nullptr;
  Colour colour_{1};
  Colour tint_{1};
  Routine fade_;
  Geometry geometry_;
  bool takesHits_ = true;
  bool dirty_ = true;
};

// Draws nothing and takes every hit in its rectangle: the layer behind a window that keeps touches from what
// lies below.
class GraphicCast : public Graphic {
 public:
  void OnPopulateMesh(Geometry&) override {}
};

}  // namespace engine
