#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

#include "masterdata/tables/unread.h"

namespace masterdata {

namespace IdDefs {
// Ids of the rows of ItemType.
enum class ItemType : std::int32_t {
  Tool = 90000010,
  BattleTool = 90000011,
  TreasureKey = 90000012,
  Material = 90000013,
  InventoryExpand = 90000014,
  Magicbook = 90000020,
  Weapon = 90000030,
  Shield = 90000040,
  Armor = 90000051,
  Accessory = 90000054,
  Orb = 90000080,
};
}  // namespace IdDefs

enum class ItemKind1 : std::int8_t {
  None = 0,
  Tool = 10,
  Material = 13,
  InventoryExpansion = 14,
  Accessory = 54
};
enum class ItemKind2 : std::int8_t { None = 0, Tool = 10, Accessory = 60 };

// Background of an item icon.
enum class IconType : std::int8_t {
  None,
  Tool,
  Field,
  BattleTool,
  Drip,
  Cash,
  Weapon,
  Shield,
  Armor,
  Accessory,
  Orb,
  Purchase,
};

// The first part of ItemData: what an item is outside of battles. ItemData has too many columns for one
// description.
struct ItemGoods {
  std::int32_t id = 0, nameTextId = 0, descriptionTextId = 0;
  std::int32_t usedTextId = 0;  // text shown after the item was used
  Unread<std::int32_t> sortNum;
  std::int32_t iconTextId = 0;  // short line below the icon
  std::int32_t type = 0;        // a value of IdDefs::ItemType
  std::int8_t iconType = 0;     // a value of IconType
  std::int32_t rarity = 0;
  std::int8_t orbSlot = 0;  // slots drawn on the icon
  bool mapEnable = false, battleEnable = false;
  Unread<std::int32_t> dripId;
  std::int32_t limitCount = 0;  // most that a player may hold
  std::int32_t placePurchasePrice = 0, menuPurchasePrice = 0;
  Unread<std::int32_t> pocketLimitCount;
  bool sellable = false;
  std::int32_t salePrice = 0;
  std::int32_t spriteIndex = 0;  // icon texture; 0: none
  std::int32_t illustId = 0;     // detail picture; 0: none
  Unread<std::int32_t> unattrAtkValue;
  std::string actionId;
  std::int32_t attributeId1 = 0, attributeValue1 = 0, attributeId2 = 0, attributeValue2 = 0, attributeId3 = 0,
               attributeValue3 = 0, raceAtkId = 0;
  float raceAtkValue = 0;
  std::int32_t targetId = 0, attackAccuracy = 0;
  std::int32_t efficacyGroupId = 0;  // row of the table EfficacyGroup; 0: none
};
BOOST_DESCRIBE_STRUCT(ItemGoods, (),
                      (id, nameTextId, descriptionTextId, usedTextId, sortNum, iconTextId, type, iconType,
                       rarity, orbSlot, mapEnable, battleEnable, dripId, limitCount, pocketLimitCount,
                       placePurchasePrice, menuPurchasePrice, sellable, salePrice, spriteIndex, illustId,
                       unattrAtkValue, actionId, attributeId1, attributeValue1, attributeId2, attributeValue2,
                       attributeId3, attributeValue3, raceAtkId, raceAtkValue, targetId, attackAccuracy,
                       efficacyGroupId))

// An item: its general columns, then its battle values, which the game doesn't read.
struct ItemData : ItemGoods {
  Unread<std::string> powerAtkActionId;
  Unread<float> powerRate, missPowerRate, criticalRate;
  Unread<std::int32_t> powerAtkNameTextId, powerAtkEffectId, powerAtkAccuracy, powerAtkEfficacyGroupId,
      protectorDefValue;
  Unread<float> shieldDamageReduceRate, shieldDuration;
  Unread<std::int32_t> raceResistId;
  Unread<float> raceResistValue;
  Unread<std::int32_t> attrUnattr, attrBeat, attrSlash, attrExplosion, attrPierce, attrFire, attrCold,
      attrThunder, attrDark, attrLight, attrSoil, attrWind;
};
BOOST_DESCRIBE_STRUCT(ItemData, (ItemGoods),
                      (powerAtkActionId, powerRate, missPowerRate, criticalRate, powerAtkNameTextId,
                       powerAtkEffectId, powerAtkAccuracy, powerAtkEfficacyGroupId, protectorDefValue,
                       shieldDamageReduceRate, shieldDuration, raceResistId, raceResistValue, attrUnattr,
                       attrBeat, attrSlash, attrExplosion, attrPierce, attrFire, attrCold, attrThunder,
                       attrDark, attrLight, attrSoil, attrWind))

// The kinds to which the items of one type belong.
struct ItemType {
  std::int32_t id = 0;    // a value of IdDefs::ItemType
  std::int8_t kind1 = 0;  // a value of ItemKind1
  Unread<std::int32_t> kindTextId1;
  std::int8_t kind2 = 0;  // a value of ItemKind2; items of other kinds aren't shown
  Unread<std::int32_t> kindTextId2;
  bool duplicate = false;
};
BOOST_DESCRIBE_STRUCT(ItemType, (), (id, kind1, kindTextId1, kind2, kindTextId2, duplicate))

}  // namespace masterdata
