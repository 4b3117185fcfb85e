#include "engine/render/window.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <glm/common.hpp>
#include <string_view>
#include <utility>

#include "engine/render/screen.h"
#include "engine/scene/closing.h"

namespace engine {

namespace {

constexpr int kSamples = 4;  // per pixel
constexpr float kUsualDotsPerInch = 96, kCentimetresPerInch = 2.54f;
constexpr glm::ivec2 kLeastSize{270, 480};  // text can still be read at this size

bool ShowsNothing() {
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  return driver == "offscreen" || driver == "dummy";
}

WindowPlace PlaceOf(SDL_Window* window) {
  WindowPlace place;
  SDL_GetWindowPosition(window, &place.position.x, &place.position.y);
  SDL_GetWindowSize(window, &place.size.x, &place.size.y);
  place.maximised = (SDL_GetWindowFlags(window) & SDL_WINDOW_MAXIMIZED) != 0;
  return place;
}

WindowPlace FirstPlace(const std::filesystem::path& file, std::optional<glm::ivec2> size) {
  if (auto left = ReadPlace(file)) return size ? WindowPlace{left->position, *size} : *left;
  SDL_Rect screen{0, 0, 1920, 1080};
  if (!ShowsNothing()) SDL_GetDisplayBounds(0, &screen);
  return {glm::ivec2(SDL_WINDOWPOS_CENTERED), size.value_or(UsualWindowSize({screen.w, screen.h}))};
}

}  // namespace

bool IsSoftwareDriver() {
  constexpr std::array<std::string_view, 4> kNames{"llvmpipe", "softpipe", "SwiftShader", "Software"};
  const std::string_view driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return std::ranges::any_of(kNames, [&](std::string_view name) { return driver.find(name) != driver.npos; });
}

Window::Window(const std::string& title, std::optional<glm::ivec2> size, std::filesystem::path placeFile)
    : placeFile_(std::move(placeFile)) {
  const bool started = SDL_InitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS) == 0;
  // Without a display, SDL may choose a driver that shows nothing. It is only accepted if SDL_VIDEODRIVER
  // asks for it.
  if (!started || (std::getenv("SDL_VIDEODRIVER") == nullptr && ShowsNothing())) {
    if (started) SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS);
    throw NoDisplay("There is no display to open a window on. Try: xvfb-run ./run");
  }
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // without this, long words are cut off while typed
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");   // the click that activates the window counts, too
  SDL_StopTextInput();  // until a text field is selected, keys are for walking
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, 8);
  const WindowPlace place = FirstPlace(placeFile_, size);
  // A graphics card smooths all edges with several samples per pixel. In software, that would cost a third of
  // each frame, so the window is opened again without it. The driver is only known once there is a window.
  if (!Open(title, place, kSamples) || IsSoftwareDriver()) {
    Close();
    if (!Open(title, place, 0)) {
      const std::string reason = SDL_GetError();
      Close();
      SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS);
      throw NoGraphics(fmt::format("This machine can't draw with OpenGL ES 3.0 ({}).", reason));
    }
  }
  sight_.emplace(window_);
  SDL_ShowWindow(window_);
  SDL_GL_SetSwapInterval(0);  // the main loop controls the frame rate
  Settle(place);
  glm::ivec2 pixels;
  SDL_GL_GetDrawableSize(window_, &pixels.x, &pixels.y);
  Screen::SetSize(pixels);
}

Window::~Window() {
  Keep(PlaceOf(window_));
  sight_.reset();
  Close();
  SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS);
}

bool Window::Open(const std::string& title, const WindowPlace& place, int samples) {
  SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 0 ? 1 : 0);
  SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
  window_ = SDL_CreateWindow(
      title.c_str(), place.position.x, place.position.y, place.size.x, place.size.y,
      SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN);
  if (window_ != nullptr) context_ = SDL_GL_CreateContext(window_);
  return context_ != nullptr;
}

void Window::Close() {
  if (context_ != nullptr) SDL_GL_DeleteContext(std::exchange(context_, nullptr));
  if (window_ != nullptr) SDL_DestroyWindow(std::exchange(window_, nullptr));
}

