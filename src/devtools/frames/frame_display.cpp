#include "devtools/frames/frame_display.h"

#include <fmt/format.h>
#include <malloc.h>
#include <unistd.h>

#include <fstream>

#include "engine/scene/catalogue.h"
#include "ui/roots/layers.h"
#include "ui/theme/parts.h"

namespace devtools {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr int kBelowTheMenu = 66;

// What the game has asked for, what the system gave it for that, and what the whole program takes.
std::string MemoryWords() {
  constexpr double kMega = 1 << 20;
  const struct mallinfo2 heap = mallinfo2();
  std::size_t pages = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> pages >> resident;
  return fmt::format("heap {:.1f} of {:.1f} MB, program {:.0f} MB",
                     static_cast<double>(heap.uordblks + heap.hblkhd) / kMega,
                     static_cast<double>(heap.arena + heap.hblkhd) / kMega,
                     static_cast<double>(resident * sysconf(_SC_PAGESIZE)) / kMega);
}

}  // namespace

void FrameDisplay::Switch(bool& what, bool shown) {
  what = shown;
  m_Since = {};  // a new text with the next frame
  m_Text->object().parent()->SetActive(m_Rate || m_Memory);
}

void FrameDisplay::ShowGraph(bool shown) { m_Graph->object().parent()->SetActive(shown); }

std::string FrameDisplay::RateWords(float seconds) const {
  const Renderer::Count& drawn = m_Renderer.lastFrame();
  return fmt::format("{:.2f} fps, {} draws of {} items, {} triangles", m_Frames / seconds, drawn.draws,
                     drawn.items, drawn.triangles);
}

void FrameDisplay::OnUpdate() {
  if (!m_Rate && !m_Memory) return;
  ++m_Frames;
  const auto now = Clock::now();
  const float seconds = std::chrono::duration<float>(now - m_Since).count();
  if (seconds < kInterval) return;
  std::string words;
  if (m_Rate && m_Since != Clock::time_point()) words += RateWords(seconds);
  if (m_Memory) words += (words.empty() ? "" : "\n") + MemoryWords();
  m_Text->SetText(std::move(words));
  m_Since = now;
  m_Frames = 0;
}

FrameDisplay& CreateFrameDisplay(const Renderer& renderer) {
  constexpr glm::vec2 kGraph(330, 120);
  constexpr float kTop = 152, kLine = 22;  // below what the map says of itself
  Object& root = Instantiate("FrameDisplay", nullptr, [&](Object& object) {
    ui::AddScreenCanvas(object, kBelowTheMenu);
    FrameDisplay& display = object.Add<FrameDisplay>(renderer);
    const auto addSheet = [&](const char* name, float top, glm::vec2 size) {
      Image& sheet = theme::AddArea(object, name, {}, theme::Rgb(0x1D2A33, .8f), 0);
      sheet.rect().SetPivot({0, 1});
      sheet.rect().Place({0, 1}, {0, -kTop - top}, size);
      sheet.SetTakesHits(false);
      sheet.object().SetActive(false);
      return Ref<Object>(sheet.object());
    };
    const auto words = addSheet("Words", 0, {ui::kScreenSize.x, 2 * kLine});
    Text& text =
        theme::AddText(*words, "Text", "", theme::kLeastSize, theme::kOnColour, TextAnchor::MiddleLeft);
    text.rect().Fill(4, 0, 4, 0);
    display.m_Text = text;

    const auto sheet = addSheet("Graph", 2 * kLine, kGraph);
    FrameGraph& columns = Object::Create("Columns", sheet.get()).Add<FrameGraph>();
    columns.rect().Fill();
    columns.SetTakesHits(false);
    display.m_Graph = columns;
  });
  root.KeepAlive();
  return *root.Get<FrameDisplay>();
}

}  // namespace devtools
