#include "field/labels/taken_places.h"

#include <algorithm>
#include <iterator>

namespace field {

std::vector<LabelBox> TakenPlaces::Before(Writer writer, float unit, Writer first) const {
  std::vector<LabelBox> taken;
  for (int earlier = first; earlier < writer; ++earlier) {
    for (const LabelBox& place : m_Places[earlier]) taken.push_back({place.centre / unit, place.size / unit});
  }
  return taken;
}

void TakenPlaces::Arrange(Writer writer, std::vector<LabelBox>& labels, float unit) {
  field::Arrange(labels, Before(writer, unit, Controls));
  std::vector<LabelBox> shown;
  for (const LabelBox& label : labels) {
    if (label.shown) shown.push_back({label.centre * unit, label.size * unit});
  }
  Set(writer, std::move(shown));
}

}  // namespace field
