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

// The local server's town with every block painted, under a camera that moves over it. What measurements and
// exports of the map share; they bring the engine and, if they want to see it, a renderer.
class PaintedTown {
 public:
  // How the camera stands, and how many tiles there are to each side of the middle one.
  struct View {
    const char* name;
    float distance, pitch;
    int reach;
    bool props;  // trees and the like, which the map shows only close to the ground
  };
  static constexpr View kViews[] = {
      {"street", 140, 30, 1, true},  // as the player walks
      {"near", 780, 50, 2, false},   // some streets
      {"far", 1600, 90, 2, false},   // where sections take over
  };

  explicit PaintedTown(const View& view);
  ~PaintedTown();
  PaintedTown(const PaintedTown&) = delete;
  PaintedTown& operator=(const PaintedTown&) = delete;

  // One frame of the camera's way, and of what the game does with its blocks in each.
  void Advance();
  // Props are built in turn, over many frames. Here without drawing any.
  void FinishProps();
  bool isBuilding() const;

  // What one tile holds of a block.
  struct Piece {
    std::shared_ptr<const tiles::TileBlock> shape;
    glm::ivec3 tile;
    const field::CityBlockBuilder* builder;
    int pattern;  // of its ground
  };
  std::vector<Piece> InSight() const;

 private:
  void AddTile(const glm::ivec3& coord, std::shared_ptr<const tiles::TileData> tile);
  void Paint();

  const View view_;
  masterdata::FolderSource files_{MASTERDATA_FOLDER};
  masterdata::Database tables_{{files_, files_, nullptr}};
  field::Map map_;
  engine::Object& root_ = engine::Object::Create("town");  // of all that looks things up in the map
  engine::Camera* camera_;
  std::map<std::string, std::unique_ptr<field::CityBlock>> blocks_;
  std::vector<Piece> pieces_;
  int frame_ = 0;
};

// The pieces as a GeoJSON collection of polygons, each with its block's id and colours ("fill", "stroke").
std::string ToGeoJson(const std::vector<PaintedTown::Piece>& pieces);

}  // namespace devtools
