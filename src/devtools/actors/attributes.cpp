#include "devtools/actors/attributes.h"

namespace devtools {

int AttributeBuffer::Add(AttributeFlags flags, int value, float coefficient) {
  entries_[++idCounter_] = {flags, value, coefficient};
  return idCounter_;
}

int AttributeBuffer::GetValue(AttributeFlags asked) const {
  int sum = 0;
  for (const auto& [id, entry] : entries_) {
    if ((entry.flags & asked) != 0) sum += entry.value;
  }
  return sum;
}

float AttributeBuffer::GetCoefficient(AttributeFlags asked) const {
  float sum = 1;
  for (const auto& [id, entry] : entries_) {
    if ((entry.flags & asked) != 0) sum += entry.coefficient;
  }
  return sum;
}

}  // namespace devtools
