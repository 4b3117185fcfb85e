#pragma once

#include <string>

#include "network/records/debug.h"
#include "network/records/shops.h"
#include "network/services/resource.h"

namespace App::Network::Service::My {

// Tells those who look after the game of something wrong. Sent once; the player notices nothing.
class MyReport : public ApiRequest {
 public:
  MyReport() : ApiRequest("/my/report") {}

  template <class T>
  void Post(const std::string& tag, const T& payload, OnDone onSuccess = nullptr,
            OnDone onFailure = nullptr) {
    Clear();
    PostJson(Repeat::Never, Entity::Debug::ReportRequest<T>{tag, payload}, WithNothing(std::move(onSuccess)),
             {.onFailure = [onFailure](const ErrorInfo&) {
               Fwk::Core::Call(onFailure);
               return true;
             }});
  }
};

}  // namespace App::Network::Service::My

namespace App::Debug {

template <class T>
void Report(const std::string& tag, const T& payload) {
  std::make_shared<Network::Service::My::MyReport>()->Post(tag, payload);
}

}  // namespace App::Debug

// For developers.
namespace App::Network::Service::Debug {

class DebugAddFreeWalkStone : public ApiRequest {
 public:
  DebugAddFreeWalkStone() : ApiRequest("/debug/addFreeWalkStone") {}
  void Post(const Entity::Debug::FreeWalkStone& freeWalkStone,
            OnData<Entity::WalkStoneShop::PurchaseResult> onSuccess);
};

class DebugAddItem : public ApiRequest {
 public:
  DebugAddItem() : ApiRequest("/debug/addItem") {}
  void Post(const Entity::Debug::ItemAdding& itemAdding, OnDone onSuccess);
};

class DebugAddRankExp : public ApiRequest {
 public:
  DebugAddRankExp() : ApiRequest("/debug/addRankExp") {}
  void Post(const Entity::Debug::RankExp& rankExp, OnDone onSuccess);
};

class DebugAppResource : public ApiRequest {
 public:
  DebugAppResource();
  void Get(OnData<Entity::Debug::AppResource> onSuccess);
};

}  // namespace App::Network::Service::Debug
