#include "field/regions/region_kind.h"

namespace field {

using VisualLevel = ZoomLevelObserver::VisualLevel;

const std::array<RegionKind, 4> kRegionKinds{{
    {"Sections", 2, tiles::TileLayer::Sections, VisualLevel::Sections, 15, kSectionColors, 5, 0, 0, 64, 2,
     true, false, true},
    {"Municipalities", 3, tiles::TileLayer::Municipalities, VisualLevel::Municipalities, 14, kRegionColors,
     30, 2, .5f, 16, 1, false, true, false},
    {"Prefectures", 4, tiles::TileLayer::Prefectures, VisualLevel::Prefectures, 10, kRegionColors, 250, 2,
     .8f, 4, 1, false, true, false},
    {"Countries", 5, tiles::TileLayer::Countries, VisualLevel::Countries, 8, kRegionColors, 1600, 1, 1, 1, 0,
     false, true, false},
}};

}  // namespace field
