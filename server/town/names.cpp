#include "server/town/names.h"

#include "server/town/chance.h"

namespace town {

namespace {

// With no-break spaces: a name on the map stays in one line.
struct Name {
  const char *ja, *en;
};

constexpr Name kQuarters[] = {{"本町", "Honcho"},        {"栄町", "Sakaecho"},
                              {"緑町", "Midoricho"},     {"旭町", "Asahicho"},
                              {"桜町", "Sakuracho"},     {"幸町", "Saiwaicho"},
                              {"寿町", "Kotobukicho"},   {"泉町", "Izumicho"},
                              {"新町", "Shinmachi"},     {"元町", "Motomachi"},
                              {"松原", "Matsubara"},     {"梅田", "Umeda"},
                              {"竹ノ塚", "Takenotsuka"}, {"若葉台", "Wakabadai"},
                              {"青葉台", "Aobadai"},     {"美しが丘", "Utsukushigaoka"},
                              {"朝日", "Asahi"},         {"富士見", "Fujimi"},
                              {"日の出", "Hinode"},      {"末広", "Suehiro"},
                              {"大手", "Ote"},           {"宮前", "Miyamae"},
                              {"河原", "Kawara"},        {"南が丘", "Minamigaoka"},
                              {"北園", "Kitazono"},      {"東浜", "Higashihama"},
                              {"西原", "Nishihara"},     {"中央", "Chuo"},
                              {"千歳", "Chitose"},       {"弥生", "Yayoi"},
                              {"清水", "Shimizu"},       {"花園", "Hanazono"}};
constexpr Name kWards[] = {{"中央区", "Chuo\u00a0Ward"}, {"東区", "Higashi\u00a0Ward"},
                           {"緑区", "Midori\u00a0Ward"}, {"北区", "Kita\u00a0Ward"},
                           {"西区", "Nishi\u00a0Ward"},  {"港区", "Minato\u00a0Ward"},
                           {"南区", "Minami\u00a0Ward"}};
constexpr Name kCityBeginnings[] = {{"青", "Ao"},    {"若", "Waka"},  {"桜", "Sakura"}, {"松", "Matsu"},
                                    {"藤", "Fuji"},  {"星", "Hoshi"}, {"白", "Shira"},  {"緑", "Midori"},
                                    {"朝", "Asa"},   {"春", "Haru"},  {"秋", "Aki"},    {"風", "Kaze"},
                                    {"花", "Hana"},  {"月", "Tsuki"}, {"清", "Kiyo"},   {"豊", "Toyo"},
                                    {"鶴", "Tsuru"}, {"亀", "Kame"},  {"鷹", "Taka"},   {"雲", "Kumo"}};
constexpr Name kCityEnds[] = {{"川", "kawa"},  {"山", "yama"}, {"野", "no"},   {"原", "hara"},
                              {"島", "shima"}, {"崎", "saki"}, {"浜", "hama"}, {"森", "mori"},
                              {"岡", "oka"},   {"沢", "sawa"}, {"田", "ta"},   {"谷", "tani"}};
constexpr Name kPrefectureBeginnings[] = {{"瑞", "Mizu"}, {"光", "Mitsu"}, {"翠", "Midori"}, {"暁", "Aki"},
                                          {"陽", "Haru"}, {"茜", "Akane"}, {"澄", "Sumi"},   {"虹", "Niji"},
                                          {"霧", "Kiri"}, {"凪", "Nagi"}};
constexpr Name kPrefectureEnds[] = {{"海", "umi"}, {"峰", "mine"}, {"里", "sato"}, {"音", "ne"},
                                    {"瀬", "se"},  {"江", "e"},    {"津", "tsu"},  {"穂", "ho"}};

template <size_t N>
const Name& Pick(const Name (&names)[N], uint64_t draw) {
  return names[draw % N];
}

Text Join(const Name& beginning, const Name& end) {
  return {std::string(beginning.ja) + end.ja, std::string(beginning.en) + end.en};
}

}  // namespace

Text QuarterName(int column, int row) {
  // Four sections share one. Quarters beside each other draw from different names.
  const uint64_t group = (column >> 1 & 1) + 2 * (row >> 1 & 1);
  const Name& name = Pick(kQuarters, 4 * Mix(column >> 1, row >> 1, 310) + group);
  return {name.ja, name.en};
}

Text SectionName(int column, int row) {
  const std::string number = std::to_string(1 + (column & 1) + 2 * (row & 1));
  const Text quarter = QuarterName(column, row);
  return {quarter.ja + number + "丁目", quarter.en + "\u00a0" + number};
}

Text MunicipalityName(Region municipality) {
  if (municipality.ward > 0) return Join(kWards[municipality.ward - 1], {"", ""});
  const uint64_t draw = Mix(municipality.column, municipality.row, 311);
  Text name = Join(Pick(kCityBeginnings, draw), Pick(kCityEnds, draw >> 16));
  name.ja += draw >> 32 & 3 ? "市" : "町";
  return name;
}

Text PrefectureName(Region prefecture) {
  const uint64_t draw = Mix(prefecture.column, prefecture.row, 312);
  Text name = Join(Pick(kPrefectureBeginnings, draw), Pick(kPrefectureEnds, draw >> 16));
  name.ja += "県";
  return name;
}

}  // namespace town
