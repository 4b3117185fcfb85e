#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/canvas/event_system.h"
#include "engine/canvas/names.h"
#include "engine/geo/geo_point.h"
#include "field/labels/label_layout.h"
#include "field/labels/label_manager.h"
#include "tiles/tile_data.h"
#include "tiles/tile_map.h"

namespace state {
class Game;
}

namespace field {

// The plain name of a large town beside a dot, or of a quarter in its middle.
class TownName : public engine::Component, public IBlock {
 public:
  static void Build(engine::Object& object);

  void Initialize(const tiles::Place& town);
  const tiles::Place& town() const { return town_; }
  void SetColours(const glm::vec4& letters, const glm::vec4& rim);
  void SetDot(bool shown);  // none where the map itself has a mark
  float toPainted = 0;      // the nearest place where something is painted, in units of the world

  // The label's box in units of the canvas; the position is that of the dot.
  LabelBox BoxAt(glm::vec2 position) const;
  void SetPosition(glm::vec2 position);
  void SetShown(bool shown) { isShown_ = shown; }
  std::optional<engine::Hit> HitAt(glm::vec2) const { return std::nullopt; }  // the map gets the tap

  void Activate() override { object().SetActive(true); }
  void Deactivate() override { object().SetActive(false); }
  void OnLateUpdate() override;

 private:
  engine::Ref<engine::CanvasGroup> group_;
  engine::Ref<engine::Image> dot_;
  engine::Ref<engine::Text> text_;
  tiles::Place town_;
  bool isShown_ = false;
};

// Names of large towns over the country and its prefectures, and of quarters over their town, wherever the
// regions' own names leave room. What is painted comes first, then the larger town. Tiles tell where towns
// lie; the farther the view, the larger a town must be.
class TownNames : public LabelManager<TownNames, TownName> {
 public:
  static constexpr int kCanvasOrder = -11, kCastOrder = 6;
  static constexpr int kLargestTown = 8;  // the type of that place; each smaller one has the next

  TownNames(const Map& map, const state::Game& game) : LabelManager(map), game_(game) {}

  void OnStart() override;
  void OnLateUpdate() override;

 protected:
  int GetParkedCapacity() const override { return 64; }
  std::string GetName() const override { return "TownName"; }

 private:
  static constexpr int kQuarter = 0;  // a type that no tile has for a place

  void MeasurePainted();
  void FollowQuarters(bool shown);

  const state::Game& game_;
  int measured_ = -1;                               // the version of what is painted
  tiles::TileMap<std::vector<std::string>> tiles_;  // the towns that each tells of
  std::map<std::string, int> towns_;                // how many tiles tell of each
  std::set<std::string> quarters_;                  // that have a label
  std::vector<LabelBox> boxes_;                     // kept for their memory
  std::vector<TownName*> labels_;
};

}  // namespace field
