#pragma once

#include <cstdint>

union SDL_Event;
struct SDL_Window;
struct wl_callback;
struct wl_surface;

namespace engine {

// Sight finds out whether any part of an open window is visible, as far as the desktop reports that. X11
// reports when other windows cover it, except with a compositor. Wayland reports when a frame was shown.
class Sight {
 public:
  explicit Sight(SDL_Window* window);
  ~Sight();
  Sight(const Sight&) = delete;
  Sight& operator=(const Sight&) = delete;

  void Handle(const SDL_Event& event);
  void BeforeSwap();
  bool isHidden() const;

 private:
  bool isCovered_ = false;
  wl_surface* surface_ = nullptr;
  wl_callback* frame_ = nullptr;  // reports when the last frame is shown; null after that
  std::uint32_t swappedAt_ = 0;   // time of the last frame, in SDL's milliseconds
};

}  // namespace engine
