#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <vector>

#include "engine/canvas/event_system.h"
#include "engine/canvas/names.h"
#include "field/labels/label_layout.h"
#include "field/labels/label_manager.h"
#include "tiles/tile_data.h"
#include "tiles/tile_map.h"

namespace state {
class Game;
}

namespace field {

// The plain name of a place. The name of a town is beside its dot, any other in the middle of its area.
class PlaceName : public engine::Component, public IBlock {
 public:
  static void Build(engine::Object& object);

  void Initialize(const tiles::Place& place);
  void MoveTo(const tiles::Place& other) { place_.point = other.point, place_.room = other.room; }
  const tiles::Place& place() const { return place_; }
  void SetColours(const glm::vec4& letters, const glm::vec4& rim);
  void SetDot(bool shown);  // false if the map itself has a mark there
  float toPainted =
      std::numeric_limits<float>::infinity();  // distance to the nearest painted place, in units of the world
  std::uint64_t frame = 0;                     // the last frame in which the label was requested

  // Returns the label's box in units of the canvas, for a place at this position. The name of a town may also
  // be on the other side of its dot.
  LabelBox BoxAt(glm::vec2 position) const;
  // Moves the label and shows or hides it. It fades out before it changes to the other side of its dot.
  void Show(const LabelBox& box, glm::vec2 position);
  void Vanish();  // hides the label without fading
  bool isGone() const;
  std::optional<engine::Hit> HitAt(glm::vec2) const { return std::nullopt; }  // the map gets taps on names

  void Activate() override { object().SetActive(true); }
  void Deactivate() override { object().SetActive(false); }
  void OnLateUpdate() override;

 private:
  engine::Ref<engine::CanvasGroup> group_;
  engine::Ref<engine::Image> dot_;
  engine::Ref<engine::Text> text_;
  tiles::Place place_;
  float side_ = 0;  // side of the dot: 1 right, -1 left, 0 no dot
  bool isShown_ = false;
};

// Shows the names of places in distant views, where the labels of regions leave room: towns over the country
// and its prefectures, quarters over their town, and lakes and seas, each once in the picture. Painted places
// come first, then larger towns. The more distant the view, the larger a town must be. The positions come
// from the tiles.
class PlaceNames : public LabelManager<PlaceNames, PlaceName> {
 public:
  static constexpr int kCanvasOrder = -11, kCastOrder = 6;
  // The types of places in tiles. Each large town has its own type, beginning with the largest; all small
  // towns share one.
  static constexpr int kWater = 7, kLargestTown = 8, kSmallTown = 100;

  PlaceNames(const Map& map, const state::Game& game) : LabelManager(map), game_(game) {}

  void OnStart() override;
  void OnLateUpdate() override;

 protected:
  int GetParkedCapacity() const override { return 64; }
  std::string GetName() const override { return "PlaceName"; }

 private:
  static constexpr int kQuarter = 0;  // type of quarters, which doesn't occur in tiles

  struct View;
  // There are thousands of places, so those with a name are selected only every few frames.
  static constexpr int kFramesApart = 4;

  // Returns the label of a place, and creates it if needed. It exists as long as each selection requests it.
  PlaceName& Want(const tiles::Place& place);
  void WantTowns(const View& view);
  void WantQuarters(const View& view);
  void WantWater(const View& view);
  void Colour();
  void Arrange(const View& view);
  void MeasurePainted(PlaceName& town) const;

  const state::Game& game_;
  int measured_ = -1;                                // version of the painted areas at the last measurement
  tiles::TileMap<std::vector<tiles::Place>> tiles_;  // the places of each tile
  std::vector<LabelBox> boxes_;                      // boxes of the labels in the last frame
  std::vector<PlaceName*> labels_;
  std::vector<glm::vec2> positions_;
};

}  // namespace field
