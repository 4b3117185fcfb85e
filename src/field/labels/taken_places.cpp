#include "field/labels/taken_places.h"

#include <algorithm>
#include <iterator>

namespace field {

std::vector<LabelBox> TakenPlaces::Before(Writer writer, float unit, Writer first) const {
  std::vector<LabelBox> taken;
  for (int earlier = first; earlier < writer; ++earlier) {
    for (const LabelBox& place : places_[earlier])
      taken.push_back({.centre = place.centre / unit, .size = place.size / unit, .words = place.words});
  }
  return taken;
}

void TakenPlaces::Arrange(Writer writer, std::vector<LabelBox>& labels, float unit) {
  const std::vector<LabelBox> taken = Before(writer, unit, Controls);
  field::Arrange(labels, taken);
  std::vector<LabelBox> shown;
  for (LabelBox& label : labels) {
    if (label.shown)
      shown.push_back({.centre = label.centre * unit, .size = label.size * unit, .words = label.words});
  }
  Set(writer, std::move(shown));
}

}  // namespace field
