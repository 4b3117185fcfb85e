#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "framework/records/required.h"
#include "network/request/base_request.h"
#include "network/request/envelope.h"

namespace App::Network {

// Base of all services of the game's server: signed requests with JSON both ways. A service is a class for a
// resource, and an operation a few lines:
//
//   class StatesTap : public ApiRequest {
//    public:
//     StatesTap() : ApiRequest("/my/states/tap") { MakeIdempotent(); }
//
//     void Put(const Tap& tap, std::function<void(const Changes&)> onSuccess,
//              std::function<void(FailureReason)> onFailure) {
//       Clear();
//       PutJson(tap, WithData(onSuccess),
//               {.onFailure =
//                    [=, this](const ErrorInfo& e) {
//                      if (e.Is(400, NetworkError::BAD_REQUEST_BLOCK_RANGE)) Claim(onFailure, TooFar);
//                    },
//                .parallel = Parallels::P1});
//     }
//   };
//
//   std::make_shared<StatesTap>()->Put(tap, onSuccess, onFailure);
class ApiRequest : public BaseRequest {
 protected:
  template <class T>
  using Resource = Entity::Responses::Resource<T>;
  template <class T>
  using List = Entity::Responses::List<T>;
  template <class T>
  using Paging = Entity::Responses::Paging<T>;
  using Success = Entity::Responses::Success;

  // None for a reply that can't be read.
  template <class T>
  using OnReply = std::function<void(const std::optional<T>& reply)>;

  // On the game's endpoint.
  explicit ApiRequest(std::string path);
  ApiRequest(std::string baseUri, std::string path);

  // Hand a part of the reply to the caller's callback and end the call. A reply without that part counts as a
  // failure.
  template <class T>
  OnReply<Resource<T>> WithData(std::function<void(const T&)> onSuccess) {
    return [this, onSuccess = std::move(onSuccess)](const std::optional<Resource<T>>& reply) {
      Fwk::Core::Call(onSuccess, Fwk::Core::Required(Fwk::Core::Required(reply).data));
      Done();
    };
  }
  template <class T>
  OnReply<List<T>> WithValues(std::function<void(const std::vector<T>&)> onSuccess) {
    return [this, onSuccess = std::move(onSuccess)](const std::optional<List<T>>& reply) {
      Fwk::Core::Call(onSuccess, Fwk::Core::Required(Fwk::Core::Required(reply).data).values);
      Done();
    };
  }
  template <class T>
  OnReply<Paging<T>> WithPage(std::function<void(const std::vector<T>&, std::int32_t)> onSuccess) {
    return [this, onSuccess = std::move(onSuccess)](const std::optional<Paging<T>>& reply) {
      const auto& data = Fwk::Core::Required(Fwk::Core::Required(reply).data);
      Fwk::Core::Call(onSuccess, data.values, data.totalCount);
      Done();
    };
  }
  OnReply<Success> WithNothing(std::function<void()> onSuccess) {
    return [this, onSuccess = std::move(onSuccess)](const std::optional<Success>&) {
      Fwk::Core::Call(onSuccess);
      Done();
    };
  }

  // For failures that the operation knows itself: tells the caller, and no retry or dialog follows.
  template <class... Params, class... Args>
  void Claim(const std::function<void(Params...)>& onFailure, Args&&... args) {
    Fwk::Core::Call(onFailure, std::forward<Args>(args)...);
    Done();
  }

  template <class T>
  void GetJson(OnReply<T> onSuccess, SendOptions options = {}) {
    SendJson(Operation::Get, {}, std::move(onSuccess), std::move(options));
  }
  template <class T>
  void CacheableGetJson(OnReply<T> onSuccess, SendOptions options = {}) {
    SendJson(Operation::CacheableGet, {}, std::move(onSuccess), std::move(options));
  }
  template <class T>
  void DeleteJson(OnReply<T> onSuccess, SendOptions options = {}) {
    SendJson(Operation::Delete, {}, std::move(onSuccess), std::move(options));
  }
  // The body is any described record, or {} for none.
  template <class T>
  void PostJson(RequestBody body, OnReply<T> onSuccess, SendOptions options = {}) {
    SendJson(Operation::Post, std::move(body), std::move(onSuccess), std::move(options));
  }
  // All other requests but the immediate ones wait for it.
  template <class T>
  void ForcePostJson(RequestBody body, OnReply<T> onSuccess, SendOptions options = {}) {
    SendJson(Operation::ForcePost, std::move(body), std::move(onSuccess), std::move(options));
  }
  template <class T>
  void PutJson(RequestBody body, OnReply<T> onSuccess, SendOptions options = {}) {
    SendJson(Operation::Put, std::move(body), std::move(onSuccess), std::move(options));
  }
  template <class T>
  void PostForm(std::shared_ptr<const Fwk::Network::FormData> form, OnReply<T> onSuccess,
                SendOptions options = {}) {
    RequestBody body;
    body.toSign = Fwk::Core::StringToSign(form->ToDictionary());
    Send({.operation = Operation::Form,
          .read = ParseJson(std::move(onSuccess)),
          .options = std::move(options),
          .body = std::move(body),
          .form = std::move(form),
          .isSigned = true});
  }

 private:
  template <class T>
  void SendJson(Operation operation, RequestBody body, OnReply<T> onSuccess, SendOptions options) {
    Send({.operation = operation,
          .read = ParseJson(std::move(onSuccess)),
          .options = std::move(options),
          .body = std::move(body),
          .isSigned = true});
  }

  template <class T>
  std::function<void(Connector&)> ParseJson(OnReply<T> onSuccess) {
    return [this, onSuccess = std::move(onSuccess)](Connector& connector) {
      std::optional<T> reply;
      Read(connector, Fwk::Core::kShape<std::optional<T>>, &reply);
      if (reply) EmitEvent(*reply);
      UpdatePaging();
      Fwk::Core::Call(onSuccess, reply);
    };
  }
  static void Read(Connector& connector, const Fwk::Core::Shape& shape, void* reply);
  static void EmitEvent(const Entity::Responses::ApiResponse& reply);
};

}  // namespace App::Network
