#include "field/regions/region_kind.h"

namespace field {

using VisualLevel = ZoomLevelObserver::VisualLevel;

const std::array<RegionKind, 4> kRegionKinds{{
    {"Sections", 2, tiles::TileLayer::Sections, VisualLevel::Sections, 15, kSectionColors, 5, 64, 2, true,
     true},
    {"Municipalities", 3, tiles::TileLayer::Municipalities, VisualLevel::Municipalities, 14,
     kMunicipalityColors, 30, 16, 1, false, false},
    {"Prefectures", 4, tiles::TileLayer::Prefectures, VisualLevel::Prefectures, 10, kPrefectureColors, 250, 4,
     1, false, false},
    {"Countries", 5, tiles::TileLayer::Countries, VisualLevel::Countries, 8, kCountryColors, 1600, 1, 0,
     false, false},
}};

}  // namespace field
