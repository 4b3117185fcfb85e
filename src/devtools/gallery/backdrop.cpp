/*
 * Covers its area with the street colour and lays rows of coloured blocks on top; SetNight swaps
 * the colours and marks the mesh as outdated.
 */
#include "devtools/gallery/backdrop.h"

#include "ui/theme/look.h"

namespace devtools {

using engine::Area;
using engine::Colour;
using ui::theme::Rgb;

void Backdrop::SetNight(bool night) {
  night_ = night;
  SetDirty();
}

void Backdrop::OnPopulateMesh(engine::Geometry& geometry) {
  constexpr float kBlock = 110, kStreet = 14;
  const Colour street = night_ ? Rgb(0x273244) : Rgb(0xF4F1E6);
  const Colour blocks[] = {night_ ? Rgb(0x3B4A5E) : Rgb(0xDDDACB), night_ ? Rgb(0x2F6B52) : Rgb(0xA9CF9A),
                           night_ ? Rgb(0x8A5A78) : Rgb(0xF3B6C8)};
  const Area area = rect().area();
  geometry.AddQuad(area, {}, engine::PackColour(street));
  int number = 0;
  for (float y = area.min.y; y < area.max.y; y += kBlock) {
    for (float x = area.min.x; x < area.max.x; x += kBlock * 1.4f, ++number) {
      // Blocks start 154 apart and are 140 wide, which leaves a street of 14.
      const Area block = Area::At({x, y}, {kBlock * 1.4f - kStreet, kBlock - kStreet});
      // Mixes the colours without chance: the indices run 0, 2, 1, 1, 0 and then repeat, so each
      // redraw gives the same picture.
      geometry.AddQuad(area.Cut(block), {}, engine::PackColour(blocks[number * 7 % 5 % 3]));
    }
  }
}

}  // namespace devtools
