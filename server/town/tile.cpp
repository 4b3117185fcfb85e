#include <map>

#include "server/town/polygons.h"
#include "server/town/seas.h"
#include "server/town/town.h"
#include "server/town/towns.h"
#include "server/town/words.h"

namespace town {

namespace {

// Sets the ids of the larger regions that contain this one.
void SetParents(const std::vector<RegionFacts>& regions, int level, mapgeo::TileBlock& block) {
  for (const RegionFacts& region : regions) {
    if (region.level <= level) continue;
    (region.level == 2   ? block.mutable_lv2_parent_block_id()
     : region.level == 3 ? block.mutable_lv3_parent_block_id()
     : region.level == 4 ? block.mutable_lv4_parent_block_id()
                         : block.mutable_lv5_parent_block_id())
        ->assign(region.id);
  }
}

bool IsIn(const Box& box, Vec point) {
  return point.x >= box.low.x && point.x < box.high.x && point.y >= box.low.y && point.y < box.high.y;
}

void AddLink(const BlockKey& other, Place place, mapgeo::TileBlock& block) {
  mapgeo::BlockLink& link = *block.add_links();
  link.set_block_id(BlockId(other));
  SetCoord(place, *link.mutable_representative_point());
}

// Adds the places of a section. Parks, shrines and stations have no names here, because their spots show
// them. Other names consist of the quarter and the kind of place.
void AddPlaces(const Section& section, const Box& box, Language language, mapgeo::TileData& tile) {
  std::map<PlaceType, size_t> counts;
  const auto add = [&](const std::string& id, PlaceType type, Vec point, const Text& kind = {}) {
    const size_t nth = counts[type]++;
    if (!IsIn(box, point) || !Japan().IsLand(point)) return;
    mapgeo::Place& place = *tile.add_places();
    place.set_id("place-" + id);
    place.set_type_id(type);
    const Words words = type == kShops ? Words::Playful : Words::Old;
    if (!kind.ja.empty()) place.set_name(PlaceFor(section, nth, words).*language + kind.*language);
    SetCoord(ToPlace(point), *place.mutable_point());
  };
  for (const Block& block : section.blocks) {
    const std::string id = BlockId(section, block.number);
    const Vec anchor = block.anchor;
    switch (block.use) {
      case Use::Homes:
        break;
      case Use::Park:
        add(id, kPark, anchor);
        break;
      case Use::School:
        add(id, kSchool, anchor, {"小学校", " Primary School"});
        break;
      case Use::Shrine:
        add(id, kShrine, anchor);
        break;
      case Use::Shops:
        if (block.number % 4 == 0) add(id, kShops, anchor, {"商店街", " Shopping Street"});
        break;
    }
  }
  const Vec corner = FromGrid(section.column, section.row);
  if (HasStation(section.column, section.row)) {
    add(BlockId(section, 0) + "-station", kStation, corner);
  } else if (WayOfColumn(section.column) != Way::River && WayOfRow(section.row) != Way::Railway) {
    add(BlockId(section, 0) + "-crossing", kCrossing, corner, {"交差点", " Crossing"});
  }
}

void AddName(const std::string& id, int type, const std::string& name, Place at, double room,
             mapgeo::TileData& tile) {
  mapgeo::Place& place = *tile.add_places();
  place.set_id(id);
  place.set_type_id(type);
  place.set_name(name);
  place.set_room(float(room));
  SetCoord(at, *place.mutable_point());
}

// Adds the places for the name of each lake: its middle, and points on the water all over the tile, for
// pictures that show only a part of the lake. The name of a small lake may cover its shores. On tiles for
// distant views, small lakes have no name.
void AddLakes(const Box& box, int steps, Language language, mapgeo::TileData& tile) {
  const Lakes& lakes = Japan().lakes();
  const double step = (box.high.x - box.low.x) / steps;
  for (const Lakes::Lake& lake : lakes.In(box)) {
    if (lake.length < step) continue;
    const auto add = [&](Vec point) {
      AddName("lake-" + std::to_string(lake.number), kWaterPlace, lake.name.*language, ToPlace(point),
              lake.length, tile);
    };
    if (IsIn(box, lake.middle)) add(lake.middle);
    for (int i = 0; i < steps * steps; ++i) {
      const Vec point = box.low + Vec{i % steps + 0.5, i / steps + 0.5} * step, beside{step / 2, 0};
      const auto isWater = [&](Vec at) { return lakes.IsWater(lake.number, at); };
      if (isWater(point) && isWater(point - beside) && isWater(point + beside)) add(point);
    }
  }
}

// Returns how far a name at a point on the sea may extend to the left and to the right without touching a
// coast. Its height is a quarter of its width. Returns 0 if there is no room.
double RoomAtSea(Vec point, double least, double most) {
  constexpr double kStep = 1.2;
  const Country& japan = Japan();
  const auto isFree = [&](double room) {
    const Vec reach{room, room / 4};
    return japan.IsWithoutCoast({point - reach, point + reach});
  };
  if (!isFree(least) || japan.IsLand(point) || japan.lakes().IsWater(point)) return 0;
  double room = least;
  while (room < most && isFree(room * kStep)) room *= kStep;
  return room;
}

// Adds places for the names of seas all over the tile. Each is placed where there is most room.
void AddSeas(const Box& box, int steps, Language language, mapgeo::TileData& tile) {
  constexpr int kColumns = 2, kRows = 5;  // number of candidates for each place
  const double step = (box.high.x - box.low.x) / steps;
  for (int part = 0; part < steps * steps; ++part) {
    const Vec corner = box.low + Vec{part % steps, part / steps} * step;
    Vec place{};
    double room = 0;
    for (int i = 0; i < kColumns * kRows; ++i) {
      const Vec point = corner + Vec{(i % kColumns + 0.5) / kColumns, (i / kColumns + 0.5) / kRows} * step;
      const double own = RoomAtSea(point, std::max(room * 1.1, step / 16), 2 * step);
      if (own <= room) continue;
      room = own;
      place = point;
    }
    if (room == 0) continue;
    const Sea& sea = SeaAt(place);
    const std::string name = language == &Text::en ? sea.en : sea.ja;
    if (!name.empty()) AddName(std::string("sea-") + sea.en, kWaterPlace, name, ToPlace(place), room, tile);
  }
}

void AddTowns(const Box& box, int smallest, Language language, mapgeo::TileData& tile) {
  for (const NamedTown& town : NamedTowns()) {
    if (town.type <= smallest && IsIn(box, FromPlace(town.place)))
      AddName(town.id, town.type, town.name.*language, town.place, 0, tile);
  }
}

void AddSpots(const Section& section, const Box& box, Language language, mapgeo::TileData& tile) {
  for (const SpotFacts& facts : SpotsOf(section)) {
    if (!IsIn(box, FromPlace(facts.point))) continue;
    mapgeo::Spot& spot = *tile.add_spots();
    spot.set_spot_id(facts.id);
    spot.set_fixture_id(facts.fixture);
    spot.set_display_name(facts.name.*language);
    SetCoord(facts.point, *spot.mutable_coord());
  }
}

// Adds all regions of a layer.
void AddRegions(const Box& box, Country::Layer layer, double detail, Language language,
                mapgeo::TileData& tile) {
  // Only the tiles of municipalities and smaller regions show rivers.
  const bool hasRivers = layer == Country::Municipalities;
  const double reach = hasRivers ? 15'000 : 0;  // metres; outlines must be exact up to the next river
  for (const auto& [region, rings] : Japan().Outlines(layer, {box.low - reach, box.high + reach}, detail)) {
    const std::vector<RegionFacts> regions = RegionsFrom(region);
    mapgeo::TileBlock block =
        MakeBlock(regions[0].id, regions[0].name.*language, Japan().Find(region).middle);
    SetParents(regions, regions[0].level, block);
    AddPolygons(hasRivers ? WithoutRivers(rings, box) : rings, box, block);
    if (hasRivers) FlagShores(rings, (box.low + box.high) * 0.5, block);
    Keep(std::move(block), tile);
  }
}

// Adds the country as one region that consists of its prefectures, so that the borders between them are
// drawn, too.
void AddCountry(const Box& box, double detail, Language language, mapgeo::TileData& tile) {
  const int country = *Japan().FindCode(Country::Whole, 0);
  const RegionFacts facts = RegionsFrom(country)[0];
  mapgeo::TileBlock block = MakeBlock(facts.id, facts.name.*language, Japan().Find(country).middle);
  for (const auto& [prefecture, rings] : Japan().Outlines(Country::Prefectures, box, detail))
    AddPolygons(rings, box, block);
  Keep(std::move(block), tile);
}

void AddQuarters(const Box& box, Language language, mapgeo::TileData& tile) {
  const auto [low, high] = CellsIn(box);
  for (const auto& [quarter, rings] : TraceQuarters(low, high)) {
    const std::vector<RegionFacts> regions = RegionsAround(quarter);
    mapgeo::TileBlock block = MakeBlock(regions[0].id, regions[0].name.*language, MiddleOf(quarter));
    SetParents(regions, 2, block);
    const Rings dry = Japan().WithoutWater(rings);
    AddPolygons(WithoutRivers(dry, box), box, block);
    FlagShores(dry, (box.low + box.high) * 0.5, block);
    Keep(std::move(block), tile);
  }
}

}  // namespace

std::optional<mapgeo::TileData> Town::Tile(int zoom, int x, int y, Language language) {
  if (x < 0 || y < 0 || zoom < 0 || zoom > 17 || x >> zoom != 0 || y >> zoom != 0) return std::nullopt;
  const Box box = TileBox(zoom, x, y);
  if (!Japan().bounds().Meets(box)) return std::nullopt;

  mapgeo::TileData tile;
  AddLakes(box, zoom > 10 ? 4 : 16, language, tile);
  AddSeas(box, zoom == 10 ? 12 : 6, language, tile);  // at zoom 10, the screen shows little of a tile
  switch (zoom) {
    case 15:
      for (const auto& section : SectionsIn(box)) {
        const auto bonds = BondsOf(section->column, section->row);
        const std::vector<RegionFacts> regions = RegionsAround(*QuarterAt(section->column, section->row));
        for (size_t i = 0; i < section->blocks.size(); ++i) {
          const Block& source = section->blocks[i];
          if (!BoundsOf(source.lot).Meets(box)) continue;
          const std::string number = std::to_string(source.number + 1);
          mapgeo::TileBlock block =
              MakeBlock(BlockId(*section, source.number),
                        Within(regions[0].name, {number + "番", "No. " + number}).*language, source.anchor);
          block.add_attributes(int(source.use) + 1);  // see the table DebugBlockAttribute
          for (const BlockKey& other : (*bonds)[i].neighbors) block.add_neighbors(BlockId(other));
          for (const auto& [other, place] : (*bonds)[i].links) AddLink(other, place, block);
          for (const auto& [other, place] : CrossingsFrom({section->column, section->row, source.number}))
            AddLink(other, place, block);
          SetParents(regions, 1, block);
          AddPolygons({source.lot}, box, block);
          Keep(std::move(block), tile);
        }
        AddPlaces(*section, box, language, tile);
        AddSpots(*section, box, language, tile);
      }
      return tile;
    case 13:
      AddQuarters(box, language, tile);
      return tile;
    case 10:
      AddRegions(box, Country::Municipalities, 0, language, tile);
      return tile;
    case 8:
      AddRegions(box, Country::Prefectures, DetailOf(zoom), language, tile);
      AddTowns(box, kSmallTown, language, tile);
      return tile;
    case 6:
      AddCountry(box, DetailOf(zoom), language, tile);
      AddTowns(box, kSmallTown - 1, language, tile);
      return tile;
    default:
      return std::nullopt;
  }
}

}  // namespace town
