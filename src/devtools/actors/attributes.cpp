#include "devtools/actors/attributes.h"

namespace devtools {

int AttributeBuffer::Add(AttributeFlags flags, int value, float coefficient) {
  entries_[++idCounter_] = {flags, value, coefficient};
  return idCounter_;
}

int AttributeBuffer::GetValue(AttributeFlags asked) const {
  int sum = 0;
  for (const auto& [id, work] : entries_) {
    if ((work.flags & asked) != 0) sum += work.value;
  }
  return sum;
}

float AttributeBuffer::GetCoefficient(AttributeFlags asked) const {
  float sum = 1;
  for (const auto& [id, work] : entries_) {
    if ((work.flags & asked) != 0) sum += work.coefficient;
  }
  return sum;
}

}  // namespace devtools
