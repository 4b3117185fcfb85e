#include "network/services/debug.h"

#include "network/request/network_config.h"

namespace network::services::Debug {

void DebugAddFreeWalkStone::Post(const records::Debug::FreeWalkStone& freeWalkStone,
                                 OnData<records::WalkStoneShop::PurchaseResult> onSuccess) {
  Clear();
  PostJson(Repeat::ById, freeWalkStone, WithData(std::move(onSuccess)));
}

void DebugAddItem::Post(const records::Debug::ItemAdding& itemAdding, OnDone onSuccess) {
  Clear();
  PostJson(Repeat::ById, itemAdding, WithNothing(std::move(onSuccess)));
}

void DebugAddRankExp::Post(const records::Debug::RankExp& rankExp, OnDone onSuccess) {
  Clear();
  PostJson(Repeat::ById, rankExp, WithNothing(std::move(onSuccess)));
}

DebugAppResource::DebugAppResource()
    : ApiRequest(NetworkConfig::GetManageEndpoint(), "/api/management/appResource") {
  headers = nullptr;  // the request belongs to no player's session
}

void DebugAppResource::Get(OnData<records::Debug::AppResource> onSuccess) {
  Clear();
  resource_ = "get";
  GetJson(WithData(std::move(onSuccess)));
}

}  // namespace network::services::Debug
