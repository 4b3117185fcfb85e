#pragma once

#include <array>
#include <vector>

#include "engine/scene/object.h"
#include "field/labels/label_layout.h"

namespace field {

// What stands on the screen over the map, in pixels: one list for all who write there. Each keeps clear of
// those before it, and tells in every frame what it shows.
class TakenPlaces : public engine::Component {
 public:
  enum Writer { Controls, Icons, NamesOfThings, NamesOfRegions, NamesOfPlaces, Count };

  void Set(Writer writer, std::vector<LabelBox> places) { places_[writer] = std::move(places); }
  void Add(Writer writer, const LabelBox& place) { places_[writer].push_back(place); }
  // What the writers from `first` on have taken before this one. A unit has so many pixels.
  std::vector<LabelBox> Before(Writer writer, float unit = 1, Writer first = Icons) const;
  // Shows the labels for which there is room, and takes their places.
  void Arrange(Writer writer, std::vector<LabelBox>& labels, float unit = 1);

 private:
  std::array<std::vector<LabelBox>, Count> places_;
};

}  // namespace field
