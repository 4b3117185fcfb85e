#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>

#include "masterdata/tables/items.h"

namespace masterdata {
class Database;
}

namespace state {

// An item as the player sees it: its master data with texts in the player's language, and how many the player
// has. Two objects are equal if they are the same item, even if their numbers differ.
struct ItemWork {
  ItemWork() = default;
  ItemWork(const masterdata::Database& tables, const masterdata::ItemData& item,
           const masterdata::ItemType& type, std::int32_t bagCount, bool isNew);
  virtual ~ItemWork() = default;

  bool isFull() const { return bagCount >= limitCount; }
  bool operator==(const ItemWork& other) const { return itemId == other.itemId; }

  std::int32_t bagCount = 0;
  bool isNew = false;

  std::int32_t itemId = 0;
  std::string name, description;
  std::string parameter;                         // short line below the icon
  std::string textureName, detailedTextureName;  // icon and picture; empty: none
  masterdata::IconType iconType = masterdata::IconType::None;
  masterdata::ItemKind1 kind1 = masterdata::ItemKind1::None;
  masterdata::ItemKind2 kind2 = masterdata::ItemKind2::None;
  std::int32_t rarity = 0, orbSlot = 0;
  std::int32_t limitCount = 0;  // most that a player may hold
  std::int32_t menuPurchasePrice = 0, placePurchasePrice = 0, salePrice = 0;
  std::int32_t efficacyGroupId = 0;  // group of the item's effects; 0: none
  bool isUsableInBattle = false, isUsableOnMap = false, isSellable = false, isDuplicate = false;
};

struct AttributePair {
  std::int32_t id = 0, value = 0;
};
struct RaceAttackPair {
  std::int32_t id = 0;
  float value = 0;
};

// An item that can be used.
struct ItemToolWork : ItemWork {
  ItemToolWork(const masterdata::Database& tables, const masterdata::ItemData& item,
               const masterdata::ItemType& type, std::int32_t bagCount, bool isNew);

  std::string actionId;
  std::array<AttributePair, 3> attributes;
  RaceAttackPair raceAttack;
  std::int32_t targetId = 0, accuracy = 0;
};

// Creates items to be shown. Returns null for an item that master data doesn't know, and for items that
// players don't get to see.
struct ItemFactory {
  static std::shared_ptr<ItemToolWork> CreateItemWork(const masterdata::Database& tables, std::int32_t itemId,
                                                      std::int32_t count = 0, bool isNew = false);
  // Creates tools only, and returns null for other items.
  static std::shared_ptr<ItemToolWork> CreateItemToolWork(const masterdata::Database& tables,
                                                          std::int32_t itemId, std::int32_t bagCount,
                                                          bool isNew);
};

}  // namespace state

template <>
struct std::hash<state::ItemWork> {
  std::size_t operator()(const state::ItemWork& item) const noexcept { return item.itemId; }
};
