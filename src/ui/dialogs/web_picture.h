#pragma once

#include "engine/canvas/layout.h"
#include "engine/canvas/names.h"

namespace ui {

// Loads a picture by its address and takes its size, limited to the width of the parent. Until it is loaded,
// or if that fails, it takes up no space.
class WebPicture : public engine::Component, public engine::LayoutSource {
 public:
  void Show(const std::string& address);
  engine::LayoutLength LengthOn(int axis) const override { return {.preferred = size_[axis]}; }

  void OnCreate() override;

 private:
  std::string address_;  // address of the last requested picture
  glm::vec2 size_{0};
};

}  // namespace ui
