#pragma once

#include "engine/canvas/selectable.h"

namespace App::Sequence {

// The switch for the marks on the last unpainted blocks, and the arrow at the
// screen's edge that leads to the next of them.
class MarkGuide : public engine::Component {
 public:
  engine::Wired<engine::Button> m_ButtonMarks{"m_ButtonMarks"};
  engine::Wired<engine::Rect> m_Arrow{"m_Arrow"};

  void ToggleMarks();
  void OnUpdate() override;
};

// Fills the room of a screen, below everything added later.
void AddMarkGuide(engine::Object& room);

}  // namespace App::Sequence
