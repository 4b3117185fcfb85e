#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/event.h"
#include "framework/records/required.h"
#include "network/request/base_request.h"
#include "network/request/envelope.h"

namespace network {

// Base of all services of the game's server, which exchange signed requests and JSON replies. A service is a
// class for one resource, and each of its operations takes a few lines:
//
//   class StatesTap : public ApiRequest {
//    public:
//     StatesTap() : ApiRequest("/my/states/tap") {}
//
//     void Put(const Tap& tap, std::function<void(const Changes&)> onSuccess, std::function<void()> onTooFar)
//     {
//       Clear();
//       PutJson(Repeat::ById, tap, WithData(onSuccess),
//               {.onFailure =
//                    [=](const ErrorInfo& e) {
//                      if (!e.Is(400, NetworkError::BAD_REQUEST_BLOCK_RANGE)) return false;
//                      onTooFar();
//                      return true;
//                    },
//                .parallel = Parallels::P1});
//     }
//   };
//
//   std::make_shared<StatesTap>()->Put(tap, onSuccess, onTooFar);
class ApiRequest : public BaseRequest {
 public:
  // Raised for every reply, with its game events, before the service's callback gets it.
  static inline engine::Event<const records::Responses::ApiResponse&> onReply;

 protected:
  template <class T>
  using Resource = records::Responses::Resource<T>;
  template <class T>
  using List = records::Responses::List<T>;
  template <class T>
  using Paging = records::Responses::Paging<T>;
  using Success = records::Responses::Success;

  // Receives the parsed reply, or nothing if the reply can't be parsed.
  template <class T>
  using OnReply = std::function<void(const std::optional<T>& reply)>;

  // Sends to the game's endpoint.
  explicit ApiRequest(std::string path);
  ApiRequest(std::string baseUri, std::string path);

  // Return a callback that passes a part of the reply to `onSuccess`. A reply without that part counts as a
  // failure.
  template <class T>
  static OnReply<Resource<T>> WithData(std::function<void(const T&)> onSuccess) {
    return [onSuccess = std::move(onSuccess)](const std::optional<Resource<T>>& reply) {
      framework::Call(onSuccess, framework::Required(framework::Required(reply).data));
    };
  }
  template <class T>
  static OnReply<List<T>> WithValues(std::function<void(const std::vector<T>&)> onSuccess) {
    return [onSuccess = std::move(onSuccess)](const std::optional<List<T>>& reply) {
      framework::Call(onSuccess, framework::Required(framework::Required(reply).data).values);
    };
  }
  template <class T>
  static OnReply<Paging<T>> WithPage(std::function<void(const std::vector<T>&, std::int32_t)> onSuccess) {
    return [onSuccess = std::move(onSuccess)](const std::optional<Paging<T>>& reply) {
      const auto& data = framework::Required(framework::Required(reply).data);
      framework::Call(onSuccess, data.values, data.totalCount);
    };
  }
  static OnReply<Success> WithNothing(std::function<void()> onSuccess) {
    return [onSuccess = std::move(onSuccess)](const std::optional<Success>&) { framework::Call(onSuccess); };
  }

  template <class T>
  void GetJson(OnReply<T> onSuccess, SendOptions options = {}) {
    SendJson(Method::Get, Repeat::Harmless, {}, std::move(onSuccess), std::move(options));
  }
  template <class T>
  void CacheableGetJson(OnReply<T> onSuccess, SendOptions options = {}) {
    SendJson(Method::Get, Repeat::Harmless, {}, std::move(onSuccess), std::move(options), true);
  }
  template <class T>
  void DeleteJson(Repeat repeat, OnReply<T> onSuccess, SendOptions options = {}) {
    SendJson(Method::Delete, repeat, {}, std::move(onSuccess), std::move(options));
  }
  // The body is any described record, or {} for none.
  template <class T>
  void PostJson(Repeat repeat, RequestBody body, OnReply<T> onSuccess, SendOptions options = {}) {
    SendJson(Method::Post, repeat, std::move(body), std::move(onSuccess), std::move(options));
  }
  template <class T>
  void PutJson(Repeat repeat, RequestBody body, OnReply<T> onSuccess, SendOptions options = {}) {
    SendJson(Method::Put, repeat, std::move(body), std::move(onSuccess), std::move(options));
  }
  template <class T>
  void PostForm(Repeat repeat, framework::FormData form, OnReply<T> onSuccess, SendOptions options = {}) {
    std::vector<std::pair<std::string, std::string>> parts;
    for (const auto& file : form) parts.emplace_back(file.fieldName, file.data);
    RequestBody body;
    body.toSign = framework::StringToSign(parts);
    Send({.method = Method::Post,
          .repeat = repeat,
          .read = ParseJson(std::move(onSuccess)),
          .options = std::move(options),
          .body = std::move(body),
          .form = std::move(form),
          .isSigned = true});
  }

 private:
  template <class T>
  void SendJson(Method method, Repeat repeat, RequestBody body, OnReply<T> onSuccess, SendOptions options,
                bool cached = false) {
    Send({.method = method,
          .repeat = repeat,
          .read = ParseJson(std::move(onSuccess)),
          .options = std::move(options),
          .body = std::move(body),
          .isSigned = true,
          .cached = cached});
  }

  template <class T>
  static std::function<void(Connector&)> ParseJson(OnReply<T> onSuccess) {
    return [onSuccess = std::move(onSuccess)](Connector& connector) {
      std::optional<T> reply(std::in_place);
      if (Read(connector, framework::ShapeOf<T>(), &*reply)) {
        onReply.Raise(*reply);
      } else {
        reply.reset();
      }
      framework::Call(onSuccess, reply);
    };
  }
  static bool Read(Connector& connector, const framework::Shape& shape, void* reply);
};

}  // namespace network
