#pragma once

#include <array>
#include <vector>

#include "engine/scene/object.h"
#include "field/labels/label_layout.h"

namespace field {

// Keeps the boxes of everything that is shown on the screen over the map, in pixels. Each writer reports its
// boxes in every frame, and keeps clear of the boxes of the writers before it.
class TakenPlaces : public engine::Component {
 public:
  enum Writer { Controls, Figure, Icons, NamesOfThings, Walk, NamesOfRegions, NamesOfPlaces, Count };

  void Set(Writer writer, std::vector<LabelBox> places) { places_[writer] = std::move(places); }
  void Add(Writer writer, const LabelBox& place) { places_[writer].push_back(place); }
  // Returns the boxes of the writers from `first` up to the one before `writer`, in units of `unit` pixels.
  std::vector<LabelBox> Before(Writer writer, float unit = 1, Writer first = Icons) const;
  // Decides which labels have room, and reserves their boxes.
  void Arrange(Writer writer, std::vector<LabelBox>& labels, float unit = 1);

 private:
  std::array<std::vector<LabelBox>, Count> places_;
};

}  // namespace field
