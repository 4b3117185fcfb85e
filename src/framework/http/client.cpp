#include "framework/http/client.h"

#include <fmt/format.h>

#include <deque>
#include <stdexcept>
#include <unordered_map>

#include "engine/random/random.h"
#include "framework/http/curl_plugin.h"

namespace Fwk::Network::Mhttp {
namespace {

class ResponseImpl;

// The plugin goes last: responses that are released give their results back to it.
struct State {
  std::unique_ptr<Plugin> client_ = std::make_unique<CurlPlugin>();
  std::deque<std::string> dispose_queue_;
  std::unordered_map<std::string, std::shared_ptr<ResponseImpl>> respmap_;  // not yet reported finished
};

State& state() {
  static State state;
  return state;
}

class ResponseImpl : public Client::Response {
 public:
  explicit ResponseImpl(std::string uuid) : uuid_(std::move(uuid)) {}
  ~ResponseImpl() override { Release(); }

  int code() const override { return state().client_->code(uuid_); }
  std::string error() const override { return state().client_->error(uuid_); }
  std::optional<std::string> data() const override { return state().client_->body(uuid_); }
  std::string header(const std::string& key) const override { return state().client_->header(uuid_, key); }
  bool isNetworkError() const override { return code() < 0; }
  void Abort() override { Release(); }

 private:
  void Release() {
    if (!uuid_.empty()) state().dispose_queue_.push_back(std::move(uuid_));
    uuid_.clear();
  }
  std::string uuid_;
};

}  // namespace

std::shared_ptr<Client::Response> Client::Send(std::shared_ptr<const Request> request) {
  const std::string id = engine::RandomGuid();
  if (!state().client_->execute(id, request->url, request->method, request->headers, request->body,
                                request->filepath)) {
    throw std::runtime_error("fail to execute request");
  }
  auto response = std::make_shared<ResponseImpl>(id);
  response->request = std::move(request);
  state().respmap_.emplace(id, response);
  return response;
}

void Client::Update() {
  State& s = state();
  int calls = 0;
  while (calls < PROCESSING_PER_LOOP) {
    ++calls;
    const std::optional<std::string> id = s.client_->popFinished();
    if (!id) break;
    const auto finished = s.respmap_.extract(*id);
    if (finished.empty()) continue;
    Response& response = *finished.mapped();
    response.isDone = true;
    if (response.request->callback) response.request->callback(response);
  }
  for (; calls < PROCESSING_PER_LOOP && !s.dispose_queue_.empty(); ++calls) {
    const std::string id = std::move(s.dispose_queue_.front());
    s.dispose_queue_.pop_front();
    s.client_->endResponse(id);
    s.respmap_.erase(id);  // an aborted transfer is never reported finished
  }
}

void Client::Use(std::unique_ptr<Plugin> plugin) {
  State& s = state();
  s.respmap_.clear();
  s.dispose_queue_.clear();
  s.client_ = std::move(plugin);
}

std::shared_ptr<CacheResponse> CacheResponse::FromCacheFileRead(std::string error) {
  auto response = std::make_shared<CacheResponse>();
  response->isDone = true;
  response->code_ = error.empty() ? 200 : 500;
  response->error_ = std::move(error);
  return response;
}

}  // namespace Fwk::Network::Mhttp
