#include <gtest/gtest.h>

#include "masterdata/store/database.h"
#include "masterdata/store/folder_source.h"
#include "masterdata/tables/blocks.h"
#include "tiles/boundary.h"

namespace {

using engine::GeoPoint;

TEST(Japan, HasItsRealCoasts) {
  masterdata::FolderSource files(MASTERDATA_FOLDER);
  masterdata::Database tables{{files, files, nullptr}};
  tables.LoadMasterData();
  std::vector<GeoPoint> outline;
  for (const auto& corner : tables.blockJapanBoundaryDictionary())
    outline.push_back({corner.lat, corner.lng});
  const tiles::Boundary japan(outline);
  const struct {
    const char* name;
    GeoPoint place;
    bool isInside;
  } cases[] = {{"where the game begins", {34.5960, 133.7716}, true},
               {"Tokyo Station", {35.6812, 139.7671}, true},
               {"Cape Soya", {45.520, 141.936}, true},
               {"Yonaguni", {24.46, 122.99}, true},
               {"Chichijima", {27.08, 142.21}, true},
               {"Tokyo Bay", {35.55, 139.88}, false},
               {"between Shikoku and Kyushu", {33.2, 132.2}, false},
               {"Seoul", {37.5665, 126.978}, false}};
  for (const auto& c : cases) EXPECT_EQ(japan.Contains(c.place), c.isInside) << c.name;
  for (int i = 0; i < 20; ++i) EXPECT_TRUE(japan.Contains(japan.Random().value()));
}

}  // namespace
