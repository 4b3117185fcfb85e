#include "devtools/actors/attributes.h"

namespace devtools {

int AttributeBuffer::Add(AttributeFlags flags, int value, float coefficient) {
  m_WorkDictionary[++m_IdCounter] = {flags, value, coefficient};
  return m_IdCounter;
}

int AttributeBuffer::GetValue(AttributeFlags asked) const {
  int sum = 0;
  for (const auto& [id, work] : m_WorkDictionary) {
    if ((work.flags & asked) != 0) sum += work.value;
  }
  return sum;
}

float AttributeBuffer::GetCoefficient(AttributeFlags asked) const {
  float sum = 1;
  for (const auto& [id, work] : m_WorkDictionary) {
    if ((work.flags & asked) != 0) sum += work.coefficient;
  }
  return sum;
}

}  // namespace devtools
