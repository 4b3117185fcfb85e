#include "engine/render/sight.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <wayland-client-protocol.h>

namespace engine {

Sight::Sight(SDL_Window* window) {
  SDL_SysWMinfo info;
  SDL_VERSION(&info.version);
  if (SDL_GetWindowWMInfo(window, &info) == SDL_FALSE) return;
  if (info.subsystem == SDL_SYSWM_WAYLAND) surface_ = info.info.wl.surface;
  if (info.subsystem != SDL_SYSWM_X11) return;
  XWindowAttributes now;
  XGetWindowAttributes(info.info.x11.display, info.info.x11.window, &now);
  XSelectInput(info.info.x11.display, info.info.x11.window, now.your_event_mask | VisibilityChangeMask);
  SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
}

Sight::~Sight() {
  if (frame_ != nullptr) wl_callback_destroy(frame_);
}

void Sight::Handle(const SDL_Event& event) {
  if (event.type != SDL_SYSWMEVENT) return;
  const XEvent& told = event.syswm.msg->msg.x11.event;
  if (told.type == VisibilityNotify) isCovered_ = told.xvisibility.state == VisibilityFullyObscured;
}

void Sight::BeforeSwap() {
  static constexpr wl_callback_listener kShown{[](void* frame, wl_callback* shown, std::uint32_t) {
    wl_callback_destroy(shown);
    *static_cast<wl_callback**>(frame) = nullptr;
  }};
  if (surface_ == nullptr || frame_ != nullptr) return;
  frame_ = wl_surface_frame(surface_);
  wl_callback_add_listener(frame_, &kShown, &frame_);
  swappedAt_ = SDL_GetTicks();
}

bool Sight::isHidden() const {
  constexpr std::uint32_t kLate = 500;
  return isCovered_ || (frame_ != nullptr && SDL_GetTicks() - swappedAt_ > kLate);
}

}  // namespace engine
