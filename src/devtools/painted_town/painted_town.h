#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/camera.h"
#include "field/blocks/city_block.h"
#include "field/world/map.h"
#include "masterdata/store/database.h"
#include "masterdata/store/folder_source.h"

namespace devtools {

// The local server's town with every block painted, under a moving camera. Benches and exports of the map
// share it. They provide the engine and, if anything is to be drawn, a renderer.
class PaintedTown {
 public:
  // The position of the camera.
  struct View {
    const char* name;
    float distance, pitch;
    bool props;  // trees and other props, which the map shows only near the ground
  };
  static constexpr View kViews[] = {
      {"street", 140, 19, true},  // the view of a walking player
      {"near", 780, 50, false},   // a view of some streets
      {"far", 1600, 90, false},   // the view in which sections replace blocks
  };

  explicit PaintedTown(const View& view);
  ~PaintedTown();
  PaintedTown(const PaintedTown&) = delete;
  PaintedTown& operator=(const PaintedTown&) = delete;

  // Moves the camera by one frame, and updates the blocks as the game does.
  void Advance();
  // Builds all props immediately, without drawing. Otherwise, they are built over many frames.
  void FinishProps();
  bool isBuilding() const;

  // The part of a block that is in one tile.
  struct Piece {
    std::shared_ptr<const tiles::TileBlock> shape;
    glm::ivec3 tile;
    const field::CityBlockBuilder* builder;
    int pattern;  // pattern of the ground
  };
  std::vector<Piece> InSight() const;

 private:
  void AddTile(const glm::ivec3& coord, std::shared_ptr<const tiles::TileData> tile);
  void Paint();

  const View view_;
  masterdata::FolderSource files_{MASTERDATA_FOLDER};
  masterdata::Database tables_{{files_, files_, nullptr}};
  field::Map map_;
  engine::Object& root_ = engine::Object::Create("town");  // the parent of everything that uses the map
  engine::Camera* camera_;
  std::map<std::string, std::unique_ptr<field::CityBlock>> blocks_;
  std::vector<Piece> pieces_;
  int frame_ = 0;
};

// Converts the pieces to a GeoJSON collection of polygons, each with its block's id and colours ("fill",
// "stroke").
std::string ToGeoJson(const std::vector<PaintedTown::Piece>& pieces);

}  // namespace devtools
