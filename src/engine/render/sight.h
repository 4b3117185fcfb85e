#pragma once

#include <cstdint>

union SDL_Event;
struct SDL_Window;
struct wl_callback;
struct wl_surface;

namespace engine {

// Whether something of an open window can be seen, as far as the desktop tells: X11 says when others cover
// it, unless a compositor draws them all, and Wayland when a frame was shown.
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
  wl_callback* frame_ = nullptr;  // the last one, until it was shown
  std::uint32_t swappedAt_ = 0;   // in SDL's milliseconds
};

}  // namespace engine
