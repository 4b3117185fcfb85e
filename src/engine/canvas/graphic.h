#pragma once

#include <memory>

#include "engine/canvas/geometry.h"
#include "engine/canvas/rect.h"
#include "engine/text/colour.h"

namespace engine {

struct Texture;

// A component that can reject hits on its object and on everything below. A rejected hit goes to what lies
// behind.
struct HitFilter {
  virtual ~HitFilter() = default;
  virtual bool IsRaycastLocationValid(glm::vec2 screen) const = 0;
};

// Base class of everything visible on a canvas. By itself, it fills its rectangle with its colour. A disabled
// graphic neither draws nor takes hits.
class Graphic : public Component, public ResizeListener {
 public:
  // What a graphic is to the others. Whatever changes the colours of a whole canvas treats each kind in its
  // own way (see Recolouring).
  enum class Role {
    Ground,   // carries others: paper, a button, a track
    Ink,      // stands out from its ground: text, an icon, a line
    Shadow,   // lies around others and sets them off
    Picture,  // has many colours
    Photo,    // is seen as it was taken
  };
  Role role = Role::Ground;  // set before the graphic is drawn

  const Colour& colour() const { return colour_; }
  void SetColour(const Colour& colour);
  void SetAlpha(float alpha) { SetColour({colour_.r, colour_.g, colour_.b, alpha}); }

  bool takesHits() const { return takesHits_; }
  void SetTakesHits(bool takesHits) { takesHits_ = takesHits; }

  // Fades to a tint, a second colour that is multiplied with colour(). The fade runs in real time; with 0
  // seconds, the tint changes immediately.
  void CrossFade(const Colour& target, float seconds, bool withAlpha = true);
  void CrossFadeAlpha(float alpha, float seconds);
  const Colour& tint() const { return tint_; }
  float renderAlpha() const { return tint_.a; }
  void SetRenderAlpha(float alpha) { CrossFadeAlpha(alpha, 0); }

  Rect& rect() const;
  Canvas* canvas() const { return rect().canvas(); }
  // Returns how many canvas units one pixel covers in a picture with this many pixels per unit.
  float UnitsPerPixel(float picturePixelsPerUnit) const;

  // Has the shape rebuilt before the next frame is drawn.
  void SetDirty() { dirty_ = true; }
  // Requests a new layout, because the size that the graphic asks for has changed.
  void SetLayoutDirty();
  void SetAllDirty() {
    SetDirty();
    SetLayoutDirty();
  }

  // -- For derived classes
  // Makes the shape, in the object's own space.
  virtual void OnPopulateMesh(Geometry& geometry);
  // The texture that the shape's uvs refer to; null for a plain colour.
  virtual std::shared_ptr<Texture> texture() const { return nullptr; }
  virtual void SetNativeSize() {}

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;
  void OnResized() override { SetDirty(); }

 protected:
  std::uint32_t packedColour() const { return PackColour(colour_); }
  // Whether a small picture may be copied to the atlas of all canvases. Pictures that change often should
  // return false. The uvs refer to texture() in either case.
  virtual bool sharesAtlas() const { return true; }
  // Whether the graphic is moved to whole pixels of the screen while it is neither scaled nor rotated.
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

// GraphicCast draws nothing and takes every hit in its rectangle. Behind a window, it keeps touches from
// everything below.
class GraphicCast : public Graphic {
 public:
  void OnPopulateMesh(Geometry&) override {}
};

}  // namespace engine
