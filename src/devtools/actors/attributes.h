#pragma once

#include <map>

namespace devtools {

// What a hit can be of.
enum class AttributeType {
  Unattribute,
  Beat,
  Slash,
  Explosion,
  Pierce,
  Fire,
  Cold,
  Thunder,
  Dark,
  Light,
  Soil,
  Wind,
};
inline constexpr int kAttributeTypes = 12;

// Several attributes, a bit each.
using AttributeFlags = unsigned;
template <class... Types>
constexpr AttributeFlags FlagsOf(Types... types) {
  return (... | (1u << static_cast<int>(types)));
}
inline constexpr AttributeFlags kAllAttributes = (1u << kAttributeTypes) - 1;

// What raises or lowers a value of an actor, each for some attributes.
class AttributeBuffer {
 public:
  // Gives the id by which Remove takes it away again.
  int Add(AttributeFlags flags, int value, float coefficient);
  bool Remove(int id) { return entries_.erase(id) > 0; }

  // The sums of all that count for one of the attributes.
  int GetValue(AttributeFlags asked) const;
  float GetCoefficient(AttributeFlags asked) const;  // 1 without any

 private:
  struct Entry {
    AttributeFlags flags;
    int value;
    float coefficient;
  };
  int idCounter_ = 0;
  std::map<int, Entry> entries_;
};

}  // namespace devtools