// Moves the window to its place, as far as there is room. The screen may have shrunk or gone since the last
// start, and the size of the window's frame is only known once the window exists.
void Window::Settle(WindowPlace place) {
  if (place.position == glm::ivec2(SDL_WINDOWPOS_CENTERED)) place.position = PlaceOf(window_).position;
  kept_ = place;
  if (ShowsNothing()) return;
  SDL_PumpEvents();  // one of the events reports the size of the window's frame
  const SDL_Rect wanted{place.position.x, place.position.y, place.size.x, place.size.y};
  SDL_Rect room;
  if (SDL_GetDisplayUsableBounds(SDL_GetRectDisplayIndex(&wanted), &room) != 0) return;
  int top = 0, left = 0, bottom = 0, right = 0;
  SDL_GetWindowBordersSize(window_, &top, &left, &bottom, &right);
  place = place.Within({room.x + left, room.y + top}, {room.w - left - right, room.h - top - bottom});
  kept_ = place;
  const glm::ivec2 least = glm::min(kLeastSize, place.size);
  SDL_SetWindowMinimumSize(window_, least.x, least.y);
  SDL_SetWindowSize(window_, place.size.x, place.size.y);
  SDL_SetWindowPosition(window_, place.position.x, place.position.y);
  // Some desktops don't report the frame, and put it where the content should be.
  const glm::ivec2 frame = PlaceOf(window_).position - place.position;
  if (frame != glm::ivec2(0)) {
    SDL_SetWindowPosition(window_, place.position.x - frame.x, place.position.y - frame.y);
  }
  if (place.maximised) SDL_MaximizeWindow(window_);
}

// Saves the window's place once it hasn't changed for a second. The delay is needed because the new size of a
// window that is being maximised may arrive before the flag that says so.
void Window::FollowPlace() {
  constexpr std::uint32_t kLasting = 1000;  // milliseconds
  const WindowPlace now = PlaceOf(window_);
  if (std::exchange(seen_, now) != now) seenSince_ = SDL_GetTicks();
  if (SDL_GetTicks() - seenSince_ > kLasting) Keep(now);
}

void Window::Keep(const WindowPlace& seen) {
  if ((SDL_GetWindowFlags(window_) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_FULLSCREEN)) != 0) return;
  WindowPlace place = seen;
  if (seen.maximised) {  // the file keeps the size to which the window returns, on the same screen
    place = kept_.Within(seen.position, seen.size);
    place.maximised = true;
  }
  if (std::exchange(kept_, place) != place && !placeFile_.empty()) KeepPlace(placeFile_, place);
}

void Window::Raise() {
  if ((SDL_GetWindowFlags(window_) & SDL_WINDOW_MINIMIZED) != 0) SDL_RestoreWindow(window_);
  SDL_RaiseWindow(window_);
}

void Window::PollEvents() {
  SDL_Event event;
  while (SDL_PollEvent(&event) != 0) {
    if (onEvent) onEvent(event);
    Handle(event);
    sight_->Handle(event);
  }
  FollowPlace();
}

void Window::Handle(const SDL_Event& event) {
  Engine& engine = Engine::Current();
  if (event.type == SDL_QUIT) Closing::Begin();
  if (event.type == SDL_DROPFILE) {
    if (onFile) onFile(event.drop.file);
    SDL_free(event.drop.file);
  }
  if (event.type != SDL_WINDOWEVENT) return;
  switch (event.window.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: {
      glm::ivec2 pixels;
      SDL_GL_GetDrawableSize(window_, &pixels.x, &pixels.y);
      Screen::SetSize(pixels);
      break;
    }
    case SDL_WINDOWEVENT_MINIMIZED:
      return SetPaused(true);
    case SDL_WINDOWEVENT_RESTORED:
      return SetPaused(false);
    case SDL_WINDOWEVENT_FOCUS_GAINED:
    case SDL_WINDOWEVENT_FOCUS_LOST:
      focused_ = event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED;
      return engine.Focus(focused_);
    case SDL_WINDOWEVENT_CLOSE:
      return Closing::Begin();
    default:
      break;
  }
}

// Ignores repeated states, because a maximised window that shrinks also counts as "restored".
void Window::SetPaused(bool paused) {
  if (std::exchange(paused_, paused) != paused) Engine::Current().Pause(paused);
}

void Window::WakeUp() {
  if (paused_) return;  // the window is still minimised
  SetPaused(true);
  SetPaused(false);
  if (!focused_) Engine::Current().Focus(false);
}

void Window::Swap() {
  sight_->BeforeSwap();
  SDL_GL_SwapWindow(window_);
}

void Window::Wait(std::chrono::milliseconds most) {
  SDL_WaitEventTimeout(nullptr, std::max(0, static_cast<int>(most.count())));  // negative: would wait forever
}

float Window::pixelsPerUnit() const {
  int width = 0;
  SDL_GetWindowSize(window_, &width, nullptr);
  return float(Screen::size().x) / float(width);
}

float Window::pixelsPerCentimetre() const {
  float dots = 0;
  if (SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window_), nullptr, &dots, nullptr) != 0 || dots <= 0) {
    dots = kUsualDotsPerInch;
  }
  return dots / kCentimetresPerInch;
}

}  // namespace engine
