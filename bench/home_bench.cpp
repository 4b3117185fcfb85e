// Measures frames of the live map until they are drawn, and the share of the controls. Frames with and
// without controls alternate, so that other load on the machine affects both equally. "main" is the processor
// time of the main thread alone. The optional argument is a file for the last picture.
// On a busy machine, start it with `chrt -r 5` to keep other programs out of the figures.

#include "bench/live_map.h"

#include "engine/render/picture.h"

namespace {

constexpr int kTurn = 20;
const int kFrames = Length(1200, 2 * kTurn);

struct Street : DrawnGame::Times {
  engine::Renderer::Count drawn;

  void Print(const char* name) const {
    fmt::print("{}: p50 {}, p95 {}; {} draws, {} triangles\n", name, At(.5), At(.95), drawn.draws,
               drawn.triangles);
  }
};

}  // namespace

int main(int count, char** words) {
  LiveMap map;
  WholeGame& game = map.game;
  engine::Object& controls = *ui::UIRoot::FindRoot("Root Main");

  Street with, without;
  for (int frame = 0; frame < kFrames; ++frame) {
    const bool shown = frame / kTurn % 2 == 1;
    controls.SetActive(shown);
    Street& times = shown ? with : without;
    map.Frame(frame % kTurn > 1 ? &times : nullptr);  // except while controls change
    times.drawn = game.renderer->lastFrame();
  }
  without.Print("the street alone");
  with.Print("with the controls of Home");
  if (count > 1) engine::WritePng(words[1], *game.renderer->Read());
}
