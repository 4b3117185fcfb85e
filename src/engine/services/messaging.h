#pragma once

#include <functional>
#include <string>

#include "engine/services/answers.h"
#include "engine/services/preferences.h"

namespace engine {

// Messages from outside the game: pushed ones, and links that the app was opened with. Nobody pushes messages
// to a desktop, but it has its token.
class Messaging {
 public:
  struct Listener {
    std::function<void(const std::string& token)> onToken;  // under which this device gets its messages
    std::function<void(const std::string& text)> onMessage;
    // A link comes first as it was opened, then once more with where it finally leads.
    std::function<void(const std::string& url)> onLinkReceived, onLinkResolved;
  };

  explicit Messaging(std::shared_ptr<Preferences> preferences) : preferences_(std::move(preferences)) {}
  void Start(Listener listener);
  // The app is opened with a link, also while it runs.
  void Open(const std::string& link);

 private:
  std::shared_ptr<Preferences> preferences_;
  std::string link_;  // until somebody listens
  Listener listener_;
  Answers answers_;
};

}  // namespace engine
