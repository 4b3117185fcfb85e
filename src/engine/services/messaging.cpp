#include "engine/services/messaging.h"
#include "engine/random/random.h"

#include <utility>

namespace engine {

void LocalMessaging::Start(Listener listener) {
  constexpr const char* kToken = "LOCAL_PUSH_TOKEN";
  listener_ = std::move(listener);
  if (!preferences_->Has(kToken)) {
    preferences_->Set(kToken, RandomHex(16));
    preferences_->Flush();
  }
  answers_.Post([this, token = preferences_->Get<std::string>(kToken), link = std::exchange(link_, "")] {
    if (listener_.onToken) listener_.onToken(token);
    if (link.empty()) return;
    if (listener_.onLinkReceived) listener_.onLinkReceived(link);
    if (listener_.onLinkResolved) listener_.onLinkResolved(link);
  });
}

}  // namespace engine
