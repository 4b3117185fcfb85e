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
  m_OwnLayer = Object::Create("DragAndDropView DraggingLayer", UIRoot::FindRoot("Root Foreground"));
  m_RectTransformDraggingLayer = RectOf(*m_OwnLayer).Fill();
}

void DragAndDropView::OnDestroy() {
  if (m_OwnLayer) Destroy(*m_OwnLayer);
}

// ---- A drag

void DragAndDropView::CreateDragIcon(Object& object, std::size_t kind) {
  if (dragging()) return;
  SoundSetting::PlaySound(SoundSetting::Type::IconDrag);
  Object& copy = Instantiate("Dragged", &m_RectTransformDraggingLayer->object(), m_PrefabArray.at(kind));
  copy.GetOrAdd<CanvasGroup>().SetTakesHits(false);
  m_Copy = copy.Get<DraggableObject>();
  m_Original = object;
  m_State = State::Dragging;
  m_DragStartPosition = object.position();
  copy.SetPosition(m_DragStartPosition);
  m_Copy->InitializeObject(object);
}

void DragAndDropView::OnBeginDragIcon(Object& object, PointerEvent& event) {
  if (dragging()) return;
  if (const auto kind = m_DroppedObject->BeginDragging(object, event)) CreateDragIcon(object, *kind);
}

void DragAndDropView::OnDragIcon(Object& object, PointerEvent& event) {
  if (!IsCarrying(object)) return;
  const auto at = m_RectTransformDraggingLayer->ScreenToLocal(event.position);
  if (at) m_Copy->object().SetLocalPosition(glm::vec3(*at, 0));
  m_DroppedObject->Dragging(object, event);
}

void DragAndDropView::OnEndDragIcon(Object& object, PointerEvent& event) {
  if (!IsCarrying(object)) return;
  m_State = State::Finishing;
  const DroppedResult result = m_DroppedObject->EndDragging(*m_Copy, object, event);
  if (!m_Copy) return Cancel();  // the drop has changed the screen
  switch (result) {
    case DroppedResult::Success:
      SoundSetting::PlaySound(SoundSetting::Type::IconSet);
      return PlayEnd(m_Copy->m_SuccessTween.get(), &DragAndDropView::Cancel);
    case DroppedResult::Failure:
      return PlayEnd(m_Copy->m_FailureTween.get(), &DragAndDropView::ReturnDragStartPosition);
    case DroppedResult::None:
      return ReturnDragStartPosition();
  }
}

// ---- Its end

void DragAndDropView::PlayEnd(TweenAnimation* tween, void (DragAndDropView::*next)()) {
  if (tween == nullptr) return (this->*next)();
  tween->OnceFinished([view = Ref(*this), next] { (*view.*next)(); });
  tween->Begin();
}

void DragAndDropView::ReturnDragStartPosition() {
  SoundSetting::PlaySound(SoundSetting::Type::IconDrop);
  SpringPosition::Begin(m_Copy->object(), m_DragStartPosition,
                        {.worldSpace = true, .onFinish = [view = Ref(*this)] {
                           view->Cancel();
                           view->OnEndDragStartPositionAnimation.Raise();
                         }});
}

void DragAndDropView::Cancel() {
  m_State = State::Idle;
  m_Original = nullptr;
  DraggableObject* copy = std::exchange(m_Copy, {}).get();
  if (copy == nullptr) return;
  copy->FinalizeObject();
  Destroy(copy->object());
  if (auto* events = EventSystem::Find()) events->Select(nullptr);
}

// Nobody ends the drag of a thing that has gone, nor of one that its list has hidden.
void DragAndDropView::OnLateUpdate() {
  const bool held = m_Original && m_Original->activeInHierarchy();
  if (dragging() && (!m_Copy || (m_State == State::Dragging && !held))) Cancel();
}

}  // namespace ui
