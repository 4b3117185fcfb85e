// The live map: how long does a frame take until it is drawn, and what do the controls add? Frames with and
// without them take turns, so that whatever else the machine does burdens both alike. "main" is the processor
// time of the main thread alone. With a file name it saves the last picture there.
// Where others work too, `chrt -r 5` in front of it keeps their load out of the figures.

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
    map.Frame(frame % kTurn > 1 ? &times : nullptr);  // coming and going is no part of it
    times.drawn = game.renderer->lastFrame();
  }
  without.Print("the street alone");
  with.Print("with the controls of Home");
  if (count > 1) engine::WritePng(words[1], *game.renderer->Read());
}
