// Measures the distant views of the map in the whole game, with a server on this machine, on a picture of 540
// × 960: the frames while each layer moves; how even the way from the street to the whole country and back
// is, and whether the picture is complete soon after; and whether the memory stays the same after many such
// trips.
//
// Frames are measured until they are drawn. On a busy machine, processor time is more reliable than elapsed
// time, so that of the main thread and that of all threads are printed, too.

#include <malloc.h>

#include "bench/drawn_game.h"
#include "engine/render/picture.h"
#include "field/camera/camera_controller.h"
#include "field/regions/region_block_manager.h"

using namespace field;

namespace {

constexpr int kStreet = 9, kCountry = 1;  // indices of zoom levels

std::string Words(const DrawnGame::Times& times) {
  return fmt::format("p50 {}, p95 {}, longest {}; all threads together {:.1f} ms", times.At(.5),
                     times.At(.95), times.At(1), Quantile(times.all, .5));
}

class ZoomBench : public DrawnGame {
 public:
  ZoomBench() {
    RunUntilCalm();
    Rest(3);
  }

  void MoveOverLayers(const std::string& pictures) {
    constexpr struct {
      const char* name;
      float distance;
    } kLayers[] = {{"city blocks", 800},
                   {"sections", 2300},
                   {"municipalities", 25'600},
                   {"prefectures", 120'000},
                   {"whole country", 1'600'000}};
    for (const auto& [name, distance] : kLayers) {
      rig().zoom().SetIdealAmountZ(-distance);
      Rest(4);
      Times times;
      for (int frame = 0; frame < Length(300, 5); ++frame) {
        const float turn = frame * .03f;
        rig().gestures().groundMove = glm::vec2(std::cos(turn), std::sin(turn)) * 6.f;
        Frame(&times);
      }
      fmt::print("{}: {}; {} draws, {} triangles\n", name, Words(times), game.renderer->lastFrame().draws,
                 game.renderer->lastFrame().triangles);
      if (!pictures.empty())
        engine::WritePng(fmt::format("{}-{}.png", pictures, name), *game.renderer->Read());
    }
  }

  // Zooms out and back without a pause. Half a second after each end, the picture must be the same as some
  // seconds later.
  void Travel(const char* name, bool checksPicture) {
    Times times;
    double missing = 0;
    for (const int row : {kCountry, kStreet}) {
      rig().zoom().SetZoomLevelIndex(row);
      do Frame(&times);
      while (!rig().zoom().isViewpointStopped());
      if (!checksPicture) continue;
      for (int i = 0; i < 15; ++i) Frame(&times);
      const auto soon = game.renderer->Read();
      Rest(4);
      missing = std::max(missing, Difference(*soon, *game.renderer->Read()));
    }
    if (name != nullptr) fmt::print("{}: {}", name, Words(times));
    if (checksPicture) fmt::print("; {:.2f} % of the picture came late", 100 * missing);
    if (name != nullptr) fmt::print("\n");
  }

  void CountMemory() {
    for (int trip = 0; trip <= Length(50, 0); ++trip) {
      if (trip % 10 == 0) {
        Rest(1);
        std::size_t tiles = 0;
        for (const auto& regions : game.map->regions) tiles += regions->tileCount();
        fmt::print("after {} trips: {:.1f} MB in use, {} tiles of regions\n", trip,
                   static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd) / (1 << 20), tiles);
      }
      Travel(nullptr, false);
    }
  }

 private:
  CameraController& rig() const { return *game.map->rig; }

  void Rest(double seconds) {
    for (int i = 0; i < seconds * 30; ++i) Frame();
  }

  // Returns the share of pixels that differ visibly, without the middle of the picture, where the player
  // moves.
  static double Difference(const engine::Texture& a, const engine::Texture& b) {
    std::size_t different = 0;
    for (int y = 0; y < a.height; ++y) {
      for (int x = 0; x < a.width; ++x) {
        if (std::abs(x - a.width / 2) < 60 && std::abs(y - a.height / 2) < 60) continue;
        const std::size_t at = (static_cast<std::size_t>(y) * a.width + x) * 4;
        different +=
            std::abs(a.pixels[at] - b.pixels[at]) > 8 || std::abs(a.pixels[at + 2] - b.pixels[at + 2]) > 8;
      }
    }
    return static_cast<double>(different) / (a.width * a.height);
  }
};

}  // namespace

// The optional argument is a prefix for the pictures of all layers.
int main(int count, char** words) {
  ZoomBench bench;
  bench.MoveOverLayers(count > 1 ? words[1] : "");
  bench.Travel("from the street to the country and back, first time", true);
  bench.Travel("the same again", true);
  bench.CountMemory();
}
