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

// One sentence for the player each: there is nowhere to open a window, or no OpenGL ES 3.0.
struct NoDisplay : std::runtime_error {
  using std::runtime_error::runtime_error;
};
struct NoGraphics : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Whether the open window is drawn by the processor, for want of a graphics card.
bool IsSoftwareDriver();

// The game's window with its drawing context. With SDL_VIDEODRIVER=offscreen it draws without a display.
// Owned by the main loop.
class Window {
 public:
  // Opens where and as large as it was left, which lies in `placeFile`; a size that is given wins. Throws
  // NoDisplay or NoGraphics.
  Window(const std::string& title, std::optional<glm::ivec2> size, std::filesystem::path placeFile);
  Window(const std::string& title, glm::ivec2 size) : Window(title, std::optional(size), {}) {}
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  // Gets every waiting event, first. The window itself keeps Screen up to date and tells the engine of pause,
  // focus and closing.
  std::function<void(const SDL_Event&)> onEvent;
  std::function<void(const std::string& path)> onFile;  // dropped on the window
  void PollEvents();
  void Raise();  // above other programs
  // The computer has slept: for the engine, as if the window had been put away meanwhile.
  void WakeUp();
  // Shows what was drawn.
  void Swap();
  // Nobody can see it: put away, on another desktop, or below other windows.
  bool isHidden() const { return paused_ || sight_->isHidden(); }
  // Waits until something happens to the window, or the time is over.
  void Wait(std::chrono::milliseconds most);

  float pixelsPerUnit() const;  // of the coordinates in its events
  float pixelsPerCentimetre() const;
  SDL_Window* handle() const { return window_; }  // for text input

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
  std::uint32_t seenSince_ = 0;  // in SDL's milliseconds
};

}  // namespace engine
