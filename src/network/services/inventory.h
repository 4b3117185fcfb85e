#pragma once

#include <vector>

#include "network/records/inventory.h"
#include "network/services/resource.h"

namespace network::services {

// Services for the player's items. Changes to the items arrive as game events.
class MyInventory : public ApiRequest {
 public:
  MyInventory() : ApiRequest("/my/inventory") {}
  void DropNewPost(const std::vector<std::int32_t>& itemIds, OnDone onSuccess);  // marks the items as seen
  void UsePost(std::int32_t itemId, std::int32_t count, OnData<records::Inventory::ItemUseResult> onSuccess,
               OnCode onFailure = nullptr);
  void SellPost(const std::vector<records::Inventory::ItemSelling>& itemSelling, OnDone onSuccess,
                OnCode onFailure = nullptr);
  void ExpandPost(const records::Inventory::Product& product,
                  OnData<records::Inventory::ExpandInventoryResult> onSuccess, OnDone onFailure = nullptr);
};

}  // namespace network::services
