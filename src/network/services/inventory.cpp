#include "network/services/inventory.h"

namespace network::services {

using namespace network::NetworkError;
using namespace network::records::Inventory;

void MyInventory::DropNewPost(const std::vector<std::int32_t>& itemIds, OnDone onSuccess) {
  Clear();
  resource_ = "dropNew";
  PostJson(Repeat::Harmless, itemIds, WithNothing(std::move(onSuccess)));
}

// Sends no count for a single item, because one is the server's default.
void MyInventory::UsePost(std::int32_t itemId, std::int32_t count, OnData<ItemUseResult> onSuccess,
                          OnCode onFailure) {
  Clear();
  resource_ = fmt::format("{}/use", itemId);
  const auto refusals = Refusals(onFailure, {{BAD_REQUEST_MAX_INVENTORY_COUNT},
                                             {BAD_REQUEST_MAX_CURRENT_HP},
                                             {BAD_REQUEST_MAX_CURRENT_MP},
                                             {BAD_REQUEST_OUT_OF_STATUS_ABNORMAL},
                                             {BAD_REQUEST_MAX_TREASURE_BOX_SLOT},
                                             {BAD_REQUEST_MAX_PERMANENT_ATTACK},
                                             {BAD_REQUEST_MAX_PERMANENT_DEFENCE},
                                             {BAD_REQUEST_MAX_PERMANENT_HP},
                                             {BAD_REQUEST_MAX_PERMANENT_MP},
                                             {BAD_REQUEST_MAX_MAGIC_LV},
                                             {BAD_REQUEST_INVALID_ALL_EFFICACY_ACTIVATED_ERROR},
                                             {BAD_REQUEST_OUT_OF_SALE_TERM},
                                             {NOT_FOUND}});
  PostJson(Repeat::KeptDeed, count == 1 ? RequestBody() : RequestBody(ItemUse{count}),
           WithData(std::move(onSuccess)), {.onFailure = refusals, .thing = ItemThing(itemId)});
}

void MyInventory::SellPost(const std::vector<ItemSelling>& itemSelling, OnDone onSuccess, OnCode onFailure) {
  Clear();
  resource_ = "sell";
  PostJson(Repeat::ById, itemSelling, WithNothing(std::move(onSuccess)),
           {.onFailure = Refusals(onFailure, {{BAD_REQUEST_MAX_GOLD}})});
}

void MyInventory::ExpandPost(const Product& product, OnData<ExpandInventoryResult> onSuccess,
                             OnDone onFailure) {
  Clear();
  resource_ = "expand";
  PostJson(Repeat::ById, product, WithData(std::move(onSuccess)),
           {.onFailure = Refusals(onFailure, {{BAD_REQUEST_MAX_INVENTORY_COUNT}})});
}

}  // namespace network::services
