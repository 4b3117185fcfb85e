#pragma once

#include <chrono>
#include <filesystem>
#include <functional>
#include <glm/vec2.hpp>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/render/sight.h"
#include "engine/render/window_place.h"

union SDL_Event;
struct SDL_Window;

namespace engine {

// Errors whose text is shown to the player: there is no display for a window, or no OpenGL ES 3.0.
struct NoDisplay : std::runtime_error {
  using std::runtime_error::runtime_error;
};
struct NoGraphics : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Whether the open window is drawn by the processor, because there is no graphics card.
bool IsSoftwareDriver();

// The game's window with its drawing context. With SDL_VIDEODRIVER=offscreen it draws without a display.
// Owned by the main loop.
class Window {
 public:
  // Opens the window with the position and size at which it was closed, from `placeFile`. A given size takes
  // precedence. Throws NoDisplay or NoGraphics.
  Window(const std::string& title, std::optional<glm::ivec2> size, std::filesystem::path placeFile);
  Window(const std::string& title, glm::ivec2 size) : Window(title, std::optional(size), {}) {}
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  // Called for every event before the window handles it. The window itself updates Screen, and notifies the
  // engine of pause, focus and closing.
  std::function<void(const SDL_Event&)> onEvent;
  std::function<void(const std::string& path)> onFile;  // called for a file that is dropped on the window
  void PollEvents();
  void Raise();  // brings the window in front of other programs
  // Must be called after the computer has slept. For the engine, it is as if the window had been minimised
  // meanwhile.
  void WakeUp();
  // Shows the frame that was drawn.
  void Swap();
  // Whether the window is invisible: minimised, on another desktop, or covered by other windows.
  bool isHidden() const { return paused_ || sight_->isHidden(); }
  // Waits until the window gets an event, or until the time is over.
  void Wait(std::chrono::milliseconds most);

  float pixelsPerUnit() const;  // pixels per unit of the coordinates in the window's events
  float pixelsPerCentimetre() const;
  SDL_Window* handle() const { return window_; }  // SDL's window, for text input

 private:
  bool Open(const std::string& title, const WindowPlace& place, int samples);
  void Close();
  void Settle(WindowPlace place);
  void FollowPlace();
  void Keep(const WindowPlace& seen);
  void Handle(const SDL_Event& event);
  void SetPaused(bool paused);

  SDL_Window* window_ = nullptr;
  void* context_ = nullptr;
  std::optional<Sight> sight_;
  bool paused_ = false, focused_ = true;
  const std::filesystem::path placeFile_;
  WindowPlace kept_, seen_;
  std::uint32_t seenSince_ = 0;  // when seen_ last changed, in SDL's milliseconds
};

}  // namespace engine
