#include "ui/lists/drag_and_drop_view.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/event_system.h"
#include "engine/scene/catalogue.h"
#include "ui/roots/ui_root.h"
#include "ui/tweens/spring_position.h"
#include "ui/widgets/sound_setting.h"

namespace ui {

using namespace engine;

void DragAndDropView::OnStart() {
  if (!m_DroppedObject) m_DroppedObject = object().Get<IDroppedObject>();
  if (m_RectTransformDraggingLayer) return;
  ownLayer_ = Object::Create("DragAndDropView DraggingLayer", UIRoot::FindRoot("Root Foreground"));
  m_RectTransformDraggingLayer = RectOf(*ownLayer_).Fill();
}

void DragAndDropView::OnDestroy() {
  if (ownLayer_) Destroy(*ownLayer_);
}

// ---- Drag

void DragAndDropView::CreateDragIcon(Object& object, std::size_t kind) {
  if (dragging()) return;
  SoundSetting::PlaySound(SoundSetting::Type::IconDrag);
  Object& copy = Instantiate("Dragged", &m_RectTransformDraggingLayer->object(), m_Prefabs.at(kind));
  copy.GetOrAdd<CanvasGroup>().SetTakesHits(false);
  copy_ = copy.Get<DraggableObject>();
  original_ = object;
  state_ = State::Dragging;
  dragStartPosition_ = object.position();
  copy.SetPosition(dragStartPosition_);
  copy_->InitializeObject(object);
}

void DragAndDropView::OnBeginDragIcon(Object& object, PointerEvent& event) {
  if (dragging()) return;
  if (const auto kind = m_DroppedObject->BeginDragging(object, event)) CreateDragIcon(object, *kind);
}

void DragAndDropView::OnDragIcon(Object& object, PointerEvent& event) {
  if (!IsCarrying(object)) return;
  const auto at = m_RectTransformDraggingLayer->ScreenToLocal(event.position);
  if (at) copy_->object().SetLocalPosition(glm::vec3(*at, 0));
  m_DroppedObject->Dragging(object, event);
}

void DragAndDropView::OnEndDragIcon(Object& object, PointerEvent& event) {
  if (!IsCarrying(object)) return;
  state_ = State::Finishing;
  const DroppedResult result = m_DroppedObject->EndDragging(*copy_, object, event);
  if (!copy_) return Cancel();  // the drop may have closed the screen, and destroyed the copy
  switch (result) {
    case DroppedResult::Success:
      SoundSetting::PlaySound(SoundSetting::Type::IconSet);
      return PlayEnd(copy_->m_SuccessTween.get(), &DragAndDropView::Cancel);
    case DroppedResult::Failure:
      return PlayEnd(copy_->m_FailureTween.get(), &DragAndDropView::ReturnDragStartPosition);
    case DroppedResult::None:
      return ReturnDragStartPosition();
  }
}

// ---- End of a drag

void DragAndDropView::PlayEnd(TweenAnimation* tween, void (DragAndDropView::*next)()) {
  if (tween == nullptr) return (this->*next)();
  tween->OnceFinished([view = Ref(*this), next] { (*view.*next)(); });
  tween->Begin();
}

void DragAndDropView::ReturnDragStartPosition() {
  SoundSetting::PlaySound(SoundSetting::Type::IconDrop);
  SpringPosition::Begin(copy_->object(), dragStartPosition_,
                        {.worldSpace = true, .onFinish = [view = Ref(*this)] {
                           view->Cancel();
                           view->onReturned.Raise();
                         }});
}

void DragAndDropView::Cancel() {
  state_ = State::Idle;
  original_ = nullptr;
  DraggableObject* copy = std::exchange(copy_, {}).get();
  if (copy == nullptr) return;
  copy->FinalizeObject();
  Destroy(copy->object());
  if (auto* events = EventSystem::Find()) events->Select(nullptr);
}

// Cancels the drag if the dragged thing was destroyed or hidden, since there will be no end event then.
void DragAndDropView::OnLateUpdate() {
  const bool held = original_ && original_->activeInHierarchy();
  if (dragging() && (!copy_ || (state_ == State::Dragging && !held))) Cancel();
}

}  // namespace ui
