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

// The plain name of a place: that of a town beside its dot, any other in the middle of what it names.
class PlaceName : public engine::Component, public IBlock {
 public:
  static void Build(engine::Object& object);

  void Initialize(const tiles::Place& place);
  void MoveTo(const tiles::Place& other) { place_.point = other.point, place_.room = other.room; }
  const tiles::Place& place() const { return place_; }
  void SetColours(const glm::vec4& letters, const glm::vec4& rim);
  void SetDot(bool shown);  // none where the map itself has a mark
  float toPainted =
      std::numeric_limits<float>::infinity();  // the nearest painted place, in units of the world
  std::uint64_t frame = 0;                     // in which it was wanted last

  // The label's box in units of the canvas, for a place at this position. A town's may as well stand on the
  // other side of the dot.
  LabelBox BoxAt(glm::vec2 position) const;
  // Moves it there, and shows it or not. On the way to the other side it disappears.
  void Show(const LabelBox& box, glm::vec2 position);
  void Hide() { isShown_ = false; }
  bool isGone() const;
  std::optional<engine::Hit> HitAt(glm::vec2) const { return std::nullopt; }  // the map gets the tap

  void Activate() override { object().SetActive(true); }
  void Deactivate() override { object().SetActive(false); }
  void OnLateUpdate() override;

 private:
  engine::Ref<engine::CanvasGroup> group_;
  engine::Ref<engine::Image> dot_;
  engine::Ref<engine::Text> text_;
  tiles::Place place_;
  float side_ = 0;  // of the dot: 1 is the right one
  bool isShown_ = false;
};

// The names of places from afar, wherever those of the regions leave room: towns over the country and its
// prefectures, quarters over their town, and lakes and seas, each once in the picture. What is painted comes
// first, then the larger town. Tiles tell where towns and water lie; the farther the view, the larger a town
// must be.
class PlaceNames : public LabelManager<PlaceNames, PlaceName> {
 public:
  static constexpr int kCanvasOrder = -11, kCastOrder = 6;
  // The types of such places. Each large town has its own, the largest the first; all others share one.
  static constexpr int kWater = 7, kLargestTown = 8, kSmallTown = 100;

  PlaceNames(const Map& map, const state::Game& game) : LabelManager(map), game_(game) {}

  void OnStart() override;
  void OnLateUpdate() override;

 protected:
  int GetParkedCapacity() const override { return 64; }
  std::string GetName() const override { return "PlaceName"; }

 private:
  static constexpr int kQuarter = 0;  // a type that no tile has for a place

  struct View;
  // There are thousands of places: every few frames, those to be named are looked up.
  static constexpr int kFramesApart = 4;

  // Has a label for it, which stays as long as each search finds it.
  PlaceName& Want(const tiles::Place& place);
  void WantTowns(const View& view);
  void WantQuarters(const View& view);
  void WantWater(const View& view);
  void Colour();
  void Arrange(const View& view);
  void MeasurePainted(PlaceName& town) const;

  const state::Game& game_;
  int measured_ = -1;                                // the version of what is painted
  tiles::TileMap<std::vector<tiles::Place>> tiles_;  // what each tells of
  std::vector<LabelBox> boxes_;                      // of the last frame
  std::vector<PlaceName*> labels_;
  std::vector<glm::vec2> positions_;
};

}  // namespace field
