#pragma once

#include "engine/canvas/rect.h"

namespace engine {

// The length that an object asks for on one axis (0 horizontal, 1 vertical). Negative values ask for nothing.
// Space that is left over is shared in proportion to the flexible values.
struct LayoutLength {
  float minimum = -1, preferred = -1, flexible = -1;
};

// A component that tells a layout which size it needs. If an object has several, each value comes from the
// source with the highest priority, and the largest value wins among equal priorities.
struct LayoutSource {
  virtual ~LayoutSource() = default;
  virtual LayoutLength LengthOn(int axis) const = 0;
  virtual int layoutPriority() const { return 0; }
};

// A component that sets its own rectangle or those of its children. Arrange is called for the horizontal axis
// from the top of the tree down, then for the vertical one.
struct LayoutController {
  virtual ~LayoutController() = default;
  virtual void Arrange(int axis) = 0;
  // Whether the component sets its children's rectangles, so that a change of a child requires a new layout
  // of this object.
  virtual bool arrangesChildren() const { return true; }
};

// A component that is called once before and once after a layout pass. It has to ask for each pass with
// Layout::Listen.
struct LayoutListener {
  virtual ~LayoutListener() = default;
  virtual void OnPreLayout() {}
  virtual void OnPostLayout() {}
};

// Layout arranges the rectangles of all canvases. A change marks a rectangle. Once a frame, after the late
// updates, a pass lays out what is marked: pre-layout listeners, horizontal axis, vertical axis, post-layout
// listeners.
class Layout {
 public:
  // Lays out the rectangle, or the group that it is part of, with the next pass.
  static void Mark(Rect& rect);
  static void Listen(Component& listener);
  static void RebuildNow(Rect& rect);
  // Runs a layout pass now. Does nothing when it is called during a pass.
  static void Update();

  // Returns the lengths that an object asks for, combined from all its sources. They are at least 0.
  static LayoutLength LengthOf(const Rect& rect, int axis);
};

}  // namespace engine
