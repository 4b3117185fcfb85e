#include "server/town/spots.h"

#include <fmt/format.h>

#include <algorithm>
#include <span>

#include "server/town/chance.h"
#include "server/town/town.h"

namespace town {

namespace {

// "{}" stands for the quarter.
struct Kind {
  const char *name, *nameEn, *description, *descriptionEn;
  int opens = -1, closes = -1;
  bool visiting = false;
  const char* password = "";
};
constexpr int At(int hour, int minute = 0) { return hour * 60 + minute; }

constexpr Kind kParks[] = {
    {"{}公園", "{} Park", "木陰のベンチで、ひと休みできます。", "A bench in the shade, for a rest."},
    {"{}児童公園", "{} Playground", "すべり台が自慢の公園です。", "Known for its long slide."},
    {"{}の花壇", "{} Flower Garden", "近所の人が手入れをしています。", "Neighbours look after the flowers.",
     At(8), At(18)},
};
constexpr Kind kShrines[] = {
    {"{}神社", "{} Shrine", "この町を見守る、小さな神社です。",
     "A small shrine that watches over the quarter."},
    {"{}稲荷", "{} Inari Shrine", "赤い鳥居と、二匹のきつねが目じるしです。",
     "Look for the red gates and the two foxes."},
    {"{}天神", "{} Tenjin Shrine", "試験の前には、行列ができます。", "People queue here before exams."},
};
constexpr Kind kStations[] = {
    {"{}駅", "{} Station", "始発から終電まで、町の玄関です。",
     "The door of the quarter, from first to last train.", At(5), At(0, 30)},
};
constexpr Kind kTramStops[] = {
    {"{}停留所", "{} Tram Stop", "ベンチで、次の電車を待つ人がいます。",
     "People wait here for the next tram.", At(6), At(23)},
};
constexpr Kind kPorts[] = {
    {"{}港", "{} Port", "海の向こうへわたる船が、ここから出ます。", "Ferries cross the sea from here.", At(6),
     At(20)},
};
constexpr Kind kShopKinds[] = {
    {"{}ベーカリー", "{} Bakery", "焼きたては朝七時。クリームパンが人気です。",
     "Fresh at seven. Try the cream buns.", At(7), At(18)},
    {"喫茶こもれび", "Café Komorebi", "窓ぎわの席に、午後の光がさします。",
     "Afternoon light falls on the window seats.", At(8), At(19)},
    {"つばめ書房", "Swallow Books", "旅の本がそろう、小さな本屋さん。",
     "A small shop with a large travel shelf.", At(10), At(20)},
    {"花のみちくさ", "Wayside Flowers", "季節の花を一本から。", "Flowers of the season, sold singly.", At(10),
     At(19)},
    {"和菓子 月うさぎ", "Moon Rabbit Sweets", "どら焼きは、昼すぎには売り切れます。",
     "The bean pancakes are gone by noon.", At(9), At(17)},
    {"{}湯", "{} Bathhouse", "富士山の絵がある銭湯です。歩いたあとに、どうぞ。",
     "A public bath with Mount Fuji on its wall, for after the walk.", At(15), At(23, 30)},
    {"屋台 ひとつ星", "One Star Noodle Cart", "日が暮れると、湯気が立ちます。",
     "Steam rises here after dark.", At(18), At(1)},
    {"{}の市", "{} Market", "二週間だけの市です。入口の旗には「ICHIBA」の文字。",
     "A market that stays for two weeks. ICHIBA, say the flags at its gate.", At(9), At(16), true, "ICHIBA"},
};
constexpr Kind kCorners[] = {
    {"{}の道しるべ", "{} Waymark", "昔の街道が、ここで分かれていました。", "Two old highways parted here."},
    {"{}の大いちょう", "{} Great Ginkgo", "秋には、道まで金色になります。",
     "In autumn even the road turns gold."},
    {"{}のお地蔵さま", "{} Wayside Jizo", "いつも新しい花が供えられています。",
     "Somebody always brings fresh flowers."},
    {"{}の古井戸", "Old Well of {}", "今も、冷たい水がわいています。", "Its water is still cold and clear."},
    {"{}の石橋", "{} Stone Bridge", "小川はなくなっても、橋は残りました。",
     "The brook is gone, the bridge has stayed."},
    {"{}の時計", "{} Clock", "いつも、五分だけ進んでいます。", "It is always five minutes fast."},
    {"{}の掲示板", "{} Notice Board", "迷いねこは、無事に見つかったそうです。",
     "The lost cat has been found, it says."},
    {"赤い丸ポスト", "Round Red Postbox", "今ではめずらしい、丸いポストです。",
     "Round ones have become rare."},
};
constexpr Kind kViews[] = {
    {"{}見晴らし坂", "{} Lookout Slope", "晴れた日には、遠くの山が見えます。",
     "On clear days you see the mountains."},
    {"夕やけ階段", "Sunset Steps", "のぼりきったら、ふり返ってみてください。", "At the top, turn around."},
    {"{}夜景台", "{} Night View", "町の灯りを、ひとりじめ。", "All the lights of the town to yourself.",
     At(17), At(23)},
};

// Near the street, so that it stands beside what fills the middle of the block.
Vec Entrance(const Block& block) {
  const Vec at = block.anchor + (block.lot[0] - block.anchor) * 0.6;
  return Contains(block.lot, at) ? at : block.anchor;
}

}  // namespace

std::vector<SpotFacts> SpotsOf(const Section& section) {
  std::vector<SpotFacts> spots;
  if (section.blocks.empty()) return spots;
  const Text quarter = PlainNameOf(*QuarterAt(section.column, section.row));
  const auto add = [&](int number, SpotFixture fixture, std::span<const Kind> kinds, Vec point) {
    const auto name = [](const char* pattern, const std::string& at) {
      return fmt::format(fmt::runtime(pattern), at);
    };
    const auto isTaken = [&](const Kind& kind) {
      return std::ranges::find(spots, name(kind.name, quarter.ja),
                               [](const SpotFacts& spot) { return spot.name.ja; }) != spots.end();
    };
    std::size_t choice = Mix(section.column, section.row, 600 + number) % kinds.size();
    for (std::size_t other = 1; other < kinds.size() && isTaken(kinds[choice]); ++other)
      choice = (choice + 1) % kinds.size();  // neighbours have names of their own
    const Kind& kind = kinds[choice];
    spots.push_back({"spot-" + BlockId(section, number),
                     {name(kind.name, quarter.ja), name(kind.nameEn, quarter.en)},
                     {kind.description, kind.descriptionEn},
                     fixture,
                     ToPlace(point),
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
        add(i, kParkSpot, kParks, at);
        break;
      case Use::Shrine:
        add(i, kShrineSpot, kShrines, at);
        break;
      case Use::Shops:
        add(i, kShopSpot, kShopKinds, at);
        break;
      case Use::School:
      case Use::Homes:
        if (draw < 0.15) {
          add(i, kSignpost, kCorners, at);
        } else if (draw < 0.21) {
          add(i, kViewpoint, kViews, at);
        }
        break;
    }
  }
  const int next = section.blocks.back().number + 1;
  const bool isStation = HasStation(section.column, section.row);
  const bool isStop = WayOfRow(section.row) == Way::Avenue && WayOfColumn(section.column) == Way::Avenue;
  constexpr Vec kForecourt{22, 22};
  const Vec forecourt = FromGrid(section.column, section.row) + kForecourt;
  if ((isStation || isStop) && Japan().IsLand(forecourt)) {
    add(next, kStationSpot, isStation ? std::span(kStations) : std::span(kTramStops), forecourt);
  }
  for (const Country::Port& port : Japan().PortsIn(BoundsOf(SectionOutline(section.column, section.row)))) {
    if (CellAt(port.here) != Cell{section.column, section.row}) continue;
    add(next + 1, kStationSpot, kPorts, port.here);
    break;  // all ships leave from one
  }
  return spots;
}

std::vector<Text> GreetingsOf(const SpotFacts& spot) {
  switch (spot.fixture) {
    case kShrineSpot:
      return {
          {"おみくじ：大吉\n思いがけない道で、いい景色に出会うでしょう。",
           "Your fortune: excellent\nA road you did not plan will show you a fine view."},
          {"おみくじ：中吉\n急がず歩けば、忘れものが見つかります。",
           "Your fortune: good\nWalk slowly, and what was lost turns up."},
          {"おみくじ：小吉\n曲がり角では、右を選ぶと吉。", "Your fortune: fair\nAt the corner, turn right."},
          {"おみくじ：末吉\n遠回りが、近道になる日です。",
           "Your fortune: yet to come\nToday the long way round is the short one."}};
    case kShopSpot:
      return {{"いらっしゃいませ！\n歩いてきてくれて、ありがとう。",
               "Welcome!\nThank you for walking all the way."},
              {"今日は、いい風ですね。\nどうぞ、ひと休みしていってください。",
               "A lovely breeze today.\nDo sit down for a moment."}};
    case kViewpoint:
      return {{"ここまで、よくのぼりました。\n深呼吸を、ひとつ。",
               "You made it to the top.\nTake a deep breath."}};
    default:
      return {};
  }
}

}  // namespace town
