#include "server/town/shapes_within.h"

#include "server/town/polygons.h"
#include "server/town/region.h"
#include "server/town/section.h"
#include "server/town/town.h"

namespace town {

namespace {

// Straightens the outlines between crossings, because the bends of the roads are invisible from afar.
Rings WithoutBends(const Rings& quarter) {
  const size_t bends = SectionOutline(0, 0).size() / 4;
  Rings straight;
  for (const Ring& ring : quarter) {
    straight.emplace_back();
    for (size_t i = 0; i < ring.size(); i += bends) straight.back().push_back(ring[i]);
  }
  return straight;
}

}  // namespace

std::optional<mapgeo::TileData> ShapesWithin(const std::string& id, Language language) {
  const auto region = FindRegion(id);
  if (!region || region->level < 3) return std::nullopt;
  const Country& japan = Japan();
  const Vec middle = japan.Find(region->number).middle, everywhere{kWorld, kWorld};
  mapgeo::TileData shapes;
  SetCoord(ToPlace(middle), *shapes.add_places()->mutable_point());
  const auto make = [&](const std::string& part, const Rings& rings) {
    mapgeo::TileBlock block = MakeBlock(part, "", middle);
    AddPolygons(rings, {middle - everywhere, middle + everywhere}, block);
    return block;
  };
  const Box bounds = japan.BoxAround(region->number);
  if (region->level == 3) {
    const auto [low, high] = CellsIn(bounds);
    for (const auto& [quarter, rings] : TraceQuarters(low, high)) {
      if (MunicipalityOf(quarter) != region->number) continue;
      const Rings straight = WithoutBends(rings);
      mapgeo::TileBlock block =
          make(RegionsAround(quarter)[0].id, WithoutRivers(japan.WithoutWater(straight), BoundsOf(straight)));
      FlagShores(straight, middle, block);
      if (quarter >= 0) block.set_name(PlainNameOf(quarter).*language);
      SetCoord(ToPlace(MiddleOf(quarter)), *block.mutable_representative_point());
      Keep(std::move(block), shapes);
    }
    return shapes;
  }
  const bool isPrefecture = region->level == 4;
  const auto layer = isPrefecture ? Country::Municipalities : Country::Prefectures;
  for (const auto& [part, rings] : japan.Outlines(layer, bounds, DetailOf(isPrefecture ? 8 : 6))) {
    if (japan.Find(part).parent == region->number) Keep(make(RegionsFrom(part)[0].id, rings), shapes);
  }
  return shapes;
}

}  // namespace town
