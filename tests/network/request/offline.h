#pragma once

#include <fmt/format.h>

#include <string>

#include "network/request/api_request.h"
#include "network/request/network_config.h"
#include "tests/framework/http/fake_plugin.h"
#include "tests/network/request/game_client.h"
#include "tests/support/log_guard.h"

// A client whose requests are answered by the test.
struct OfflineClient : GameClient {
  OfflineClient() {
    network::MetaData meta;
    meta.endpointPrefix = "http://game/";
    meta.eApiEndpoint = "api";
    meta.geoblocksEndpoint = "tiles";
    meta.mapsEndpoint = "maps";
    meta.curr.emplace().android = 374;
    network::NetworkConfig::SetEnvironment(meta, 374);
  }
  void Frames(int count = 3) {
    for (int i = 0; i < count; ++i) engine.Step(1 / 32.f);
  }

  FakePlugin& plugin = FakePlugin::Install();
};

// Returns the reply of the service to a request that it refuses.
inline std::string ServerError(int code, const std::string& message = "") {
  return fmt::format(R"({{"meta":{{"errorCode":{},"errorMessage":""}},"data":{{"message":"{}"}}}})", code,
                     message);
}

// A request that gives tests access to the protected functions of ApiRequest.
struct Probe : network::ApiRequest {
  explicit Probe(std::string path = "/my/x") : ApiRequest(std::move(path)) {}
  using ApiRequest::CacheableGetJson;
  using ApiRequest::Clear;
  using ApiRequest::DeleteJson;
  using ApiRequest::GetJson;
  using ApiRequest::PostForm;
  using ApiRequest::PostJson;
  using ApiRequest::PutJson;
  using ApiRequest::query_;
  using ApiRequest::resource_;
  using ApiRequest::WithNothing;
};
