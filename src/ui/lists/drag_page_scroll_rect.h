#pragma once

#include <optional>

#include "engine/canvas/names.h"
#include "ui/lists/drag_and_drop_view.h"

namespace ui {

// Turns a scroll view into pages side by side: a flick turns one page, and after a slow drag, the view moves
// to the nearest page. With a list that recycles its pages, the last page is followed by the first. The
// optional scrollbar shows the page and turns pages, too.
class DragPageScrollRect : public engine::Component {
 public:
  engine::Wired<engine::ScrollView> m_ScrollRect{"m_ScrollRect"};
  engine::Ref<engine::Scrollbar> m_ScrollPoint;    // a ScrollPoint, or a bar with the length of one page
  engine::Ref<DragAndDropView> m_DragAndDropView;  // receives the cells that are dragged up or down
  float m_ScrollSpeedThreshold = 1000;             // pixels per second; faster drags are flicks
  float m_ScrollStrength = 10;                     // strength of the spring that moves the view to the page
  bool m_IsEndless = false;
  engine::Event<int> onPageChanged;

  // If the pages go round, this may lie beyond the first and the last page; see NormalizePageNumber.
  int currentPageNumber() const { return currentPageNumber_; }
  int maxPageNumber() const { return maxPageNumber_; }
  int NormalizePageNumber(int pageNumber) const;

  // Turns one page forwards or backwards, with a sound. Does nothing beyond the ends.
  void MovePage(int movement);
  void SetPage(int newPageNumber, bool instant);
  void RefreshPage(int newPageNumber, int maxPageNumber);

  // Handle drags on the pages.
  void OnBeginDrag(engine::PointerEvent& event);
  void OnDrag(engine::PointerEvent& event);
  void OnEndDrag(engine::PointerEvent& event);
  // Handle drags that begin on a cell, and may pick it up.
  void OnBeginDrag(engine::Object& cell, engine::PointerEvent& event);
  void OnDrag(engine::Object& cell, engine::PointerEvent& event);
  void OnEndDrag(engine::Object& cell, engine::PointerEvent& event);

  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override;

 private:
  float PlaceOf(float page) const { return maxPageNumber_ > 1 ? page / (maxPageNumber_ - 1) : 0; }
  void Settle(float place);
  void GlideTo(float place);
  void ShowOnScrollPoint();

  int currentPageNumber_ = 0, maxPageNumber_ = 0;
  bool dragging_ = false;
  double dragBegan_ = 0;
  std::optional<float> jump_, target_;  // normalised scroll positions to jump to and to move to
  float arrival_ = 0;                   // squared distance at which the page counts as reached
  engine::Event<float>::Id listener_ = 0;
};

}  // namespace ui
