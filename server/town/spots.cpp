#include "server/town/spots.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <span>

#include "server/town/chance.h"
#include "server/town/town.h"
#include "server/town/words.h"

namespace town {

namespace {

// In names, "{0}" stands for the quarter with a traditional word, "{1}" for a playful word, and "{2}" for the
// quarter with a playful word.
struct Kind {
  SpotFixture fixture;
  const char *name, *nameEn, *description, *descriptionEn, *greetings = "";
  int opens = -1, closes = -1;
  bool visiting = false;
  const char* password = "";
};
constexpr int At(int hour, int minute = 0) { return hour * 60 + minute; }

// The sizes of these lists must never change: most spots of a list would turn into others, also those that
// players have visited. A new kind gets a list of its own, and stands on blocks that have no spot yet.
constexpr Kind kParks[3] = {
    {kParkSpot, "{2}公園", "{2} Park", "木陰のベンチで、ひと休みできます。",
     "A bench in the shade, for a rest."},
    {kParkSpot, "{2}児童公園", "{2} Playground", "すべり台が自慢の公園です。", "Known for its long slide."},
    {kParkSpot, "{2}花壇", "{2} Flower Garden", "近所の人が手入れをしています。",
     "Neighbours look after the flowers.", "", At(8), At(18)},
};
constexpr Kind kShrines[3] = {
    {kShrineSpot, "{0}神社", "{0} Shrine", "この町を見守る、小さな神社です。",
     "A small shrine that watches over the neighbourhood.", "shrine"},
    {kShrineSpot, "{0}稲荷", "{0} Inari Shrine", "赤い鳥居と、二匹のきつねが目じるしです。",
     "Look for the red gates and the two foxes.", "shrine"},
    {kShrineSpot, "{0}天神", "{0} Tenjin Shrine", "試験の前には、行列ができます。",
     "People queue here before exams.", "shrine"},
};
constexpr Kind kStations[1] = {
    {kStationSpot, "{0}駅", "{0} Station", "始発から終電まで、町の玄関です。",
     "The gateway to the neighbourhood, from the first train to the last.", "", At(5), At(0, 30)},
};
constexpr Kind kTramStops[1] = {
    {kStationSpot, "{1}通り停留所", "{1} Street Tram Stop", "ベンチで、次の電車を待つ人がいます。",
     "People wait here for the next tram.", "", At(6), At(23)},
};
constexpr Kind kPorts[1] = {
    {kPortSpot, "{0}港", "{0} Port", "海の向こうへわたる船が、ここから出ます。",
     "Ferries cross the sea from here.", "", At(6), At(20)},
};
constexpr Kind kShopKinds[8] = {
    {kShopSpot, "{1}ベーカリー", "{1} Bakery", "焼きたては朝七時。クリームパンが人気です。",
     "Fresh at seven. Try the cream buns.", "bakery", At(7), At(18)},
    {kShopSpot, "喫茶{1}", "Café {1}", "窓ぎわの席に、午後の光がさします。",
     "Afternoon light falls on the window seats.", "cafe", At(8), At(19)},
    {kShopSpot, "{1}書房", "{1} Books", "旅の本がそろう、小さな本屋さん。",
     "A small shop with a large travel shelf.", "bookshop", At(10), At(20)},
    {kShopSpot, "花の{1}", "{1} Flowers", "季節の花を一本から。", "Flowers of the season, sold singly.",
     "flowers", At(10), At(19)},
    {kShopSpot, "和菓子 {1}", "{1} Sweets", "どら焼きは、昼すぎには売り切れます。",
     "The bean pancakes are gone by noon.", "sweets", At(9), At(17)},
    {kShopSpot, "{1}湯", "{1} Bathhouse", "富士山の絵がある銭湯です。歩いたあとに、どうぞ。",
     "A public bath with Mount Fuji on its wall, for after the walk.", "bathhouse", At(15), At(23, 30)},
    {kShopSpot, "屋台 {1}", "{1} Noodle Cart", "日が暮れると、湯気が立ちます。",
     "Steam rises here after dark.", "noodles", At(18), At(1)},
    {kShopSpot, "{0}市場", "{0} Market", "二週間だけの市です。入口の旗には「ICHIBA」の文字。",
     "A market that stays for two weeks. ICHIBA, say the flags at its gate.", "market", At(9), At(16), true,
     "ICHIBA"},
};
constexpr Kind kCorners[8] = {
    {kSignpost, "{1}通りの道しるべ", "{1} Street Waymark", "昔の街道が、ここで分かれていました。",
     "Two old highways parted here."},
    {kGinkgoSpot, "{1}通りの大いちょう", "{1} Street Ginkgo", "秋には、道まで金色になります。",
     "In autumn even the road turns gold."},
    {kJizo, "{1}通りのお地蔵さま", "{1} Street Jizo", "いつも新しい花が供えられています。",
     "Somebody always brings fresh flowers."},
    {kWell, "{1}通りの古井戸", "{1} Street Well", "いまも、冷たい水がわいています。",
     "Its water is still cold and clear."},
    {kStoneBridge, "{1}通りの石橋", "{1} Street Bridge", "小川はなくなっても、橋は残りました。",
     "The brook is gone, the bridge has stayed."},
    {kStreetClock, "{1}通りの時計", "{1} Street Clock", "いつも、五分だけ進んでいます。",
     "It is always five minutes fast."},
    {kNoticeBoard, "{1}通りの掲示板", "{1} Street Notice Board", "迷いねこは、無事に見つかったそうです。",
     "The lost cat has been found, it says."},
    {kPostbox, "{1}通りの丸ポスト", "{1} Street Postbox", "いまではめずらしい、丸いポストです。",
     "A round postbox, a rare sight these days."},
};
constexpr Kind kViews[3] = {
    {kViewpoint, "{1}見晴らし坂", "{1} Lookout Slope", "晴れた日には、遠くの山が見えます。",
     "On clear days you see the mountains.", "viewpoint"},
    {kViewpoint, "{1}夕やけ階段", "{1} Sunset Steps", "のぼりきったら、ふり返ってみてください。",
     "At the top, turn around.", "viewpoint"},
    {kViewpoint, "{1}展望台", "{1} Night View", "町の灯りを、ひとりじめ。",
     "All the lights of the town to yourself.", "viewpoint", At(17), At(23)},
};

// Returns a place near the street, beside the building in the middle of the block.
Vec Entrance(const Block& block) {
  const Vec at = block.anchor + (block.lot[0] - block.anchor) * 0.6;
  return Contains(block.lot, at) ? at : block.anchor;
}

}  // namespace

std::vector<SpotFacts> SpotsOf(const Section& section) {
  std::vector<SpotFacts> spots;
  if (section.blocks.empty()) return spots;
  std::map<const Kind*, size_t> counts;
  const auto add = [&](int number, std::span<const Kind> kinds, Vec point) {
    const Kind& kind = kinds[Mix(section.column, section.row, 600 + number) % kinds.size()];
    const size_t nth = counts[&kind]++;
    const Text old = PlaceFor(section, nth, Words::Old), word = WordFor(section, nth, Words::Playful),
               place = PlaceFor(section, nth, Words::Playful);
    const auto name = [&](const char* pattern, Language language) {
      return fmt::format(fmt::runtime(pattern), old.*language, word.*language, place.*language);
    };
    spots.push_back({"spot-" + BlockId(section, number),
                     {name(kind.name, &Text::ja), name(kind.nameEn, &Text::en)},
                     {kind.description, kind.descriptionEn},
                     kind.fixture,
                     ToPlace(point),
                     kind.greetings,
                     kind.opens,
                     kind.closes,
                     kind.visiting,
                     kind.password});
  };
  for (const Block& block : section.blocks) {
    const int i = block.number;
    const Vec at = Entrance(block);
    const double draw = Chance(section.column, section.row, 700 + i).Next();
    switch (block.use) {
      case Use::Park:
        add(i, kParks, at);
        break;
      case Use::Shrine:
        add(i, kShrines, at);
        break;
      case Use::Shops:
        add(i, kShopKinds, at);
        break;
      case Use::School:
      case Use::Homes:
        if (draw < 0.15) {
          add(i, kCorners, at);
        } else if (draw < 0.21) {
          add(i, kViews, at);
        }
        break;
    }
  }
  const int next = section.blocks.back().number + 1;
  const bool isStation = HasStation(section.column, section.row);
  const bool isStop = WayOfRow(section.row) == Way::Avenue && WayOfColumn(section.column) == Way::Avenue;
  constexpr double kForecourt = 22;
  const Vec crossing = FromGrid(section.column, section.row), forecourt = crossing + kForecourt;
  if ((isStation || isStop) && Japan().IsLand(crossing) && Japan().IsLand(forecourt)) {
    add(next, isStation ? std::span(kStations) : std::span(kTramStops), forecourt);
  }
  for (const Country::Port& port : Japan().PortsIn(BoundsOf(SectionOutline(section.column, section.row)))) {
    if (CellAt(port.here) != Cell{section.column, section.row}) continue;
    add(next + 1, kPorts, port.here);
    break;  // all ships use the same port
  }
  return spots;
}

}  // namespace town
