#include "server/town/words.h"

#include <iterator>

#include "server/town/region.h"

namespace town {

namespace {

const Text kWords[] = {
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
static_assert(std::size(kWords) == 96);  // for which the steps below were chosen

// Of several quarters that only a number tells apart, none has the name for itself.
bool IsHeart(const Section& section, Quarter quarter) {
  if (quarter < 0 || NameOf(quarter).ja != PlainNameOf(quarter).ja) return false;
  return CellAt(Japan().FindQuarter(quarter).middle) == Cell{section.column, section.row};
}

}  // namespace

const Text& WordFor(const Section& section, size_t nth) {
  // No other steps take the same word further away: nine sections, or five for the second one there.
  constexpr size_t kOfRow = 56, kOfNext = 11;
  return kWords[(size_t(section.column) + size_t(section.row) * kOfRow + nth * kOfNext) % std::size(kWords)];
}

Text PlaceFor(const Section& section, size_t nth) {
  const Quarter quarter = *QuarterAt(section.column, section.row);
  const Text name = PlainNameOf(quarter);
  if (nth == 0 && IsHeart(section, quarter)) return name;
  const Text& word = WordFor(section, nth);
  return {name.ja + word.ja, name.en + " " + word.en};
}

}  // namespace town
