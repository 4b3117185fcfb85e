#pragma once

#include <optional>

#include "engine/canvas/pointer.h"
#include "ui/tweens/tween_animation.h"

namespace ui {

// A copy of the dragged thing that follows the finger.
class DraggableObject : public engine::Component {
 public:
  engine::Ref<TweenAnimation> m_SuccessTween, m_FailureTween;  // optional; played at the drop

  virtual void InitializeObject(engine::Object& selectedObject) = 0;  // copies the look of the original
  virtual void FinalizeObject() = 0;  // called after the drag; the original may be gone
};

enum class DroppedResult { None, Success, Failure };  // None: there was no target

// Decides what can be dragged, and handles the drop.
struct IDroppedObject {
  virtual ~IDroppedObject() = default;
  // Returns the index in m_Prefabs of the copy to create, or nothing if the object can't be dragged.
  virtual std::optional<std::size_t> BeginDragging(engine::Object& object, engine::PointerEvent& event) = 0;
  virtual void Dragging(engine::Object& object, engine::PointerEvent& event) = 0;
  // Called when the player drops the copy; event.hovered is the object below it.
  virtual DroppedResult EndDragging(DraggableObject& copy, engine::Object& object,
                                    engine::PointerEvent& event) = 0;
};

// Lets the player drag things across the screen and drop them. A thing that isn't accepted returns to its
// place.
//   Idle ── picked up ──▶ Dragging ── dropped ──▶ Finishing ── animation has ended ──▶ Idle
// The drags are reported by the TouchReceivers of the things, or by a DragPageScrollRect.
class DragAndDropView : public engine::Component {
 public:
  // -- Parts of the template
  std::vector<std::function<void(engine::Object&)>> m_Prefabs;  // each creates one kind of DraggableObject
  engine::Ref<IDroppedObject> m_DroppedObject;                  // null: the component on the same object
  engine::Ref<engine::Rect> m_RectTransformDraggingLayer;  // layer above everything else; created if null
  engine::Event<> onReturned;  // raised when a refused thing has returned to its place

  void OnBeginDragIcon(engine::Object& object, engine::PointerEvent& event);
  void OnDragIcon(engine::Object& object, engine::PointerEvent& event);
  void OnEndDragIcon(engine::Object& object, engine::PointerEvent& event);
  // Starts a drag without asking the IDroppedObject.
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
