#include "network/services/debug.h"

#include "network/request/network_config.h"

namespace App::Network::Service::Debug {

void DebugAddFreeWalkStone::Post(const Entity::Debug::FreeWalkStone& freeWalkStone,
                                 OnData<Entity::WalkStoneShop::PurchaseResult> onSuccess) {
  Clear();
  PostJson(Repeat::IfUnseen, freeWalkStone, WithData(std::move(onSuccess)));
}

void DebugAddItem::Post(const Entity::Debug::ItemAdding& itemAdding, OnDone onSuccess) {
  Clear();
  PostJson(Repeat::IfUnseen, itemAdding, WithNothing(std::move(onSuccess)));
}

void DebugAddRankExp::Post(const Entity::Debug::RankExp& rankExp, OnDone onSuccess) {
  Clear();
  PostJson(Repeat::IfUnseen, rankExp, WithNothing(std::move(onSuccess)));
}

DebugAppResource::DebugAppResource()
    : ApiRequest(NetworkConfig::GetManageEndpoint(), "/api/management/appResource") {
  headers = nullptr;  // no session of a player
}

void DebugAppResource::Get(OnData<Entity::Debug::AppResource> onSuccess) {
  Clear();
  m_Resource = "get";
  GetJson(WithData(std::move(onSuccess)));
}

}  // namespace App::Network::Service::Debug
