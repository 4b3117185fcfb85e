#pragma once

#include "engine/canvas/scroll_view.h"

namespace ui {

// A scroll view whose content is a grid of pages. It moves to the nearest page after a drag, and by one page
// after a short flick.
class PageScrollRect : public engine::ScrollView {
 public:
  int m_HorizontalPages = 3, m_VerticalPages = 3;
  bool m_MayFlick = true;
  float m_FlickMaxTime = .2f;    // seconds; a longer drag is no flick
  float m_FlickDistance = .01f;  // least length of a flick: share of the way from first to last page
  float m_Smooth = 10;           // speed towards a page: share of the remaining distance per second

  // Move to a page. A page that doesn't exist is ignored.
  void SetMoveHorizontalPage(int index) { SetMovePage(0, index); }
  void SetMoveVerticalPage(int index) { SetMovePage(1, index); }  // pages are counted from below
  int CurrentHorizontalPageIndex() const { return index_[0]; }
  int CurrentVerticalPageIndex() const { return index_[1]; }

  void OnBeginDrag(engine::PointerEvent& event) override;
  void OnEndDrag(engine::PointerEvent& event) override;
  void OnStart() override { Snap(); }
  void OnUpdate() override;

 private:
  int Pages(int axis) const { return axis == 0 ? m_HorizontalPages : m_VerticalPages; }
  float PlaceOf(int axis, int index) const { return Pages(axis) > 1 ? index / (Pages(axis) - 1.f) : 0; }
  void SetMovePage(int axis, int index);
  void Snap();

  int index_[2] = {0, 0};
  glm::vec2 dragStartPos_{0};
  double dragBegan_ = 0;
};

}  // namespace ui
