#pragma once

#include <memory>
#include <vector>

#include "engine/canvas/rect.h"
#include "engine/render/camera.h"

namespace engine {

class CanvasTree;

// The root of a tree of rectangles, drawn as one. On the screen it covers the whole picture and lies over the
// scene; its objects' world positions are pixels from the lower left corner. In the field it lies where its
// object is, with one of its units for one of the world, and every camera draws it that shows its object's
// layer. A canvas below another one belongs to that one, unless it has an order of its own.
class Canvas : public Component {
 public:
  enum class Space { Screen, Field };

  Canvas();
  ~Canvas() override;

  Space space() const { return root().space_; }
  void SetSpace(Space space);

  // Canvases are drawn in rising order, equal ones in that of their creation.
  int order = 0;
  bool hasOwnOrder = false;
  // The topmost canvas above, or this one. Space, scale and cameras are those of the root.
  const Canvas& root() const;
  bool isApart() const { return hasOwnOrder || &root() == this; }  // drawn by itself

  // On the screen: the canvas scales so that this size fits the picture, by width (0) to height (1). Without
  // it a unit is scaleFactor pixels.
  void SetReferenceSize(glm::vec2 size, float match = 0);
  void SetScaleFactor(float factor);
  float scaleFactor() const { return root().factor_; }

  float referencePixelsPerUnit = 100;  // a sprite with as many pixels per unit shows one in a unit
  float glyphPixelsPerUnit = 1;        // in the field: how finely glyphs are drawn
  float glyphScale() const;            // pixels of glyphs for one unit

  // In the field: turns points of the screen into such of the canvas; the main camera where none is set. On
  // the screen: draws the canvas before the scenes of later cameras; none draws it over all.
  Ref<Camera> camera;
  // The camera that the canvas's points are seen through: null on the screen.
  const Camera* eventCamera() const;

  // Those that are drawn by themselves, in drawing order; what lies on the screen comes last.
  static const std::vector<Canvas*>& All();
  // Takes over the size of the screen; before the layout.
  void FitScreen();
  CanvasTree& tree() { return *tree_; }

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  Space space_ = Space::Screen;
  float factor_ = 1;
  glm::vec2 referenceSize_{0};
  float match_ = 0;
  glm::vec3 fitted_{0};  // the screen's size and the factor that it covers the screen with
  glm::vec3 ownPosition_{0}, ownScale_{1};
  int number_ = 0;
  std::unique_ptr<CanvasTree> tree_;
};

}  // namespace engine
