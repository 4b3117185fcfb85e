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

// Adds the shader of the pictures. Called once, after the renderer has been created.
void AddPoiShader(engine::Renderer& renderer);

// Shows points of interest near the ground: a small picture on the map, with a name beside it.
class PoiManager : public engine::Component {
 public:
  PoiManager(const Map& map, const masterdata::Database& tables) : map_(map), tables_(tables) {}

  // Adds the places of a tile. Places at the same location share the picture and the name of the first one,
  // until the last of them is removed.
  void Create(const tiles::TileData& tile, const glm::ivec3& tileCoord);
  void Destroy(const glm::ivec3& tileCoord);
  void SetNamesVisible(bool value) { namesVisible_ = value; }

  // Returns the opacity of a picture: 1 when it is near, falling to 0 at the end of its reach.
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
    bool isThing = false;            // whether a thing stands there, which has an icon of its own
    engine::Values values;           // shader values of the picture
    engine::Ref<engine::Rect> name;  // null for a place without a name
    bool nameShown = false;
  };

  void AddName(Poi& poi, const std::string& name);
  void UpdateNames();
  void Draw(std::vector<engine::DrawItem>& items);

  const Map& map_;
  const masterdata::Database& tables_;
  std::map<Id, Poi> places_;
  std::map<std::string, std::vector<Id>> tiles_;  // keyed by tile id
  std::shared_ptr<engine::Material> material_;    // null until the pictures are loaded
  engine::Ref<engine::Canvas> names_;             // contains all names
  std::vector<LabelBox> boxes_;                   // kept to avoid allocations
  std::vector<Poi*> boxed_;
  std::shared_ptr<void> drawing_;
  bool namesVisible_ = true;
  glm::vec3 closeUp_{0};  // middle of a close-up; pictures within clearRadius_ are hidden
  float clearRadius_ = 0;
};

}  // namespace field
