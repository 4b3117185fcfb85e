/*
 * Turns a request object into an Order and hands it to Exchange. An operation sets resource_ and
 * query_, then Send adds the paging, path, headers and session. Those two strings keep their
 * values between operations, so a reused object has to call Clear first.
 */
#include "network/request/base_request.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <random>
#include <stdexcept>

#include "engine/render/picture.h"
#include "network/request/request_header.h"

namespace network {

// The session is copied here, so each order carries the one from construction, not from the time
// of sending.
BaseRequest::BaseRequest(std::string baseUri, std::string path)
    : headers(RequestHeader::CreateCommonHeader),
      baseUri_(std::move(baseUri)),
      path_(std::move(path)),
      session_(framework::ConnectionManager::session()) {}

std::string BaseRequest::path() const {
  std::string path = path_;
  if (!resource_.empty()) path += "/" + resource_;
  // Reads queryParameter_, which only SetPaging fills, so a query set since the last Send doesn't
  // show in url() yet.
  if (!queryParameter_.empty()) path += "/?" + queryParameter_;
  return path;
}

void BaseRequest::Clear() {
  resource_.clear();
  query_.clear();
}

void BaseRequest::SetPaging(int limit, int offset) {
  // Starts afresh from query_, so that repeated sends don't pile up page parameters. With query_
  // "a=1", limit 20 and offset 40 the result is "a=1&_limit=20&_offset=40"; a limit below 1 leaves
  // "a=1".
  queryParameter_ = query_;
  if (limit < 1) return;
  if (!query_.empty()) queryParameter_ += "&";
  queryParameter_ += fmt::format("_limit={}&_offset={}", limit, offset);
}

void BaseRequest::CacheableGet(std::function<void(const std::string&)> read, SendOptions options) {
  Send({.method = Method::Get,
        .repeat = Repeat::Harmless,
        .read = [read = std::move(read)](Connector& connector) { read(connector.body()); },
        .options = std::move(options),
        .cached = true});
}

void BaseRequest::CacheableGetTexture(std::function<void(std::shared_ptr<engine::Texture>)> onSuccess,
                                      SendOptions options) {
  Send({.method = Method::Get,
        .repeat = Repeat::Harmless,
        .read =
            [onSuccess = std::move(onSuccess)](Connector& connector) {
              const std::string& bytes = connector.body();
              auto texture = engine::DecodePicture(
                  {reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()}, connector.url());
              // A normal return would count as success; the throw is what gets the bad file out of
              // the cache.
              if (texture == nullptr) throw std::runtime_error("no picture");
              framework::Call(onSuccess, std::move(texture));
            },
        .options = std::move(options),
        .cached = true});
}

void BaseRequest::Send(Order order) {
  // Has to come before path(), which appends the query built here.
  SetPaging(order.options.limit, order.options.offset);
  order.service = baseUri_;
  order.path = path();
  order.headers = headers;
  order.session = session_;
  // The object must be owned by a shared_ptr, or shared_from_this throws std::bad_weak_ptr.
  Exchange::Begin(shared_from_this(), std::move(order));
}

float BaseRequest::CalcBackoff(int retryCount) {
  static std::mt19937 random(std::random_device{}());
  const float spread = std::uniform_real_distribution<float>(0.7f, 1.2f)(random);
  // The cap applies before the multiplication by kFirstBackoff. Retry count 0 gives 1 * 5 s,
  // spread to about 3.5 to 6 s; from 6 on, 64 is cut to 60, which gives 300 s, spread to about 210
  // to 360 s.
  return std::min(60.f, std::exp2(static_cast<float>(retryCount))) * kFirstBackoff * spread;
}

}  // namespace network
