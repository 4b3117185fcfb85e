#pragma once

#include "engine/canvas/atlas.h"
#include "engine/canvas/event_system.h"

namespace engine {

class Input;

// Runs the canvases of the scene: layout after the late updates, then shapes, drawing and pointer events. The
// main loop, and every test of a canvas, creates a Ui after the Engine.
//   Engine engine;
//   Ui ui;
//   ui.events.Feed({.position = {100, 100}, .pressed = true});
class Ui {
 public:
  Ui();
  // Also passes the player's input to the canvases in each frame. The Input must have been created before.
  explicit Ui(Input& input);

  // Updates layout and shapes immediately, as at the end of a frame.
  void Update();

  EventSystem events;

 private:
  Atlas atlas_;
  std::vector<std::shared_ptr<void>> hooks_;
};

}  // namespace engine
