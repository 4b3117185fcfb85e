/*
 * Draws a coast into an offscreen strip one pixel high and measures how hard its edges look. A
 * texture of two texels, street and shore, is stretched over the strip with the raster tile
 * shaders, once with the look of day and once with that of night. The pixels read back are then
 * compared with their neighbours.
 */
#include "field/loading/tile_block_manager.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/render/mesh.h"
#include "engine/render/texture.h"
#include "field/environment/environment_look.h"
#include "tests/engine/render/offscreen.h"
#include "tiles/open_water.h"

namespace field {
namespace {

// On the street, a pixel of the drawn map is large. Where a street meets the water, a sudden change would
// show the steps of a slanting coast.
TEST(DrawnMap, TheCoastFadesIntoTheWater) {
  constexpr int kWidth = 256, kMost = 4;  // kMost: difference between two neighbours, of 255
  engine::Engine engine;
  engine::Offscreen display{{kWidth, 1}};
  AddRasterShader(*display.renderer);
  const auto picture = std::make_shared<engine::Texture>(2, 1);
  constexpr std::uint32_t kStreet = 0xFAF9F6;
  std::uint8_t* pixel = picture->pixels.data();
  // The shifts write red, green and blue and put the top byte last, as the fourth channel. For the
  // street 0xFAF9F6, these are FA, F9, F6 and 0.
  for (const std::uint32_t colour : {kStreet, tiles::kShore})
    for (const int part : {16, 8, 0, 24}) *pixel++ = static_cast<std::uint8_t>(colour >> part);
  const auto square = std::make_shared<engine::Mesh>();
  square->positions = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
  square->uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  square->indices = {0, 1, 2, 0, 2, 3};
  for (const bool isNight : {false, true}) {
    const EnvironmentLook look = LookOf(isNight, false);
    const auto material = std::make_shared<engine::Material>();
    material->shader = isNight ? "NightRasterTile" : "RasterTile";
    material->values.Set(engine::ValueId("_MainTex"), picture);
    material->values.Set(engine::ValueId("_Color"), look.sea);
    material->values.Set(engine::ValueId("_Land"), look.map);
    material->values.Set(engine::ValueId("_Shores"), look.shores);
    material->values.Set(engine::ValueId("_Contrast"), 1.f);
    material->values.Set(engine::ValueId("_Narrower"), 1.f);
    engine::DrawItem item;
    item.mesh = square;
    item.material = material;
    display.renderer->Draw({.clear = engine::Clear::Colour}, {&item, 1});
    const auto drawn = display.renderer->Read();
    int most = 0;
    // Four bytes back is the same channel of the pixel to the left, so the first pixel has nothing
    // to compare with.
    for (int i = 4; i < 4 * kWidth; ++i)
      most = std::max(most, std::abs(drawn->pixels[i] - drawn->pixels[i - 4]));
    // A strip of one plain colour would pass the upper limit, too.
    EXPECT_GT(most, 0);
    EXPECT_LE(most, kMost) << (isNight ? "by night" : "by day");
  }
}

}  // namespace
}  // namespace field
