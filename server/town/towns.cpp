#include "server/town/towns.h"

#include <set>

#include "server/town/country.h"

namespace town {

std::span<const LargeTown> LargeTowns() {
  static constexpr LargeTown kTowns[]{
      {"東京", "Tokyo", {35.681, 139.767}},
      {"大阪", "Osaka", {34.694, 135.502}},
      {"名古屋", "Nagoya", {35.181, 136.907}},
      {"札幌", "Sapporo", {43.062, 141.354}},
      {"福岡", "Fukuoka", {33.590, 130.402}},
      {"広島", "Hiroshima", {34.385, 132.455}},
      {"仙台", "Sendai", {38.268, 140.869}},
      {"新潟", "Niigata", {37.916, 139.036}},
      {"鹿児島", "Kagoshima", {31.597, 130.557}},
      {"那覇", "Naha", {26.212, 127.679}},
      {"横浜", "Yokohama", {35.444, 139.638}},
      {"京都", "Kyoto", {35.012, 135.768}},
      {"神戸", "Kobe", {34.690, 135.196}},
      {"さいたま", "Saitama", {35.861, 139.645}},
      {"千葉", "Chiba", {35.607, 140.106}},
      {"岡山", "Okayama", {34.655, 133.919}},
      {"熊本", "Kumamoto", {32.803, 130.708}},
      {"静岡", "Shizuoka", {34.975, 138.383}},
      {"金沢", "Kanazawa", {36.561, 136.657}},
      {"松山", "Matsuyama", {33.839, 132.766}},
      {"高松", "Takamatsu", {34.343, 134.047}},
      {"高知", "Kochi", {33.559, 133.531}},
      {"青森", "Aomori", {40.822, 140.747}},
      {"秋田", "Akita", {39.720, 140.103}},
      {"盛岡", "Morioka", {39.702, 141.154}},
      {"長野", "Nagano", {36.649, 138.195}},
      {"宇都宮", "Utsunomiya", {36.555, 139.883}},
      {"長崎", "Nagasaki", {32.750, 129.878}},
      {"大分", "Oita", {33.238, 131.613}},
      {"宮崎", "Miyazaki", {31.908, 131.420}},
      {"旭川", "Asahikawa", {43.771, 142.365}},
      {"釧路", "Kushiro", {42.985, 144.382}},
      {"函館", "Hakodate", {41.769, 140.729}},
      {"北九州", "Kitakyushu", {33.883, 130.875}},
      {"浜松", "Hamamatsu", {34.711, 137.726}},
      {"姫路", "Himeji", {34.815, 134.685}},
      {"倉敷", "Kurashiki", {34.585, 133.772}},
      {"福山", "Fukuyama", {34.486, 133.362}},
      {"山形", "Yamagata", {38.255, 140.340}},
      {"福島", "Fukushima", {37.761, 140.475}},
      {"郡山", "Koriyama", {37.400, 140.360}},
      {"いわき", "Iwaki", {37.050, 140.888}},
      {"水戸", "Mito", {36.366, 140.471}},
      {"前橋", "Maebashi", {36.390, 139.060}},
      {"甲府", "Kofu", {35.662, 138.568}},
      {"松本", "Matsumoto", {36.238, 137.972}},
      {"富山", "Toyama", {36.696, 137.214}},
      {"福井", "Fukui", {36.064, 136.220}},
      {"岐阜", "Gifu", {35.423, 136.761}},
      {"豊橋", "Toyohashi", {34.769, 137.391}},
      {"津", "Tsu", {34.719, 136.506}},
      {"大津", "Otsu", {35.018, 135.855}},
      {"奈良", "Nara", {34.685, 135.805}},
      {"和歌山", "Wakayama", {34.231, 135.171}},
      {"鳥取", "Tottori", {35.501, 134.235}},
      {"松江", "Matsue", {35.468, 133.048}},
      {"山口", "Yamaguchi", {34.178, 131.474}},
      {"下関", "Shimonoseki", {33.958, 130.941}},
      {"徳島", "Tokushima", {34.070, 134.555}},
      {"佐賀", "Saga", {33.263, 130.301}},
      {"佐世保", "Sasebo", {33.180, 129.715}},
      {"八戸", "Hachinohe", {40.512, 141.488}},
      {"長岡", "Nagaoka", {37.446, 138.851}},
      {"帯広", "Obihiro", {42.924, 143.196}},
      {"北見", "Kitami", {43.808, 143.894}},
      {"稚内", "Wakkanai", {45.416, 141.673}},
      {"奄美", "Amami", {28.377, 129.494}},
      {"宮古島", "Miyakojima", {24.805, 125.281}},
      {"石垣", "Ishigaki", {24.341, 124.156}},
      {"川崎", "Kawasaki", {35.531, 139.703}},
      {"堺", "Sakai", {34.573, 135.483}},
      {"相模原", "Sagamihara", {35.571, 139.373}},
  };
  return kTowns;
}

const std::vector<NamedTown>& NamedTowns() {
  static const std::vector<NamedTown> kTowns = [] {
    const Country& japan = Japan();
    std::vector<NamedTown> towns;
    std::set<int> named;
    for (int type = kLargestTown; const LargeTown& town : LargeTowns()) {
      towns.push_back({std::string("town-") + town.en, type++, {town.ja, town.en}, town.place});
      if (const auto municipality = japan.MunicipalityAt(FromPlace(town.place))) named.insert(*municipality);
    }
    for (int number = 0; number < japan.municipalities(); ++number) {
      const Country::Region region = japan.Find(number);
      Text name = region.name;
      const bool isWard = name.en.find(',') != std::string::npos;  // such as "Kita-ku, Okayama"
      if (isWard || named.contains(number)) continue;
      // On maps, the names of towns end without the word for city, town or village.
      name.ja.resize(name.ja.size() - std::string_view("市").size());
      if (name.en.ends_with("-ku")) name.en.resize(name.en.size() - 3);
      towns.push_back({"m" + std::to_string(region.code), kSmallTown, name, ToPlace(japan.CentreOf(number))});
    }
    return towns;
  }();
  return kTowns;
}

}  // namespace town
