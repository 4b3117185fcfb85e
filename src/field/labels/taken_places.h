#pragma once

#include <array>
#include <vector>

#include "field/labels/label_layout.h"
#include "framework/objects/singleton.h"

namespace field {

// What stands on the screen over the map, in pixels: one list for all who write there. Each keeps clear of
// those before it, and tells in every frame what it shows.
class TakenPlaces : public framework::SingletonBehaviour<TakenPlaces> {
 public:
  enum Writer { Icons, NamesOfThings, NamesOfRegions, NamesOfPlaces, Count };

  static void Set(Writer writer, std::vector<LabelBox> places);
  // What those before it have taken; nothing where there is no list. A unit has so many pixels.
  static std::vector<LabelBox> Before(Writer writer, float unit = 1);
  // Shows the labels for which there is room, and takes their places.
  static void Arrange(Writer writer, std::vector<LabelBox>& labels, float unit = 1);

 private:
  std::array<std::vector<LabelBox>, Count> m_Places;
};

}  // namespace field
