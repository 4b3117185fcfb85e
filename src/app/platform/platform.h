#pragma once

#include <chrono>
#include <functional>

#include "app/platform/options.h"
#include "engine/audio/audio_kit.h"
#include "engine/canvas/ui.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/render/scene_drawer.h"
#include "engine/render/window.h"
#include "engine/services/instance.h"
#include "engine/services/services.h"

namespace app {

// The window, the renderer, the engine and its services, created in the order of their dependencies. Owned by
// main.
class Platform {
 public:
  // Throws engine::NoDisplay and engine::NoGraphics.
  Platform(const Options& options, const engine::Instance& instance);

  // The time since the computer was started, including the time that it has slept.
  using Clock = std::function<std::chrono::nanoseconds()>;
  static std::chrono::nanoseconds UpTime();
  // Runs thirty frames a second until the player closes the game. The clock alone decides how much game time
  // each frame covers.
  void Run(const Clock& clock = UpTime);
  engine::Renderer& renderer() { return *renderer_; }

 private:
  engine::Services::Options ServiceOptions();
  engine::Walker::Steering Steer();
  void FitInput();
  void Open(const std::string& link);
  void SaveScreenshot();

  const Options options_;
  const engine::Instance& instance_;
  glm::vec2 arrows_{0}, way_{0};  // the arrow keys that are pressed, and their direction on the map
  double turnsUntil_ = 0;         // the time until which the view counts as being turned with the mouse
  engine::Window window_;
  std::unique_ptr<engine::Renderer> renderer_;
  engine::Engine engine_;
  engine::SceneDrawer drawer_;
  engine::Input input_;
  engine::Ui ui_;
  engine::Services services_;
  engine::AudioKit audio_;
};

}  // namespace app
