#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/canvas/names.h"
#include "engine/render/material.h"
#include "engine/scene/object.h"
#include "field/labels/label_layout.h"
#include "masterdata/tables/places.h"
#include "tiles/tile_data.h"

namespace engine {
class Renderer;
}

namespace masterdata {
class Database;
}

namespace field {

struct Map;

// The shader of the pictures; once, after the renderer was made.
void AddPoiShader(engine::Renderer& renderer);

// Points of interest near the ground: a small picture on the map, and a name at it.
class PoiManager : public engine::Component {
 public:
  PoiManager(const Map& map, const masterdata::Database& tables) : map_(map), tables_(tables) {}

  // The places of one tile. Those that stand at one location share what the first one shows, until the last
  // of them has gone.
  void Create(const tiles::TileData& tile, const glm::ivec3& tileCoord);
  void Destroy(const glm::ivec3& tileCoord);
  void SetVisible(bool value) { visible_ = value; }

  // 1 for a near picture, falling to 0 at the end of its reach.
  static float CalculateAlpha(float distance);

  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override { drawing_.reset(); }
  void OnLateUpdate() override;

 private:
  using Id = std::pair<double, double>;  // latitude and longitude
  struct Poi {
    engine::GeoPoint location;
    int tileCount = 0;
    masterdata::BlockPoi look;
    engine::Values values;           // of the picture
    engine::Ref<engine::Rect> name;  // none for a place without a name
    bool nameShown = false;
  };

  void AddName(Poi& poi, const std::string& name);
  void UpdateNames();
  void Draw(std::vector<engine::DrawItem>& items);

  const Map& map_;
  const masterdata::Database& tables_;
  std::map<Id, Poi> places_;
  std::map<std::string, std::vector<Id>> tiles_;  // by tile id
  std::shared_ptr<engine::Material> material_;    // none until the pictures are there
  engine::Ref<engine::Canvas> names_;             // with all names
  std::vector<LabelBox> boxes_;                   // kept for their memory
  std::vector<Poi*> boxed_;
  std::shared_ptr<void> drawing_;
  bool visible_ = true;
  glm::vec3 closeUp_{0};  // something is shown close up there, and needs so much room
  float clearRadius_ = 0;
};

}  // namespace field
