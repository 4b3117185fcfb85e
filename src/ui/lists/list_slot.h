#pragma once

#include "engine/canvas/rect.h"
#include "engine/scene/catalogue.h"

namespace ui {

// A place in a list that shows one of several models. Each is made when it is first asked for.
class ListSlot : public engine::Component {
 public:
  std::vector<std::function<void(engine::Object&)>> m_SlotPrefabs;  // set by the template

  engine::Object& active() const { return *instances_.at(currentActiveIndex_); }
  std::size_t activeIndex() const { return currentActiveIndex_; }
  engine::Object& ChangeActiveSlot(std::size_t index);

  void OnCreate() override { ChangeActiveSlot(0); }

 private:
  std::vector<engine::Ref<engine::Object>> instances_;
  std::size_t currentActiveIndex_ = 0;
};

// Keeps its rectangle where another one is.
class LinkTransform : public engine::Component {
 public:
  engine::Wired<engine::Rect> m_TargetTransform{"m_TargetTransform"};
  bool m_UseLocalPosition = false;  // the place within the parent; else that on the screen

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
