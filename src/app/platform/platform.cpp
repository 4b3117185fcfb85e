#include "app/platform/platform.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>

#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/render/screen.h"
#include "engine/scene/catalogue.h"
#include "engine/services/receiver.h"

namespace app {

using namespace engine;

namespace {

using Frames = std::chrono::duration<std::int64_t, std::ratio<1, 30>>;
constexpr Frames kUnseenStep(8);  // time between frames while the game is hidden; short enough to count walks
constexpr Frames kMostAtOnce(15);  // longest time that a frame covers; the game skips the rest of a stall
constexpr std::chrono::minutes kSleep(1);

}  // namespace

std::chrono::nanoseconds Platform::UpTime() {
  timespec now;
  clock_gettime(CLOCK_BOOTTIME, &now);
  return std::chrono::seconds(now.tv_sec) + std::chrono::nanoseconds(now.tv_nsec);
}

Platform::Platform(const Options& options, const Instance& instance)
    : options_(options),
      instance_(instance),
      window_(kName, options.window, FindFolders(kName, options.dataDir).state / "window"),
      renderer_(MakeGlRenderer()),
      drawer_(*renderer_),
      input_(engine_),
      ui_(input_),
      services_(engine_, ServiceOptions()),
      audio_(engine_, OpenSoundCard()) {
  Catalogue::Current().SetAssets(options.assets);
  window_.onEvent = [this](const SDL_Event& event) { input_.Handle(event); };
  window_.onFile = [this](const std::string& path) { services_.openedFiles.Add({path, options_.start}); };
  if (options_.start) services_.location->WalkOnFrom(*options_.start);
  FitInput();
  for (const std::string& link : LinksOf(options)) Open(link);
}

Services::Options Platform::ServiceOptions() {
  Services::Options o;
  o.app = kName;
  o.version = WALKMAP_VERSION;
  o.dataDir = options_.dataDir;
  if (options_.gps) {
    o.fixes = std::make_unique<Receiver>(*options_.gps);
  } else if (!options_.track.empty()) {
    o.fixes = std::make_unique<Track>(Track::Load(options_.track));
  } else {
    const auto last = Location::LastPlace(FindFolders(kName, options_.dataDir).state);
    o.fixes = std::make_unique<Walker>(options_.start.value_or(last.value_or(kHomeTown)),
                                       [this] { return Steer(); });
  }
  return o;
}

// Turns the pressed arrow keys into a direction on the map, relative to the view at the moment of the key
// press. The direction changes with the view only while the player turns it with the mouse: if it followed a
// map that turns with the character, the player would walk in circles.
Walker::Steering Platform::Steer() {
  const Camera* camera = Camera::Main();
  const glm::vec2 arrows = ui_.events.TakesArrow(input_.arrows()) ? glm::vec2(0) : input_.arrows();
  constexpr double kRest = .5;  // for so many seconds after the last touch, the view counts as being turned
  const double now = engine_.clock().realtime;
  if (!input_.fingers().empty()) turnsUntil_ = now + kRest;
  if (std::exchange(arrows_, arrows) != arrows || now < turnsUntil_)
    way_ = camera != nullptr ? camera->WayOnGround(arrows) : arrows;
  return {way_, input_.Held(Key::LeftShift)};
}

void Platform::Open(const std::string& link) {
  if (auto file = OpenedFile::FromLink(link)) return services_.openedFiles.Add(std::move(*file));
  services_.messaging->Open(link);
}

void Platform::Run(const Clock& clock) {
  Frames done = std::chrono::floor<Frames>(clock()) - Frames(1);
  while (!engine_.quitRequested()) {
    if (input_.screen().pixels != glm::vec2(Screen::size())) FitInput();
    window_.PollEvents();
    if (const auto link = instance_.TakeLink()) {
      window_.Raise();
      Open(*link);
    }
    const bool isSeen = !window_.isHidden();
    Screen::SetSeen(isSeen);
    const Frames step = isSeen ? Frames(1) : kUnseenStep;
    if (const Frames due = std::chrono::floor<Frames>(clock()) - done; due >= step) {
      done += due;
      if (due > kSleep) window_.WakeUp();
      engine_.Step(std::chrono::duration<float>(std::min(due, kMostAtOnce)).count());
      if (options_.seconds > 0 && engine_.clock().realtime >= options_.seconds) engine_.Quit();
      if (engine_.quitRequested()) SaveScreenshot();
      if (isSeen) window_.Swap();
    }
    const auto rest = done + step - clock();
    if (isSeen) {
      std::this_thread::sleep_for(rest);
    } else {
      window_.Wait(ceil<std::chrono::milliseconds>(rest));
    }
  }
}

// Passes the size of the window to the input, which needs it to locate touches.
void Platform::FitInput() {
  input_.SetScreen({Screen::size(), window_.pixelsPerUnit(), window_.pixelsPerCentimetre()});
}

void Platform::SaveScreenshot() {
  if (options_.screenshot.empty()) return;
  WritePng(options_.screenshot, *renderer_->Read());
}

}  // namespace app
