#pragma once

#include <optional>

#include "engine/canvas/names.h"
#include "ui/lists/drag_and_drop_view.h"

namespace ui {

// Turns a scroll view into pages side by side: a flick turns one page, a slow drag settles on the nearest. It
// may go round, over a list that recycles its pages. Its scrollbar, where it has one, shows the page and
// turns pages too.
class DragPageScrollRect : public engine::Component {
 public:
  engine::Wired<engine::ScrollView> m_ScrollRect{"m_ScrollRect"};
  engine::Ref<engine::Scrollbar> m_ScrollPoint;    // a ScrollPoint, or a bar as long as one page
  engine::Ref<DragAndDropView> m_DragAndDropView;  // gets the cells that are dragged up or down
  float m_ScrollSpeedThreshold = 1000;             // pixels a second: a flick
  float m_ScrollStrength = 10;                     // of the spring to the page
  bool m_IsEndless = false;
  engine::Event<int> onPageChanged;

  // Beyond the first and the last page where it goes round; NormalizePageNumber tells which one that is.
  int currentPageNumber() const { return currentPageNumber_; }
  int maxPageNumber() const { return maxPageNumber_; }
  int NormalizePageNumber(int pageNumber) const;

  // One page on or back, with its sound. Nothing beyond the ends.
  void MovePage(int movement);
  void SetPage(int newPageNumber, bool instant);
  void RefreshPage(int newPageNumber, int maxPageNumber);

  // Drags of the pages.
  void OnBeginDrag(engine::PointerEvent& event);
  void OnDrag(engine::PointerEvent& event);
  void OnEndDrag(engine::PointerEvent& event);
  // Drags that begin on a cell, and may carry it away.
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
  std::optional<float> jump_, target_;  // normalised places of the scroll view
  float arrival_ = 0;                   // squared distance that counts as being there
  engine::Event<float>::Id listener_ = 0;
};

}  // namespace ui
