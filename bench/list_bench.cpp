// Measures how smoothly a list of ten thousand rows with pictures scrolls. Prints how long a frame takes
// until it is drawn, and how many frames allocate memory after the first page. The optional argument is a
// file for the last picture.

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <fstream>

#include "bench/bench_window.h"
#include "bench/length.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/ui.h"
#include "engine/render/picture.h"
#include "engine/render/scene_drawer.h"
#include "tests/support/allocations.h"
#include "ui/lists/list_view.h"
#include "ui/theme/screen_parts.h"

using namespace engine;
using namespace ui;

namespace {

// Rows share these pictures: row `index` shows picture `index % 40`, so rows 5, 45 and 85 look
// alike.
constexpr int kPictures = 40;
// Each step advances the engine by this fixed time, however long the frame really takes, so a slow
// machine feeds the same gestures at the same engine times as a fast one.
constexpr float kFrame = 1 / 30.f;

struct Row : Component {
  Ref<Image> picture;
  Ref<Text> title, value;
};

std::vector<std::shared_ptr<Sprite>> DrawPictures() {
  std::vector<std::shared_ptr<Sprite>> pictures;
  for (int i = 0; i < kPictures; ++i) {
    auto texture = std::make_shared<Texture>(96, 96);
    for (std::size_t p = 0; p < texture->pixels.size(); ++p) {
      // Every fourth byte is alpha and stays opaque. For the others, `p / 4 % 96` is the column,
      // `p / 384` the row (96 pixels of 4 bytes) and `p % 4` the channel; `& 255` wraps the sum
      // into a byte. For picture 0, byte 388 is the first channel at column 1, row 1: 1 * 3 + 1 *
      // 7 + 0 = 10. The factor `i + 3` gives each picture its own gradient.
      texture->pixels[p] = p % 4 == 3 ? 255 : (p / 4 % 96 * (i + 3) + p / 384 * 7 + p % 4 * 60) & 255;
    }
    pictures.push_back(std::make_shared<Sprite>(texture));
  }
  return pictures;
}

// The two parts cover different frames: `milliseconds` has an entry for every step, including
// those on the first page.
struct Measured {
  std::vector<double> milliseconds;
  std::size_t taking = 0, frames = 0;  // after the first page: frames that allocated memory, and all frames
};

Measured Flick(Engine& engine, Ui& ui, ListView& list) {
  Measured result;
  const auto step = [&] {
    const std::size_t before = allocations;
    const auto begin = std::chrono::steady_clock::now();
    engine.Step(kFrame);
    // Blocks until the driver has carried out all GL commands. Without it, the time would end once
    // they are handed over, not once the frame is drawn.
    glFinish();
    result.milliseconds.push_back(
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
    // Comes after the time is stored, so it drops the frame from the allocation count alone. 960
    // is the height of the canvas; a list that never scrolls that far reports 0 of 0 frames.
    if (FindRect(list.m_WrapContent->object())->anchoredPosition().y < 960) return;
    result.taking += allocations != before;
    ++result.frames;
  };
  // A full run makes 8 flicks of 35 frames, thus 280 times; a short one makes 35.
  for (int flick = 0; flick < Length(8, 1); ++flick) {
    for (int i = 0; i < 5; ++i) {
      // The finger moves up by 120 per frame, through 200, 320, 440, 560 and 680, and lifts at
      // 700. The same id ties these events to one finger.
      ui.events.Feed({.id = 1, .position = {270, 200 + i * 120}, .pressed = true});
      step();
    }
    ui.events.Feed({.id = 1, .position = {270, 700}, .pressed = false});
    // Thirty frames are one second of engine time, in which the list can go on moving before the
    // next press.
    for (int i = 0; i < 30; ++i) step();
  }
  return result;
}

void Measure(int rows, const char* picturePath) {
  Engine engine;
  const auto renderer = MakeGlRenderer();
  SceneDrawer drawer(*renderer);
  Ui ui;
  Object::Create("Eye").Add<Camera>().background = {1, 1, 1, 1};
  Object& screen = Object::Create("Screen");
  screen.Add<Canvas>().SetReferenceSize({540, 960});
  const auto pictures = DrawPictures();
  Ref<ListView> list;
  Instantiate("View", &screen, [&](Object& view) {
    RectOf(view).Fill();
    view.Add<Image>().SetColour(ui::theme::kPaper);
    // Runs for a new row object and stores its parts in a `Row`, so that the callback given to
    // `Show` can fill them without searching.
    list = AddList(view, {}, [](Object& o) {
      const auto parts = ui::theme::AddListRow(o);
      parts.detail.SetText("みどり町");
      Row& row = o.Add<Row>();
      row.picture = parts.picture;
      row.title = parts.title;
      row.value = parts.value;
      row.picture->SetColour(Colour(1));
    });
  });
  engine.Step(kFrame);
  // Fills a row for an index: 45 gives picture 5, "No. 45" and the value 315. The callback refers
  // to the local `pictures`, which therefore has to outlive its use by the list.
  list->Show<Row>(rows, [&](Row& row, int index) {
    row.picture->SetSprite(pictures[index % kPictures]);
    row.title->SetText("No. " + std::to_string(index));
    row.value->SetText(std::to_string(index * 7 % 1000));
  });
  // This step, like the one before `Show`, lies outside `Flick`, so the first filling of the list
  // isn't timed.
  engine.Step(kFrame);

  auto [times, taking, frames] = Flick(engine, ui, *list);
  // The percentiles are read by position, which needs ascending order. Of 280 times, p50 is at
  // index 140, p95 at 266, and the longest comes last.
  std::ranges::sort(times);
  fmt::print(
      "{} rows: p50 {:.1f} ms, p95 {:.1f} ms, longest {:.1f} ms; {} draws; heap used in {} of {} frames\n",
      rows, times[times.size() / 2], times[times.size() * 95 / 100], times.back(),
      renderer->lastFrame().draws, taking, frames);
  if (picturePath == nullptr) return;
  const auto png = EncodePng(*renderer->Read());
  std::ofstream(picturePath, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), png.size());
}

}  // namespace

int main(int count, char** words) {
  const Window window = OpenBenchWindow();
  // Both runs write to the same path, so the picture that remains is that of the long list.
  for (const int rows : {10, 10'000}) Measure(rows, count > 1 ? words[1] : nullptr);
}
