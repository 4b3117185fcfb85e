#pragma once

#include <functional>
#include <utility>

#include "network/request/api_request.h"

namespace network::services {

// Tells the server that the player has read a warning. Until then, the server refuses every other request.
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
