#include "field/regions/region_kind.h"

namespace App::Field::Maps {

using VisualLevel = ZoomLevelObserver::VisualLevel;

const std::array<RegionKind, 4> kRegionKinds{{
    {"Sections", 2, TileLayer::Sections, VisualLevel::Sections, 15, kSectionColors, 5, 64, 2, true, true},
    {"Municipalities", 3, TileLayer::Municipalities, VisualLevel::Municipalities, 14, kMunicipalityColors, 30,
     16, 1, false, false},
    {"Prefectures", 4, TileLayer::Prefectures, VisualLevel::Prefectures, 10, kPrefectureColors, 250, 4, 1,
     false, false},
    {"Countries", 5, TileLayer::Countries, VisualLevel::Countries, 8, kCountryColors, 1600, 1, 0, false,
     false},
}};

}  // namespace App::Field::Maps
