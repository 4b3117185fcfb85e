#pragma once

#include "engine/canvas/event_system.h"

namespace engine {

// Runs the canvases of the scene: layout after the late updates, then geometry, drawing and pointer events.
// The main loop and every test of a canvas make one after the Engine.
//   Engine engine;
//   Ui ui;
//   ui.events.Feed({.position = {100, 100}, .pressed = true});
class Ui {
 public:
  Ui();

  EventSystem events;

 private:
  std::shared_ptr<void> layout_, field_, screen_;
};

}  // namespace engine
