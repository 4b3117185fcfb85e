#include "server/town/country.h"

#include <gmock/gmock.h>

#include <cmath>
#include <numbers>
#include <set>

#include "server/town/region.h"

namespace town {

namespace {

std::string NameAt(Place place, Language language) {
  const auto municipality = Japan().MunicipalityAt(FromPlace(place));
  return municipality ? Japan().Find(*municipality).name.*language : "";
}

TEST(Country, KnowsWhereTownsLieAndWhereTheSea) {
  const struct {
    Place place;
    const char *ja, *en;
  } cases[] = {
      {{34.5966, 133.7725}, "倉敷市", "Kurashiki"},
      {{35.6812, 139.7671}, "千代田区", "Chiyoda-ku"},
      {{43.0686, 141.3508}, "札幌市北区", "Kita-ku,\u00a0Sapporo"},
      {{26.2124, 127.6809}, "那覇市", "Naha"},
      {{24.4670, 123.0030}, "与那国町", "Yonaguni"},
      {{27.0945, 142.1920}, "小笠原村", "Ogasawara"},
      {{34.0696, 132.7044}, "松山市", "Matsuyama"},  // an island with few inhabitants
      {{35.55, 139.86}, "", ""},                     // in Tokyo Bay
      {{34.35, 133.5}, "", ""},
      {{35.33, 136.15}, "", ""},  // in Lake Biwa; the next one is on an island in it
      {{35.2075, 136.0655}, "近江八幡市", "Omihachiman"},
      {{42.60, 140.82}, "", ""},  // in Lake Toya
      {{36, 148}, "", ""},
      {{37.5665, 126.978}, "", ""},
      {{0, 0}, "", ""},
  };
  for (const auto& [place, ja, en] : cases) {
    EXPECT_EQ(NameAt(place, &Text::ja), ja);
    EXPECT_EQ(NameAt(place, &Text::en), en);
  }
}

double AreaIn(const Box& box, const std::map<int, Rings>& regions) {
  double area = 0;
  for (const auto& [region, rings] : regions) {
    for (const Ring& ring : Clip(rings, box)) area += AreaOf(ring);
  }
  return area;
}

TEST(Country, IsCoveredOnceByEveryLayer) {
  const Box places[] = {TileBox(10, 909, 403), TileBox(8, 223, 101), TileBox(6, 56, 24),
                        TileBox(13, 7275, 3225), TileBox(10, 898, 404)};
  for (const Box& box : places) {
    const double side = box.high.x - box.low.x;
    for (const double detail : {0., side / 1000, side / 100}) {
      const auto area = [&](Country::Layer layer) {
        return AreaIn(box, Japan().Outlines(layer, box, detail));
      };
      const double whole = area(Country::Whole);
      EXPECT_GT(whole, side * side / 10);
      EXPECT_LT(whole, side * side * (1 + 1e-9));
      // Simplified outlines leave out small areas, but not the same ones on each layer. The totals may
      // therefore differ a little.
      EXPECT_NEAR(area(Country::Prefectures), whole, whole * (detail > 0 ? 3e-3 : 1e-9));
      EXPECT_NEAR(area(Country::Municipalities), whole, whole * (detail > 0 ? 3e-3 : 1e-9));
    }
  }
}

TEST(Country, OutlinesTellTheSameAsSinglePlaces) {
  for (const Box& box : {TileBox(10, 909, 403), TileBox(10, 898, 404)}) {  // Tokyo Bay, Lake Biwa
    const auto regions = Japan().Outlines(Country::Municipalities, box, 0);
    int land = 0;
    for (int i = 0; i < 2500; ++i) {
      const Vec at = box.low + Vec{i % 50 + .5, i / 50 + .5} * ((box.high.x - box.low.x) / 50);
      std::optional<int> around;
      for (const auto& [region, rings] : regions) {
        bool inside = false;
        for (const Ring& ring : rings) inside ^= Contains(ring, at);
        if (inside) around = region;
      }
      EXPECT_EQ(Japan().MunicipalityAt(at), around) << ToPlace(at).lat << ", " << ToPlace(at).lng;
      land += around.has_value();
    }
    EXPECT_GT(land, 500);
    EXPECT_LT(land, 2400);
  }
}

TEST(Country, NamesQuartersWhereTheyLie) {
  const auto name = [](Place place) {
    const Vec at = FromPlace(place);
    return Japan().FindQuarter(Japan().QuarterAt(Japan().MunicipalityAt(at).value(), at).value()).name;
  };
  EXPECT_EQ(name({34.5966, 133.7725}).ja, "本町");
  EXPECT_EQ(name({34.5966, 133.7725}).en, "Honmachi");
  EXPECT_EQ(name({35.6717, 139.7650}).ja, "銀座4丁目");
  EXPECT_EQ(name({35.6717, 139.7650}).en, "Ginza\u00a04");
  EXPECT_EQ(name({35.6812, 139.7671}).en, "Marunouchi\u00a01");
  // This place is on the island of Miyajima, but the town across the strait is closer.
  EXPECT_EQ(name({34.2440, 132.2800}).ja, "宮島町");
}

TEST(Country, LakesTakeNothingFromTheDryLandAround) {
  const Country::Region shiga = Japan().Find(Japan().FindCode(Country::Prefectures, 25).value());
  EXPECT_TRUE(Japan().IsLand(shiga.middle));
  const double wide = std::cos(ToPlace(shiga.middle).lat * std::numbers::pi / 180) * 40075e3 / kWorld;
  EXPECT_NEAR(shiga.area * wide * wide / 1e6, 4017 - 670, 60);  // km² without Lake Biwa
}

TEST(Country, ShipsStayOnTheWater) {
  const auto ports = Japan().PortsIn(Japan().bounds());
  EXPECT_GT(ports.size(), 800);
  for (const Country::Port& port : ports) {
    EXPECT_TRUE(Japan().IsLand(port.here)) << ToPlace(port.here).lat << ", " << ToPlace(port.here).lng;
    const Vec way = port.there - port.here;
    constexpr double kQuay = 100;
    for (double far = kQuay; far < glm::length(way) - kQuay; far += 100) {
      const Vec at = port.here + way * (far / glm::length(way));
      ASSERT_FALSE(Japan().IsLand(at)) << ToPlace(at).lat << ", " << ToPlace(at).lng;
    }
  }
}

TEST(Country, ShipsGoToEveryIslandWherePeopleLive) {
  std::set<std::string> served;
  for (const Country::Port& port : Japan().PortsIn(Japan().bounds())) {
    const Cell cell = CellAt(port.here);
    if (const auto quarter = QuarterAt(cell.column, cell.row))
      served.insert(RegionsAround(*quarter)[0].name.ja);
  }
  // Ferries also reach islands whose towns are away from the shore, or which have no quarters.
  for (const char* island :
       {"日本|広島県|廿日市市|宮島町", "日本|沖縄県|宮古島市|伊良部", "日本|鹿児島県|十島村|中之島",
        "日本|鹿児島県|十島村|諏訪之瀬島", "日本|鹿児島県|三島村|黒島", "日本|東京都|利島村|"})
    EXPECT_TRUE(served.contains(island)) << island;
}

TEST(Country, RefusesOtherFiles) {
  constexpr char kOutlines[] = "assets/japan/japan.bin", kLakes[] = "assets/japan/lakes.bin";
  EXPECT_NO_THROW(Country(kOutlines, kLakes));
  EXPECT_THROW(Country("assets/japan/nowhere.bin", kLakes), std::runtime_error);
  EXPECT_THROW(Country(kOutlines, "README.md"), std::runtime_error);
}

}  // namespace

}  // namespace town
