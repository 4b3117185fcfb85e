#include "network/services/debug.h"

#include <spdlog/spdlog.h>

#include "network/request/network_config.h"

namespace network::services::Debug {

namespace {

// The games of a world share one server, which gives gifts only if the first of them had the tools.
const SendOptions kGift{.onFailure = [](const ErrorInfo& error) {
  if (!error.Is(NetworkError::NOT_FOUND)) return false;
  spdlog::warn("This server gives no gifts: close all games, and start the first one with --tools");
  return true;
}};

}  // namespace

void DebugAddFreeWalkStone::Post(const records::Debug::FreeWalkStone& freeWalkStone,
                                 OnData<records::WalkStoneShop::PurchaseResult> onSuccess) {
  Clear();
  PostJson(Repeat::ById, freeWalkStone, WithData(std::move(onSuccess)), kGift);
}

void DebugAddItem::Post(const records::Debug::ItemAdding& itemAdding, OnDone onSuccess) {
  Clear();
  PostJson(Repeat::ById, itemAdding, WithNothing(std::move(onSuccess)), kGift);
}

void DebugAddRankExp::Post(const records::Debug::RankExp& rankExp, OnDone onSuccess) {
  Clear();
  PostJson(Repeat::ById, rankExp, WithNothing(std::move(onSuccess)), kGift);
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
