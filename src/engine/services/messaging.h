#pragma once

#include <functional>
#include <string>

#include "engine/services/answers.h"
#include "engine/services/preferences.h"

namespace engine {

// Messaging receives what comes from outside the game: push messages, and links that the app was opened with.
// A desktop gets no push messages, but it has a token for them.
class Messaging {
 public:
  struct Listener {
    std::function<void(const std::string& token)> onToken;  // gets the address for messages to this device
    std::function<void(const std::string& text)> onMessage;
    // A link is reported first as it was opened, and then with the address that it finally leads to.
    std::function<void(const std::string& url)> onLinkReceived, onLinkResolved;
  };

  explicit Messaging(std::shared_ptr<Preferences> preferences) : preferences_(std::move(preferences)) {}
  void Start(Listener listener);
  // Must be called when the app is opened with a link, also while it runs.
  void Open(const std::string& link);

 private:
  std::shared_ptr<Preferences> preferences_;
  std::string link_;  // a link that was opened before there was a listener
  Listener listener_;
  Answers answers_;
};

}  // namespace engine
