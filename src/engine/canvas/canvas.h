#pragma once

#include <memory>
#include <vector>

#include "engine/canvas/rect.h"

namespace engine {

class Camera;
class CanvasTree;

// The root of a tree of rectangles that are drawn together. It covers the whole screen, over the scene; the
// world positions of its objects are pixels from the lower left corner. A canvas inside another one is a part
// of it, unless it has its own order.
class Canvas : public Component {
 public:
  Canvas();
  ~Canvas() override;

  // Canvases are drawn in ascending order, and by age where the order is equal.
  int order = 0;
  bool hasOwnOrder = false;
  // Returns the outermost canvas that contains this one, or this one itself. The root's scale and camera
  // apply to all canvases in it.
  const Canvas& root() const;
  bool isApart() const { return hasOwnOrder || &root() == this; }  // whether the canvas is drawn separately

  // Scales the canvas so that this size fits the width (match 0) or the height (match 1) of the screen, or a
  // mean of both. Without a reference size, a unit is scaleFactor pixels.
  void SetReferenceSize(glm::vec2 size, float match = 0);
  void SetScaleFactor(float factor);
  float scaleFactor() const { return root().factor_; }

  float referencePixelsPerUnit = 100;  // a sprite with this density shows one pixel per unit

  // The camera that draws the canvas, in front of its scene; cameras with a higher drawOrder draw over it.
  // Without a camera, the canvas is drawn over everything.
  Ref<Camera> camera;

  // Returns the canvases that are drawn separately, in drawing order. Canvases without a camera come last.
  static const std::vector<Canvas*>& All();
  // Adapts the root canvas to the size of the screen. Must run before the layout.
  void FitScreen();
  CanvasTree& tree() { return *tree_; }

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  float factor_ = 1;
  glm::vec2 referenceSize_{0};
  float match_ = 0;
  glm::vec3 fitted_{0};  // screen size and scale factor at the last change
  int number_ = 0;
  std::unique_ptr<CanvasTree> tree_;
};

}  // namespace engine
