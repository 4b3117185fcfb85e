#pragma once

#include <functional>
#include <utility>

#include "network/request/api_request.h"

namespace App::Network::Service::My {

// A warning stands between the player and every request until the player has read it.
class MyBanStatus : public ApiRequest {
 public:
  MyBanStatus() : ApiRequest("/my/banStatus") {}

  void WarningDelete(std::function<void()> onSuccess) {
    Clear();
    m_Resource = "warning";
    DeleteJson(Repeat::Harmless, WithNothing(std::move(onSuccess)));
  }
};

}  // namespace App::Network::Service::My
