/*
 * Builds the items that are shown to the player by joining a row of the item table with the row of
 * its type and the texts for both name and description. The two methods of ItemFactory differ only
 * in the kinds they let through; Create does the lookups, filters by kind and constructs the
 * object. A null result stands for an unknown item as well as for one of another kind.
 */
#include "state/game/items/item_work.h"

#include <fmt/format.h>

#include "framework/text/placeholders.h"
#include "masterdata/store/database.h"
#include "state/game/reading/reading.h"

namespace state {

using masterdata::Database;
using masterdata::ItemKind2;

namespace {

// Pads the number to nine digits: ItemIcon with 1234 becomes ItemIcon_000001234. Number 0 means no
// picture and gives an empty name.
std::string Texture(const char* kind, std::int32_t number) {
  return number == 0 ? "" : fmt::format("{}_{:09}", kind, number);
}

// Checks that the text exists before asking for it, so an item without one gets an empty line.
// What is filled in is the item's id, not a count.
std::string Parameter(const Database& tables, const masterdata::ItemData& item) {
  const bool known = item.iconTextId != 0 && tables.GetTextData(item.iconTextId) != nullptr;
  return known ? framework::FillValue(ServerText(item.iconTextId), 0, std::to_string(item.id)) : "";
}

std::shared_ptr<ItemToolWork> Create(const Database& tables, std::int32_t itemId, std::int32_t count,
                                     bool isNew, std::initializer_list<ItemKind2> kinds) {
  const auto item = FindRow(tables, &Database::GetItemData, "item", itemId);
  const auto type = item ? FindRow(tables, &Database::GetItemType, "item type", item->type) : nullptr;
  // Covers both failed lookups, since type stays null when the item wasn't found.
  if (!type) return nullptr;
  for (const ItemKind2 kind : kinds) {
    if (static_cast<ItemKind2>(type->kind2) == kind)
      return std::make_shared<ItemToolWork>(tables, *item, *type, count, isNew);
  }
  return nullptr;
}

}  // namespace

// The kinds and isDuplicate come from the type's row and so are the same for all items of a type;
// the other master data comes from the item's own row. Icon and large picture have separate
// numbers, so one can be empty without the other.
ItemWork::ItemWork(const Database& tables, const masterdata::ItemData& item, const masterdata::ItemType& type,
                   std::int32_t bagCount, bool isNew)
    : bagCount(bagCount),
      isNew(isNew),
      itemId(item.id),
      name(ServerText(item.nameTextId)),
      description(framework::FillValue(ServerText(item.descriptionTextId), 0, std::to_string(item.id))),
      parameter(Parameter(tables, item)),
      textureName(Texture("ItemIcon", item.spriteIndex)),
      detailedTextureName(Texture("ItemImage", item.illustId)),
      iconType(static_cast<masterdata::IconType>(item.iconType)),
      kind1(static_cast<masterdata::ItemKind1>(type.kind1)),
      kind2(static_cast<ItemKind2>(type.kind2)),
      rarity(item.rarity),
      orbSlot(item.orbSlot),
      limitCount(item.limitCount),
      menuPurchasePrice(item.menuPurchasePrice),
      placePurchasePrice(item.placePurchasePrice),
      salePrice(item.salePrice),
      efficacyGroupId(item.efficacyGroupId),
      isUsableInBattle(item.battleEnable),
      isUsableOnMap(item.mapEnable),
      isSellable(item.sellable),
      isDuplicate(type.duplicate) {}

// The table's three numbered pairs of columns become the three entries of attributes, in the same
// order.
ItemToolWork::ItemToolWork(const Database& tables, const masterdata::ItemData& item,
                           const masterdata::ItemType& type, std::int32_t bagCount, bool isNew)
    : ItemWork(tables, item, type, bagCount, isNew),
      actionId(item.actionId),
      attributes{{{item.attributeId1, item.attributeValue1},
                  {item.attributeId2, item.attributeValue2},
                  {item.attributeId3, item.attributeValue3}}},
      raceAttack{item.raceAtkId, item.raceAtkValue},
      targetId(item.targetId),
      accuracy(item.attackAccuracy) {}

// Accessories are let through as well, so the ItemToolWork returned isn't necessarily of kind
// Tool; callers have to look at kind2 to tell.
std::shared_ptr<ItemToolWork> ItemFactory::CreateItemWork(const Database& tables, std::int32_t itemId,
                                                          std::int32_t count, bool isNew) {
  return Create(tables, itemId, count, isNew, {ItemKind2::Tool, ItemKind2::Accessory});
}

std::shared_ptr<ItemToolWork> ItemFactory::CreateItemToolWork(const Database& tables, std::int32_t itemId,
                                                              std::int32_t bagCount, bool isNew) {
  return Create(tables, itemId, bagCount, isNew, {ItemKind2::Tool});
}

}  // namespace state
