/*
 * Gives the attributes in two forms, as a plain number for one attribute and as a bit for sets of
 * them, along with slot counts and a display order. The two enums must keep the same order.
 */
#pragma once

#include <array>
#include <cstdint>

// Kinds of attack and defence, and how many slots things have.
namespace state {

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
  Wind
};

// Each bit is 1 shifted by the AttributeType of the same name: Slash is 2 there and 1 << 2 = 4
// here. All is 4096 - 1, the twelve bits together.
enum class AttributeFlag : std::int32_t {
  Unattribute = 1,
  Beat = 2,
  Slash = 4,
  Explosion = 8,
  Pierce = 16,
  Fire = 32,
  Cold = 64,
  Thunder = 128,
  Dark = 256,
  Light = 512,
  Soil = 1024,
  Wind = 2048,
  All = 4095
};
constexpr AttributeFlag operator|(AttributeFlag a, AttributeFlag b) {
  return static_cast<AttributeFlag>(static_cast<std::int32_t>(a) | static_cast<std::int32_t>(b));
}
// True if at least one asked bit is set, not only if all are: Fire against Fire | Cold gives true.
constexpr bool HasFlag(AttributeFlag entry, AttributeFlag asked) {
  return (static_cast<std::int32_t>(entry) & static_cast<std::int32_t>(asked)) != 0;
}

struct Constants {
  static constexpr int PlayerWeaponOrbSlotCount = 3, PlayerShieldOrbSlotCount = 3,
                       PlayerAccessorySlotCount = 3, PlayerPocketSlotCount = 5;
  static constexpr int ItemAttributeSlot0 = 0, ItemAttributeSlot1 = 1, ItemAttributeSlot2 = 2,
                       ItemAttributeSlotCount = 3, EfficacySlotCount = 4;
  // Counts Unattribute, which the order below leaves out.
  static constexpr int AttributeTypeLength = 12;
  // The order in which lists show them.
  static constexpr std::array AttributeTypeWeakPointOrderArray = {
      AttributeType::Slash,     AttributeType::Pierce,  AttributeType::Beat, AttributeType::Fire,
      AttributeType::Cold,      AttributeType::Thunder, AttributeType::Soil, AttributeType::Wind,
      AttributeType::Explosion, AttributeType::Dark,    AttributeType::Light};
};

}  // namespace state
