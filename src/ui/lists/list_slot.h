#pragma once

#include "engine/canvas/rect.h"
#include "engine/scene/catalogue.h"

namespace ui {

// A place in a list that shows one of several templates. Each is created when it is first needed.
class ListSlot : public engine::Component {
 public:
  std::vector<std::function<void(engine::Object&)>> m_SlotPrefabs;  // each creates an object of one template

  engine::Object& active() const { return *instances_.at(currentActiveIndex_); }
  std::size_t activeIndex() const { return currentActiveIndex_; }
  engine::Object& ChangeActiveSlot(std::size_t index);

  void OnCreate() override { ChangeActiveSlot(0); }

 private:
  std::vector<engine::Ref<engine::Object>> instances_;
  std::size_t currentActiveIndex_ = 0;
};

// Keeps its object at the position of another rectangle.
class LinkTransform : public engine::Component {
 public:
  engine::Wired<engine::Rect> m_TargetTransform{"m_TargetTransform"};
  bool m_UseLocalPosition = false;  // uses the position within the parent instead of that on the screen

  void OnLateUpdate() override {
    const engine::Object& target = m_TargetTransform->object();
    if (m_UseLocalPosition) {
      object().SetLocalPosition(target.localPosition());
    } else {
      object().SetPosition(target.position());
    }
  }
};

}  // namespace ui
