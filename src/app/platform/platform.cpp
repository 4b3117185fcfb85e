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
constexpr Frames kUnseenStep(8);   // enough for a walk to count
constexpr Frames kMostAtOnce(15);  // after a stall the game goes on instead of catching up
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
  Open(LinkOf(options));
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

// The keys count as the map is seen when they are pressed, and as a hand turns it meanwhile: it comes to rest
// after the hand. A map that turns with the player by itself would lead whoever holds a key in circles.
Walker::Steering Platform::Steer() {
  const Camera* camera = Camera::Main();
  const glm::vec2 arrows = ui_.events.TakesArrow(input_.arrows()) ? glm::vec2(0) : input_.arrows();
  constexpr double kRest = .5;  // seconds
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
    drawer_.isOn = !window_.isHidden();
    const Frames step = drawer_.isOn ? Frames(1) : kUnseenStep;
    if (const Frames due = std::chrono::floor<Frames>(clock()) - done; due >= step) {
      done += due;
      if (due > kSleep) window_.WakeUp();
      engine_.Step(std::chrono::duration<float>(std::min(due, kMostAtOnce)).count());
      if (options_.seconds > 0 && engine_.clock().realtime >= options_.seconds) engine_.Quit();
      if (engine_.quitRequested()) SaveScreenshot();
      if (drawer_.isOn) window_.Swap();
    }
    const auto rest = done + step - clock();
    if (drawer_.isOn) {
      std::this_thread::sleep_for(rest);
    } else {
      window_.Wait(ceil<std::chrono::milliseconds>(rest));
    }
  }
}

// To the window, so that a touch counts where it is seen.
void Platform::FitInput() {
  input_.SetScreen({Screen::size(), window_.pixelsPerUnit(), window_.pixelsPerCentimetre()});
}

void Platform::SaveScreenshot() {
  if (options_.screenshot.empty()) return;
  WritePng(options_.screenshot, *renderer_->Read());
}

}  // namespace app
