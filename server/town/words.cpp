#include "server/town/words.h"

#include <iterator>
#include <span>

#include "server/town/region.h"

namespace town {

namespace {

const Text kPlayful[] = {
    {"さくら", "Cherry"},
    {"つばめ", "Swallow"},
    {"うさぎ", "Rabbit"},
    {"けやき", "Zelkova"},
    {"ほたる", "Firefly"},
    {"すみれ", "Violet"},
    {"ひばり", "Lark"},
    {"もみじ", "Maple"},
    {"きつね", "Fox"},
    {"ひまわり", "Sunflower"},
    {"かわせみ", "Kingfisher"},
    {"どんぐり", "Acorn"},
    {"ふじ", "Wisteria"},
    {"こだま", "Echo"},
    {"すずめ", "Sparrow"},
    {"やなぎ", "Willow"},
    {"みつばち", "Honeybee"},
    {"つばき", "Camellia"},
    {"ふくろう", "Owl"},
    {"あんず", "Apricot"},
    {"りす", "Squirrel"},
    {"あじさい", "Hydrangea"},
    {"そよかぜ", "Breeze"},
    {"くすのき", "Camphor"},
    {"かもめ", "Seagull"},
    {"たんぽぽ", "Dandelion"},
    {"かえる", "Frog"},
    {"ひのき", "Cypress"},
    {"みかづき", "Crescent"},
    {"うぐいす", "Warbler"},
    {"ゆず", "Yuzu"},
    {"こねこ", "Kitten"},
    {"コスモス", "Cosmos"},
    {"とんぼ", "Dragonfly"},
    {"はと", "Dove"},
    {"くるみ", "Walnut"},
    {"せせらぎ", "Brook"},
    {"しらかば", "Birch"},
    {"たぬき", "Tanuki"},
    {"すいせん", "Daffodil"},
    {"めじろ", "White-eye"},
    {"そら", "Sky"},
    {"もも", "Peach"},
    {"かめ", "Turtle"},
    {"まりも", "Marimo"},
    {"ちどり", "Plover"},
    {"ほし", "Star"},
    {"まつ", "Pine"},
    {"つくし", "Horsetail"},
    {"こじか", "Fawn"},
    {"うめ", "Plum"},
    {"つる", "Crane"},
    {"にじ", "Rainbow"},
    {"りんどう", "Gentian"},
    {"めだか", "Minnow"},
    {"かしわ", "Oak"},
    {"こおろぎ", "Cricket"},
    {"ぼたん", "Peony"},
    {"きじ", "Pheasant"},
    {"みかん", "Tangerine"},
    {"こぐま", "Bear"},
    {"れんげ", "Clover"},
    {"あさひ", "Sunrise"},
    {"かつら", "Katsura"},
    {"ちょうちょ", "Butterfly"},
    {"つつじ", "Azalea"},
    {"うずら", "Quail"},
    {"くり", "Chestnut"},
    {"かたつむり", "Snail"},
    {"ききょう", "Bellflower"},
    {"わたぐも", "Cloud"},
    {"ささ", "Bamboo"},
    {"あひる", "Duck"},
    {"ことり", "Songbird"},
    {"こい", "Carp"},
    {"かりん", "Quince"},
    {"てんとうむし", "Ladybird"},
    {"あやめ", "Iris"},
    {"せきれい", "Wagtail"},
    {"ぶどう", "Grape"},
    {"こひつじ", "Lamb"},
    {"はす", "Lotus"},
    {"つき", "Moon"},
    {"こけし", "Kokeshi"},
    {"すず", "Bell"},
    {"なのはな", "Canola"},
    {"しじみ", "Clam"},
    {"いちご", "Strawberry"},
    {"かざぐるま", "Pinwheel"},
    {"ゆり", "Lily"},
    {"ひよこ", "Chick"},
    {"かき", "Persimmon"},
    {"いずみ", "Spring"},
    {"すすき", "Pampas"},
    {"こうま", "Foal"},
    {"びわ", "Loquat"},
};
const Text kOld[] = {
    {"清水", "Shimizu"},   {"若宮", "Wakamiya"}, {"富士見", "Fujimi"},  {"桜台", "Sakuradai"},
    {"泉", "Izumi"},       {"諏訪", "Suwa"},     {"森下", "Morishita"}, {"白山", "Hakusan"},
    {"松原", "Matsubara"}, {"緑", "Midori"},     {"八雲", "Yakumo"},    {"坂上", "Sakaue"},
    {"日の出", "Hinode"},  {"春日", "Kasuga"},   {"川端", "Kawabata"},  {"千歳", "Chitose"},
    {"梅園", "Umezono"},   {"日吉", "Hiyoshi"},  {"常盤", "Tokiwa"},    {"丸山", "Maruyama"},
    {"朝日", "Asahi"},     {"三島", "Mishima"},  {"桜木", "Sakuragi"},  {"末広", "Suehiro"},
    {"若葉", "Wakaba"},    {"熊野", "Kumano"},   {"橋本", "Hashimoto"}, {"花園", "Hanazono"},
    {"愛宕", "Atago"},     {"高台", "Takadai"},  {"弥生", "Yayoi"},     {"池上", "Ikegami"},
    {"住吉", "Sumiyoshi"}, {"青葉", "Aoba"},     {"城山", "Shiroyama"}, {"栄", "Sakae"},
    {"御幸", "Miyuki"},    {"竹園", "Takezono"}, {"宮前", "Miyamae"},   {"柳原", "Yanagihara"},
    {"神明", "Shinmei"},   {"中島", "Nakajima"}, {"菊水", "Kikusui"},   {"坂下", "Sakashita"},
    {"寿", "Kotobuki"},    {"杉山", "Sugiyama"}, {"錦", "Nishiki"},     {"曙", "Akebono"},
};

struct Kind {
  std::span<const Text> all;
  size_t ofRow, ofNext;  // steps in the word list: to the next row of sections, to the next thing in one
};
// With these steps, things with the same word are as far apart as possible: at least nine sections, or half
// of that for traditional words.
constexpr Kind kKinds[] = {{kPlayful, 56, 11}, {kOld, 7, 30}};
static_assert(std::size(kPlayful) == 96 && std::size(kOld) == 48);

// Whether a thing in this section may be named only after the quarter, without a further word. This is so in
// the middle of the quarter, unless other quarters have the same name and are distinguished by a number.
bool IsHeart(const Section& section, Quarter quarter) {
  if (quarter < 0 || NameOf(quarter).ja != PlainNameOf(quarter).ja) return false;
  return CellAt(Japan().FindQuarter(quarter).middle) == Cell{section.column, section.row};
}

}  // namespace

const Text& WordFor(const Section& section, size_t nth, Words words) {
  const auto& [all, ofRow, ofNext] = kKinds[size_t(words)];
  return all[(size_t(section.column) + size_t(section.row) * ofRow + nth * ofNext) % all.size()];
}

Text PlaceFor(const Section& section, size_t nth, Words words) {
  const Quarter quarter = *QuarterAt(section.column, section.row);
  const Text name = PlainNameOf(quarter);
  if (nth == 0 && IsHeart(section, quarter)) return name;
  const Text& word = WordFor(section, nth, words);
  return {name.ja + word.ja, name.en + " " + word.en};
}

}  // namespace town
