#include "devtools/requests/request_keeper.h"

#include <fmt/format.h>

#include <algorithm>

#include "framework/http/curl_plugin.h"

namespace devtools {

using namespace framework;
using framework::Transfer;
using std::chrono::steady_clock;

namespace {

// Returns the answer as text, shortened to a readable length.
std::string Received(const Transfer& transfer) {
  if (transfer.body.empty() && !transfer.request.file.empty())
    return "in the file " + transfer.request.file.string();
  if (transfer.body.find('\0') != std::string::npos) return fmt::format("{} bytes", transfer.body.size());
  return transfer.body.substr(0, RequestKeeper::kLongest);
}

struct Refused final : Transfer {
  Refused(Request sent, const std::string& errorCode) : Transfer(std::move(sent)) {
    code = 400;
    body = fmt::format(
        R"({{"meta":{{"status":400,"errorCode":{},"errorMessage":""}},"data":{{"message":"{}"}}}})",
        errorCode, "An experiment of the developers");
    SetDone();
  }
};

}  // namespace

void RequestKeeper::Begin() {
  framework::Client::Use(std::make_unique<RequestKeeper>(std::make_unique<framework::CurlPlugin>()));
}

std::shared_ptr<Transfer> RequestKeeper::Send(framework::Request request) {
  const auto entry = std::make_shared<Entry>();
  entry->method = request.method;
  entry->url = request.url;
  entry->sent = request.body.value_or("");
  entries_.push_front(entry);
  if (entries_.size() > kMost) entries_.pop_back();

  const auto refusal = std::ranges::find_if(refusals_, [&](const auto& r) {
    return request.method != framework::Method::Get && request.url.find(r.first) != std::string::npos;
  });
  std::shared_ptr<Transfer> transfer;
  if (refusal != refusals_.end()) {
    transfer = std::make_shared<Refused>(std::move(request), refusals_.extract(refusal).mapped());
  } else {
    transfer = carrier_->Send(std::move(request));
  }
  if (transfer == nullptr) return nullptr;
  // A transfer is cancelled when its last pointer is released, so the keeper must not hold one. Instead, it
  // reads the result when the caller releases its pointer.
  Transfer* const asked = transfer.get();
  return {asked, [entry, began = steady_clock::now(), transfer = std::move(transfer)](Transfer*) {
            entry->seconds = std::chrono::duration<float>(steady_clock::now() - began).count();
            entry->isOver = true;
            if (!transfer->isDone()) return;
            entry->code = transfer->code;
            entry->error = transfer->error;
            entry->received = Received(*transfer);
          }};
}

}  // namespace devtools
