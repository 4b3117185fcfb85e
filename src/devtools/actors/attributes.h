#pragma once

#include <map>

namespace devtools {

// The kinds of harm that an actor can do or resist.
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

// A set of attributes with one bit for each.
using AttributeFlags = unsigned;
template <class... Types>
constexpr AttributeFlags FlagsOf(Types... types) {
  return (... | (1u << static_cast<int>(types)));
}
inline constexpr AttributeFlags kAllAttributes = (1u << kAttributeTypes) - 1;

// Bonuses and penalties on a value of an actor, each for some attributes.
class AttributeBuffer {
 public:
  // Returns an id for Remove.
  int Add(AttributeFlags flags, int value, float coefficient);
  bool Remove(int id) { return entries_.erase(id) > 0; }

  // The sums of all entries that apply to one of the attributes.
  int GetValue(AttributeFlags asked) const;
  float GetCoefficient(AttributeFlags asked) const;  // 1 without entries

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
