#pragma once

#include "engine/canvas/layout.h"
#include "engine/canvas/names.h"

namespace ui {

// A picture that is fetched by its address and then takes its own size, but no more width than its parent
// has. Until then, and where there is none, it takes no room.
class WebPicture : public engine::Component, public engine::LayoutSource {
 public:
  void Show(const std::string& address);
  engine::LayoutLength LengthOn(int axis) const override { return {.preferred = size_[axis]}; }

  void OnCreate() override;

 private:
  std::string address_;  // asked for last
  glm::vec2 size_{0};
};

}  // namespace ui
