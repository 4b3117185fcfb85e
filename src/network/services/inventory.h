#pragma once

#include <boost/describe/enum.hpp>
#include <chrono>
#include <functional>
#include <optional>
#include <set>
#include <vector>

#include "network/records/inventory.h"
#include "network/services/resource.h"

namespace network::services {

BOOST_DEFINE_ENUM_CLASS(InventoryFilter, All, Tool, Equipment, Material, Weapon, Shield, Armor, Accessory,
                        Orb, Sellable, BattleEnable, Skin, Sync, InventoryExpand)

// The player's items. The server tells each change as a game event; the list is kept here, by class-level
// functions.
class MyInventory : public ApiRequest {
 public:
  using Item = records::Inventory::Item;
  using SyncInfo = records::Inventory::SyncInfo;
  using Filter = InventoryFilter;

  MyInventory() : ApiRequest("/my/inventory") {}
  void DropNewPost(const std::vector<std::int32_t>& itemIds, OnDone onSuccess);  // the player has seen them
  void UsePost(std::int32_t itemId, OnData<records::Inventory::ItemUseResult> onSuccess,
               OnCode onFailure = nullptr);
  void SellPost(const std::vector<records::Inventory::ItemSelling>& itemSelling, OnDone onSuccess,
                OnCode onFailure = nullptr);
  void ExpandPost(const records::Inventory::Product& product,
                  OnData<records::Inventory::ExpandInventoryResult> onSuccess, OnDone onFailure = nullptr);

  static inline bool msUseClientInventoryCache = false;

  static void InitializeCache(const std::vector<Item>& list, const std::optional<SyncInfo>& syncInfo = {});
  // Makes the item where there is none yet, and drops it when nothing of it is left.
  static void SearchInventoryAndChange(std::int32_t itemId, const std::function<void(Item&)>& change,
                                       std::chrono::sys_seconds lastGain);
  static void DropNewFromCache(const std::vector<std::int32_t>& itemIds);

  // In the order of the list; nothing for Sync.
  static std::vector<Item> FilterCache(Filter filter);
  struct Page {
    std::vector<Item> items;
    std::int32_t totalCount;
  };
  static Page GetPagingFromCache(Filter filter, int pagingLimit, int pagingOffset);

  // Compares the list with the server's. A difference is reported, and the server's list taken over.
  static void VerifyAndFixCache(const std::vector<Item>& allItems,
                                const std::optional<SyncInfo>& syncInfo = {});

 private:
  static inline std::vector<Item> msClientInventoryCache;
  static inline std::set<std::int32_t> msKnownItemIdSet;  // seen by the player
  static inline std::vector<Item> msLastCheckPassInventoryCache;
};

}  // namespace network::services
