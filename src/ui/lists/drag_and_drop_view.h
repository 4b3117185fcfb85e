#pragma once

#include <optional>

#include "engine/canvas/pointer.h"
#include "ui/tweens/tween_animation.h"

namespace ui {

// What the finger carries: a copy of the thing that was picked up.
class DraggableObject : public engine::Component {
 public:
  engine::Ref<TweenAnimation> m_SuccessTween, m_FailureTween;  // played at the drop, where they are set

  virtual void InitializeObject(engine::Object& selectedObject) = 0;  // dresses it like the original
  virtual void FinalizeObject() = 0;                                  // the original may be gone by then
};

enum class DroppedResult { None, Success, Failure };  // None: there was nothing to drop it on

// Decides what may be picked up, and what it means to drop it.
struct IDroppedObject {
  virtual ~IDroppedObject() = default;
  // The kind of copy to carry, a place in m_Prefabs; none where the thing stays where it is.
  virtual std::optional<std::size_t> BeginDragging(engine::Object& object, engine::PointerEvent& event) = 0;
  virtual void Dragging(engine::Object& object, engine::PointerEvent& event) = 0;
  // The copy takes no touches: event.hovered is what it was dropped on.
  virtual DroppedResult EndDragging(DraggableObject& copy, engine::Object& object,
                                    engine::PointerEvent& event) = 0;
};

// Lets the player pick things up, carry them across the screen and drop them. What isn't taken springs back.
//   Idle ── picked up ──▶ Dragging ── dropped ──▶ Finishing ── has played its end, or is back ──▶ Idle
// Its drags come from the TouchReceivers of the things, or through a DragPageScrollRect.
class DragAndDropView : public engine::Component {
 public:
  // -- Parts of the template
  std::vector<std::function<void(engine::Object&)>> m_Prefabs;  // each makes a kind of DraggableObject
  engine::Ref<IDroppedObject> m_DroppedObject;                  // the one on its own object where none is set
  engine::Ref<engine::Rect> m_RectTransformDraggingLayer;  // over everything else; made where none is set
  engine::Event<> onReturned;                              // what nobody took is back

  void OnBeginDragIcon(engine::Object& object, engine::PointerEvent& event);
  void OnDragIcon(engine::Object& object, engine::PointerEvent& event);
  void OnEndDragIcon(engine::Object& object, engine::PointerEvent& event);
  // Picks something up without asking who takes the drops.
  void CreateDragIcon(engine::Object& object, std::size_t kind);
  void Cancel();

  bool dragging() const { return state_ != State::Idle; }
  DraggableObject* draggableObject() const { return copy_.get(); }

  void OnStart() override;
  void OnLateUpdate() override;
  void OnDisable() override { Cancel(); }
  void OnDestroy() override;

 private:
  enum class State { Idle, Dragging, Finishing };
  bool IsCarrying(const engine::Object& object) const {
    return state_ == State::Dragging && original_ == &object && copy_;
  }
  void PlayEnd(TweenAnimation* tween, void (DragAndDropView::*next)());
  void ReturnDragStartPosition();

  State state_ = State::Idle;
  engine::Ref<engine::Object> original_;
  engine::Ref<DraggableObject> copy_;
  glm::vec3 dragStartPosition_{0};
  engine::Ref<engine::Object> ownLayer_;
};

}  // namespace ui
