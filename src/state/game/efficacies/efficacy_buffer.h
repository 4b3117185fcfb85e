#pragma once

#include <cstdint>
#include <map>

#include "state/game/items/attributes.h"

namespace state {

// What raises or lowers an actor's values, each for some flags: added up for the flags that are asked for.
// HasFlag(entry's flag, asked flag) tells whether an entry counts.
template <class Flag>
class EfficacyBuffer {
 public:
  // The id takes the entry away again.
  std::int32_t Add(Flag flag, std::int32_t value, float coefficient) {
    m_WorkDictionary[++m_IdCounter] = {flag, value, coefficient};
    return m_IdCounter;
  }
  bool Remove(std::int32_t id) { return m_WorkDictionary.erase(id) > 0; }
  void Clear() { m_WorkDictionary.clear(); }

  std::int32_t GetValue(Flag flag) const { return Sum(flag, &Work::value); }
  float GetCoefficient(Flag flag) const { return 1 + Sum(flag, &Work::coefficient); }

 private:
  struct Work {
    Flag flag;
    std::int32_t value;
    float coefficient;
  };
  template <class Number>
  Number Sum(Flag flag, Number Work::*part) const {
    Number sum = 0;
    for (const auto& [id, work] : m_WorkDictionary) {
      if (HasFlag(work.flag, flag)) sum += work.*part;
    }
    return sum;
  }

  std::int32_t m_IdCounter = 0;
  std::map<std::int32_t, Work> m_WorkDictionary;
};

using AttributeBuffer = EfficacyBuffer<AttributeFlag>;

struct ParameterWork {
  std::int32_t value = 0;
  float coefficient = 0;
};
struct ShieldPair {
  float rate = 0, duration = 0;
};

}  // namespace state
