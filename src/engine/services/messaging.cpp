#include "engine/services/messaging.h"
#include "engine/random/random.h"

#include <utility>

namespace engine {

void Messaging::Start(Listener listener) {
  constexpr const char* kToken = "LOCAL_PUSH_TOKEN";
  listener_ = std::move(listener);
  if (!preferences_->Has(kToken)) {
    preferences_->Set(kToken, RandomHex(16));
    preferences_->Flush();
  }
  answers_.Post([this, token = preferences_->Get<std::string>(kToken)] {
    if (listener_.onToken) listener_.onToken(token);
  });
  Open(std::exchange(link_, ""));
}

void Messaging::Open(const std::string& link) {
  if (!listener_.onLinkReceived) {
    link_ = link;
  } else if (!link.empty()) {
    answers_.Post([this, link] {
      listener_.onLinkReceived(link);
      listener_.onLinkResolved(link);
    });
  }
}

}  // namespace engine
