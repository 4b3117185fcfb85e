#include "engine/render/window.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <string_view>
#include <utility>

#include "engine/render/screen.h"
#include "engine/scene/engine.h"

namespace engine {

namespace {

constexpr int kSamples = 4;  // of a pixel
constexpr float kUsualDotsPerInch = 96, kCentimetresPerInch = 2.54f;

bool ShowsNothing() {
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  return driver == "offscreen" || driver == "dummy";
}

// A window that is higher than the screen would have buttons out of reach. What its frame takes is known only
// once it is there.
void FitToScreen(SDL_Window* window) {
  SDL_Rect room;
  int top = 0, left = 0, bottom = 0, right = 0;
  if (ShowsNothing() || SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &room) != 0) return;
  SDL_PumpEvents();  // among them, that of its frame
  SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
  glm::ivec2 size;
  SDL_GetWindowSize(window, &size.x, &size.y);
  const glm::ivec2 free{room.w - left - right, room.h - top - bottom}, fitting = glm::min(size, free);
  if (fitting == size) return;
  SDL_SetWindowSize(window, fitting.x, fitting.y);
  const glm::ivec2 margin = (free - fitting) / 2;
  SDL_SetWindowPosition(window, room.x + left + margin.x, room.y + top + margin.y);
}

}  // namespace

bool IsSoftwareDriver() {
  constexpr std::array<std::string_view, 4> kNames{"llvmpipe", "softpipe", "SwiftShader", "Software"};
  const std::string_view driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return std::ranges::any_of(kNames, [&](std::string_view name) { return driver.find(name) != driver.npos; });
}

Window::Window(const std::string& title, glm::ivec2 size) {
  const bool started = SDL_InitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS) == 0;
  // Where SDL finds no display it may turn to a driver that shows nothing; only who asks for one gets it.
  if (!started || (std::getenv("SDL_VIDEODRIVER") == nullptr && ShowsNothing())) {
    if (started) SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS);
    throw NoDisplay("There is no display to open a window on. Try: xvfb-run ./run");
  }
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // else long words are cut while they are written
  SDL_StopTextInput();  // until there is a field to write in, keys are for walking
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, 8);
  // A graphics card smooths all edges. Where none draws, that would cost a third of each frame, and only what
  // softens its edges itself is smooth. Which of them draws can only be asked once there is a window.
  if (!Open(title, size, kSamples) || IsSoftwareDriver()) {
    Close();
    if (!Open(title, size, 0)) {
      const std::string reason = SDL_GetError();
      Close();
      SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS);
      throw NoGraphics(fmt::format("This machine can't draw with OpenGL ES 3.0 ({}).", reason));
    }
  }
  SDL_ShowWindow(window_);
  SDL_GL_SetSwapInterval(0);  // the main loop keeps the time
  FitToScreen(window_);
  glm::ivec2 pixels;
  SDL_GL_GetDrawableSize(window_, &pixels.x, &pixels.y);
  Screen::SetSize(pixels);
}

Window::~Window() {
  Close();
  SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS);
}

bool Window::Open(const std::string& title, glm::ivec2 size, int samples) {
  SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 0 ? 1 : 0);
  SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
  window_ = SDL_CreateWindow(
      title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
      SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN);
  if (window_ != nullptr) context_ = SDL_GL_CreateContext(window_);
  return context_ != nullptr;
}

void Window::Close() {
  if (context_ != nullptr) SDL_GL_DeleteContext(std::exchange(context_, nullptr));
  if (window_ != nullptr) SDL_DestroyWindow(std::exchange(window_, nullptr));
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
  }
}

void Window::Handle(const SDL_Event& event) {
  Engine& engine = Engine::Current();
  if (event.type == SDL_QUIT) engine.Quit();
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
      return engine.Quit();
    default:
      break;
  }
}

// A maximised window that shrinks is "restored" too.
void Window::SetPaused(bool paused) {
  if (std::exchange(paused_, paused) != paused) Engine::Current().Pause(paused);
}

void Window::WakeUp() {
  if (paused_) return;  // it still is put away
  SetPaused(true);
  SetPaused(false);
  if (!focused_) Engine::Current().Focus(false);
}

void Window::Swap() { SDL_GL_SwapWindow(window_); }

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
