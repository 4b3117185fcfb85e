#pragma once

#include <vector>

#include "engine/canvas/rect.h"
#include "engine/render/camera.h"

namespace engine {

// The root of a tree of rectangles and what draws it. On the screen it covers the whole picture and lies over
// the scene; its objects' world positions are pixels from the lower left corner. In the field it lies where
// its object is, one unit of the canvas for one of the world, and is drawn by every camera that shows its
// layer. Below another canvas it draws with that one, unless it has an order of its own.
class Canvas : public Component {
 public:
  enum class Space { Screen, Field };
  Space space() const { return space_; }
  void SetSpace(Space space);

  // Canvases are drawn in rising order, equal ones in that of the scene.
  int order() const { return order_; }
  void SetOrder(int order);
  // For a canvas below another one: drawn apart from it, in its own order.
  bool hasOwnOrder() const { return ownOrder_; }
  void SetHasOwnOrder(bool own);

  // On the screen: the canvas scales so that this size fits the picture, by width (0) to height (1); without
  // it a unit is scaleFactor pixels.
  void SetReferenceSize(glm::vec2 size, float match = 0);
  float scaleFactor() const;
  void SetScaleFactor(float factor);
  // Pixels of a picture for one unit: a picture with as many pixels per unit is shown pixel by unit.
  float referencePixelsPerUnit = 100;
  // In the field: pixels that glyphs have for one unit.
  float glyphPixelsPerUnit = 1;

  // Turns points of the screen into points of the canvas. In the field it is the main camera where none is
  // set; on the screen none is needed, and one that is set draws the canvas behind the scenes of later
  // cameras.
  Ref<Camera> camera;
  // The one that points are turned with: null on the screen.
  const Camera* eventCamera() const;

  const std::vector<DrawItem>& items() const;

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  friend class CanvasBatcher;
  friend class CanvasDrawer;

  Space space_ = Space::Screen;
  int order_ = 0;
  bool ownOrder_ = false;
  float factor_ = 1;
  glm::vec2 referenceSize_{0};
  float match_ = 0;
};

}  // namespace engine
