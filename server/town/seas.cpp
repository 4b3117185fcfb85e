#include "server/town/seas.h"

#include <algorithm>

namespace town {

const Sea& SeaAt(Vec water) {
  static constexpr Sea kSeas[]{
      {"日本海", "Sea of Japan", {36.30, 132.20}, 250},
      {"日本海", "Sea of Japan", {39.00, 135.00}, 400},
      {"日本海", "Sea of Japan", {39.70, 138.50}, 200},
      {"日本海", "Sea of Japan", {43.80, 138.20}, 280},
      {"太平洋", "Pacific Ocean", {25.00, 132.00}, 450},
      {"太平洋", "Pacific Ocean", {30.00, 138.00}, 700},
      {"太平洋", "Pacific Ocean", {37.00, 146.00}, 550},
      {"太平洋", "Pacific Ocean", {41.50, 142.80}, 160},
      {"太平洋", "Pacific Ocean", {42.30, 141.70}, 85},
      {"太平洋", "Pacific Ocean", {41.50, 146.50}, 400},
      {"太平洋", "Pacific Ocean", {28.10, 129.60}, 40},
      {"太平洋", "Pacific Ocean", {26.62, 128.55}, 50},
      {"太平洋", "Pacific Ocean", {26.20, 128.20}, 60},
      {"太平洋", "Pacific Ocean", {26.00, 128.10}, 55},
      {"太平洋", "Pacific Ocean", {23.60, 124.60}, 100},
      {"東シナ海", "East China Sea", {28.50, 125.50}, 450},
      {"東シナ海", "East China Sea", {32.30, 128.70}, 200},
      {"東シナ海", "East China Sea", {31.20, 129.50}, 95},
      {"", "", {37.50, 126.50}, 300},  // no sea name, because there is land outside Japan
      {"オホーツク海", "Sea of Okhotsk", {46.00, 145.00}, 300},
      {"瀬戸内海", "Seto Inland Sea", {34.45, 134.40}, 90},
      {"瀬戸内海", "Seto Inland Sea", {34.25, 133.50}, 90},
      {"瀬戸内海", "Seto Inland Sea", {33.85, 132.45}, 90},
      {"瀬戸内海", "Seto Inland Sea", {33.80, 131.50}, 60},
      {"宗谷海峡", "Soya Strait", {45.75, 142.00}, 55},
      {"石狩湾", "Ishikari Bay", {43.45, 141.00}, 60},
      {"内浦湾", "Uchiura Bay", {42.30, 140.60}, 45},
      {"津軽海峡", "Tsugaru Strait", {41.40, 140.40}, 60},
      {"津軽海峡", "Tsugaru Strait", {41.65, 140.95}, 42},
      {"陸奥湾", "Mutsu Bay", {41.10, 140.90}, 40},
      {"根室海峡", "Nemuro Strait", {43.80, 145.30}, 50},
      {"根室湾", "Nemuro Bay", {43.42, 145.35}, 40},
      {"仙台湾", "Sendai Bay", {38.10, 141.25}, 55},
      {"鹿島灘", "Kashima-nada", {36.30, 140.90}, 45},
      {"東京湾", "Tokyo Bay", {35.45, 139.82}, 45},
      {"相模湾", "Sagami Bay", {35.12, 139.35}, 45},
      {"駿河湾", "Suruga Bay", {34.85, 138.58}, 45},
      {"遠州灘", "Enshu-nada", {34.40, 137.70}, 60},
      {"伊勢湾", "Ise Bay", {34.75, 136.75}, 48},
      {"三河湾", "Mikawa Bay", {34.75, 137.10}, 25},
      {"熊野灘", "Kumano-nada", {33.95, 136.50}, 55},
      {"富山湾", "Toyama Bay", {36.95, 137.25}, 55},
      {"若狭湾", "Wakasa Bay", {35.75, 135.75}, 55},
      {"大阪湾", "Osaka Bay", {34.53, 135.23}, 38},
      {"紀伊水道", "Kii Channel", {33.85, 134.85}, 60},
      {"土佐湾", "Tosa Bay", {33.25, 133.60}, 70},
      {"豊後水道", "Bungo Channel", {32.95, 132.15}, 62},
      {"日向灘", "Hyuga-nada", {32.10, 131.85}, 70},
      {"対馬海峡", "Tsushima Strait", {34.10, 129.40}, 60},
      {"玄界灘", "Genkai-nada", {33.85, 130.20}, 60},
      {"響灘", "Hibiki-nada", {34.00, 130.70}, 30},
      {"有明海", "Ariake Sea", {32.95, 130.30}, 45},
      {"八代海", "Yatsushiro Sea", {32.35, 130.45}, 35},
      {"鹿児島湾", "Kagoshima Bay", {31.40, 130.66}, 45},
  };
  const auto outwards = [&](const Sea& sea) {
    return glm::length(water - FromPlace(sea.middle)) / sea.reach;
  };
  return *std::ranges::min_element(kSeas, {}, outwards);
}

}  // namespace town
