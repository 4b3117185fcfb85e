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

// Everything the game runs on, put together in the order in which the parts need each other. Owned by main.
class Platform {
 public:
  // Throws engine::NoDisplay and engine::NoGraphics.
  Platform(const Options& options, const engine::Instance& instance);

  // The time of the computer, which goes on while it sleeps.
  using Clock = std::function<std::chrono::nanoseconds()>;
  static std::chrono::nanoseconds UpTime();
  // Thirty frames a second until the player leaves. The clock alone tells how much of the game is due.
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
  glm::vec2 arrows_{0}, way_{0};  // the keys held, and where they lead
  double turnsUntil_ = 0;         // the map, by hand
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
