#pragma once

#include <cstdint>
#include <string>

namespace masterdata {
struct Skin;
}

namespace state {

// An appearance of the player's character, with its name in the player's language. Equal if the ids are
// equal.
struct SkinWork {
  SkinWork(const masterdata::Skin& skin, bool isNew);
  bool operator==(const SkinWork& other) const { return skinId == other.skinId; }

  std::int32_t skinId, sortNum, prefabId, bodyGroupId, colorGroupId;
  bool isInitial;  // offered when the player is created
  bool isNew;
  std::string skinIdStr, name;
  std::string skinColorTextureName, skinTextureName;
  std::string fieldBgmId = "BGM_FIELD_01";
};

}  // namespace state

template <>
struct std::hash<state::SkinWork> {
  std::size_t operator()(const state::SkinWork& skin) const noexcept { return skin.skinId; }
};
