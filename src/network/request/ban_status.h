#pragma once

#include <functional>
#include <utility>

#include "network/request/api_request.h"

namespace network::services {

// A warning stands between the player and every request until the player has read it.
class MyBanStatus : public ApiRequest {
 public:
  MyBanStatus() : ApiRequest("/my/banStatus") {}

  void DeleteWarning(std::function<void()> onSuccess) {
    Clear();
    resource_ = "warning";
    DeleteJson(Repeat::Harmless, WithNothing(std::move(onSuccess)));
  }
};

}  // namespace network::services
