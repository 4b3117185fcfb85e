#pragma once

#include <memory>
#include <vector>

#include "engine/canvas/rect.h"

namespace engine {

class Camera;
class CanvasTree;

// The root of a tree of rectangles, drawn as one. It covers the whole picture and lies over the scene; its
// objects' world positions are pixels from the lower left corner. A canvas below another one belongs to that
// one, unless it has an order of its own.
class Canvas : public Component {
 public:
  Canvas();
  ~Canvas() override;

  // Canvases are drawn in rising order, equal ones in that of their creation.
  int order = 0;
  bool hasOwnOrder = false;
  // The topmost canvas above, or this one. Scale and camera are those of the root.
  const Canvas& root() const;
  bool isApart() const { return hasOwnOrder || &root() == this; }  // drawn by itself

  // The canvas scales so that this size fits the picture, by width (0) to height (1). Without
  // it a unit is scaleFactor pixels.
  void SetReferenceSize(glm::vec2 size, float match = 0);
  void SetScaleFactor(float factor);
  float scaleFactor() const { return root().factor_; }

  float referencePixelsPerUnit = 100;  // a sprite with as many pixels per unit shows one in a unit

  // Draws the canvas before the scenes of later cameras; none draws it over all.
  Ref<Camera> camera;

  // Canvases that are drawn by themselves, in drawing order; what no camera draws comes last.
  static const std::vector<Canvas*>& All();
  // Takes over the size of the screen; before the layout.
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
  glm::vec3 fitted_{0};  // the screen's size and the factor that it covers the screen with
  int number_ = 0;
  std::unique_ptr<CanvasTree> tree_;
};

}  // namespace engine
