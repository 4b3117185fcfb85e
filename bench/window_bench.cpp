// How fast does a window come up? Opens one fifty times, and prints how long it takes until
// the first picture with the window is drawn, and what the frames cost while it moves in: time of the main
// thread, without that of the drawing threads of a software driver.

#include <epoxy/gl.h>
#include <fmt/format.h>
#include <time.h>

#include <algorithm>
#include <cstdlib>

#include "engine/canvas/ui.h"
#include "engine/render/scene_drawer.h"
#include "engine/render/window.h"
#include "engine/scene/catalogue.h"
#include "ui/dialogs/dialog.h"
#include "ui/field_dialogs/field_messages.h"
#include "ui/field_dialogs/templates.h"
#include "ui/roots/back_key.h"
#include "ui/roots/fade.h"
#include "ui/roots/layers.h"
#include "ui/roots/ui_root.h"

using namespace engine;
using namespace App::UI;

namespace {

constexpr float kFrame = 1 / 30.f;

double Milliseconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return time.tv_sec * 1e3 + time.tv_nsec / 1e6;
}

template <class Action>
double Measure(Action action) {
  const double begin = Milliseconds();
  action();
  return Milliseconds() - begin;
}

void Report(const char* what, std::vector<double> times) {
  std::ranges::sort(times);
  fmt::print("{}: p50 {:.1f} ms, p95 {:.1f} ms, longest {:.1f} ms\n", what, times[times.size() / 2],
             times[times.size() * 95 / 100], times.back());
}

}  // namespace

int main() {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  Window window("window_bench", {540, 960});
  Engine engine;
  const auto renderer = MakeGlRenderer();
  SceneDrawer drawer(*renderer);
  Ui ui;
  Object::Create("Eye").Add<Camera>();
  CreateLayers();
  Fwk::Graphics::Fade::instance()->SetAlpha(0);
  Object::Create("Back key").Add<Fwk::Scene::BackKey>().SetEnabled(false);
  Instantiate("Texts", nullptr,
              [](Object& o) { o.Add<LocalizeManager>().m_TableFolder = MASTERDATA_FOLDER; });
  AddFieldDialogTemplates();
  const auto step = [&] {
    engine.Step(kFrame);
    glFinish();
  };
  step();

  std::vector<double> first, moving;
  const std::string words = "きょうは、となりの町まで歩きました。";
  for (int round = 0; round < 50; ++round) {
    first.push_back(Measure([&] {
      FieldMessageDialog::Show(words + std::to_string(round), nullptr);
      step();
    }));
    for (int frame = 0; frame < 8; ++frame) moving.push_back(Measure(step));
    Destroy(*UIRoot::FindRoot("Root System")->children().back());
    step();
  }
  Report("up", first);
  Report("a frame while it moves in", moving);
}
