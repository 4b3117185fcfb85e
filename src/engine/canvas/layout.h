#pragma once

#include "engine/canvas/rect.h"

namespace engine {

// What something wants of an axis (0 horizontal, 1 vertical); negative for no wish. Flexible lengths share
// what is left over.
struct LayoutLength {
  float minimum = -1, preferred = -1, flexible = -1;
};

// Answered by components whose size a layout may ask for. The highest priority on an object wins value by
// value; of equal ones the largest.
struct LayoutSource {
  virtual ~LayoutSource() = default;
  virtual LayoutLength LengthOn(int axis) const = 0;
  virtual int layoutPriority() const { return 0; }
};

// Sets its own rectangle or those of its children. Called for the horizontal axis from the top of the tree
// down, then for the vertical one.
struct LayoutController {
  virtual ~LayoutController() = default;
  virtual void Arrange(int axis) = 0;
  // Its children's rectangles are its own business: a change in one of them is a change of this one's layout.
  virtual bool arrangesChildren() const { return true; }
};

// Called once around the next layout pass after asking for it with Layout::Listen.
struct LayoutListener {
  virtual ~LayoutListener() = default;
  virtual void OnPreLayout() {}
  virtual void OnPostLayout() {}
};

// The layout of all canvases. Changes mark a rectangle; once a frame, after the late updates, the marked ones
// are laid out: pre-layout listeners, horizontal axis, vertical axis, post-layout listeners.
class Layout {
 public:
  // Lays out the rectangle, or the group that it is part of, with the next pass.
  static void Mark(Rect& rect);
  static void Listen(Component& listener);
  static void RebuildNow(Rect& rect);
  // The whole pass, earlier than usual. Nothing happens from within a pass.
  static void Update();

  // What an object asks for, all its sources taken together; at least 0.
  static LayoutLength LengthOf(const Rect& rect, int axis);
};

}  // namespace engine
