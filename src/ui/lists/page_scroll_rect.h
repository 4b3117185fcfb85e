#pragma once

#include "engine/canvas/scroll_view.h"

namespace ui {

// A scroll view whose content is a grid of pages, in both directions. It glides to the nearest page after a
// drag, and turns one page after a short flick.
class PageScrollRect : public engine::ScrollView {
 public:
  int m_HorizontalPages = 3, m_VerticalPages = 3;
  bool m_MayFlick = true;
  float m_FlickMaxTime = .2f;    // seconds; a longer drag is none
  float m_FlickDistance = .01f;  // of the whole way from the first page to the last
  float m_Smooth = 10;           // part of the way that it glides, a second

  // Nothing for a page that isn't there.
  void SetMoveHorizontalPage(int index) { SetMovePage(0, index); }
  void SetMoveVerticalPage(int index) { SetMovePage(1, index); }  // from below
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
