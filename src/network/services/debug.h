#pragma once

#include <string>

#include "network/records/debug.h"
#include "network/records/shops.h"
#include "network/services/resource.h"

namespace network::services {

// Reports a problem to the operators of the game. Sent once, and the player notices nothing.
class MyReport : public ApiRequest {
 public:
  MyReport() : ApiRequest("/my/report") {}

  template <class T>
  void Post(const std::string& tag, const T& payload, OnDone onSuccess = nullptr,
            OnDone onFailure = nullptr) {
    Clear();
    PostJson(Repeat::Harmless, records::Debug::ReportRequest<T>{tag, payload},
             WithNothing(std::move(onSuccess)), {.onFailure = [onFailure](const ErrorInfo&) {
               framework::Call(onFailure);
               return true;
             }});
  }
};

}  // namespace network::services

namespace network::Debug {

template <class T>
void Report(const std::string& tag, const T& payload) {
  std::make_shared<services::MyReport>()->Post(tag, payload);
}

}  // namespace network::Debug

// Requests for developers only.
namespace network::services::Debug {

class DebugAddFreeWalkStone : public ApiRequest {
 public:
  DebugAddFreeWalkStone() : ApiRequest("/debug/addFreeWalkStone") {}
  void Post(const records::Debug::FreeWalkStone& freeWalkStone,
            OnData<records::WalkStoneShop::PurchaseResult> onSuccess);
};

class DebugAddItem : public ApiRequest {
 public:
  DebugAddItem() : ApiRequest("/debug/addItem") {}
  void Post(const records::Debug::ItemAdding& itemAdding, OnDone onSuccess);
};

class DebugAddRankExp : public ApiRequest {
 public:
  DebugAddRankExp() : ApiRequest("/debug/addRankExp") {}
  void Post(const records::Debug::RankExp& rankExp, OnDone onSuccess);
};

class DebugAppResource : public ApiRequest {
 public:
  DebugAppResource();
  void Get(OnData<records::Debug::AppResource> onSuccess);
};

}  // namespace network::services::Debug
