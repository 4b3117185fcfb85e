/*
 * Builds an overlay of two plates, one for text and one for the graph, and rewrites the text about
 * twice a second. Switch turns a figure on or off and resets the time, so that the next OnUpdate
 * writes at once. OnUpdate counts frames until the interval is over, joins the words for rate and
 * memory, and starts a new count. The switches reach the plates through m_Text and m_Graph, which
 * CreateFrameDisplay sets.
 */
#include "devtools/frames/frame_display.h"

#include <fmt/format.h>
#include <malloc.h>
#include <unistd.h>

#include <fstream>

#include "devtools/menu/plate.h"
#include "engine/scene/catalogue.h"
#include "ui/roots/layers.h"
#include "ui/theme/parts.h"

namespace devtools {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr int kBelowTheMenu = 66;
constexpr float kLine = 22;

// Describes the memory that the game uses, that the heap has reserved, and that the whole program occupies.
std::string MemoryWords() {
  constexpr double kMega = 1 << 20;
  const struct mallinfo2 heap = mallinfo2();
  std::size_t pages = 0, resident = 0;
  // The file counts in pages, hence the page size below. If it can't be read, resident stays 0 and
  // the text says 0 MB.
  std::ifstream("/proc/self/statm") >> pages >> resident;
  // Large blocks that malloc maps separately (hblkhd) aren't part of the arena figures, so they
  // are added to both the used and the reserved sum.
  return fmt::format("heap {:.1f} of {:.1f} MB, program {:.0f} MB",
                     static_cast<double>(heap.uordblks + heap.hblkhd) / kMega,
                     static_cast<double>(heap.arena + heap.hblkhd) / kMega,
                     static_cast<double>(resident * sysconf(_SC_PAGESIZE)) / kMega);
}

// Adds the graph with a legend of its colours above, and a scale in milliseconds beside it.
FrameGraph& AddGraph(Object& sheet) {
  constexpr float kScale = 60;
  FrameGraph& columns = Object::Create("Columns", &sheet).Add<FrameGraph>();
  // Leaves 60 units at the left for the scale and 22 at the top for the legend.
  columns.rect().Fill(kScale, 0, 0, kLine);
  columns.SetTakesHits(false);
  const auto addText = [](Object& parent, const std::string& words, const Colour& colour) -> Rect& {
    return theme::AddText(parent, "Text", words, theme::kLeastSize, colour).rect();
  };
  constexpr const char* kParts[] = {"fixed steps", "updates", "drawing"};
  constexpr float kPart = 110;
  for (int i = 0; i < FrameGraph::kParts; ++i)
    addText(sheet, kParts[i], FrameGraph::kColours[i])
        .Place({0, 1}, {kScale + kPart * (i + .5f), -kLine / 2}, {kPart, kLine});
  // The labels are anchored at a fraction of the graph's height, 20 ms at 20 / 50 = 0.4, which
  // puts them level with the lines that FrameGraph draws.
  for (const int milliseconds : {10, 20, 30, 40})
    addText(columns.object(), fmt::format("{} ms", milliseconds), theme::kOnColour)
        .Place({0, milliseconds / (1000 * FrameGraph::kFullSeconds)}, {-kScale / 2, 0}, {kScale, kLine});
  return columns;
}

}  // namespace

// `what` is rate_ or memory_. Both share one plate, which disappears only when both are off.
void FrameDisplay::Switch(bool& what, bool shown) {
  what = shown;
  since_ = {};  // updates the text in the next frame
  m_Text->object().parent()->SetActive(rate_ || memory_);
}

void FrameDisplay::ShowGraph(bool shown) { m_Graph->object().parent()->SetActive(shown); }

std::string FrameDisplay::RateWords(float seconds) const {
  const Renderer::Count& drawn = renderer_.lastFrame();
  return fmt::format("{:.2f} fps, {} draws of {} items, {} triangles", frames_ / seconds, drawn.draws,
                     drawn.items, drawn.triangles);
}

void FrameDisplay::OnUpdate() {
  if (!rate_ && !memory_) return;
  ++frames_;
  const auto now = Clock::now();
  const float seconds = std::chrono::duration<float>(now - since_).count();
  if (seconds < kInterval) return;
  std::string words;
  // After a switch since_ is still the clock's epoch, and the time since then says nothing about
  // the frame rate. The first text therefore leaves the rate out, and the count starts properly
  // below. Later, 30 frames in 0.5 s give 60 fps.
  if (rate_ && since_ != Clock::time_point()) words += RateWords(seconds);
  if (memory_) words += (words.empty() ? "" : "\n") + MemoryWords();
  m_Text->SetText(std::move(words));
  since_ = now;
  frames_ = 0;
}

FrameDisplay& CreateFrameDisplay(const Renderer& renderer) {
  constexpr glm::vec2 kGraph(390, 142);
  constexpr float kTop = 152;  // leaves room for the text of MapView
  Object& root = Instantiate("FrameDisplay", nullptr, [&](Object& object) {
    ui::AddScreenCanvas(object, kBelowTheMenu);
    FrameDisplay& display = object.Add<FrameDisplay>(renderer);
    // Pivot and anchor are both the top left corner, so a larger `top` moves a plate down. The
    // graph starts at 152 + 44 = 196, right below the two lines of text.
    const auto addPlate = [&](const char* name, float top, glm::vec2 size) -> Text& {
      Text& text = AddPlate(object, name);
      SheetOf(text).SetPivot({0, 1});
      SheetOf(text).Place({0, 1}, {0, -kTop - top}, size);
      SheetOf(text).object().SetActive(false);
      return text;
    };
    display.m_Text = addPlate("Words", 0, {ui::kScreenSize.x, 2 * kLine});
    display.m_Graph = AddGraph(*addPlate("Graph", 2 * kLine, kGraph).object().parent());
  });
  root.KeepAlive();
  return *root.Get<FrameDisplay>();
}

}  // namespace devtools
