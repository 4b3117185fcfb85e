#pragma once

#include <functional>
#include <string>

#include "engine/services/answers.h"
#include "engine/services/preferences.h"

namespace engine {

// Messages from outside the game: pushed ones, and links that the app was opened with.
class Messaging {
 public:
  struct Listener {
    std::function<void(const std::string& token)> onToken;  // under which this device gets its messages
    std::function<void(const std::string& text)> onMessage;
    // A link comes first as it was opened, then once more with where it finally leads.
    std::function<void(const std::string&url)> onLinkReceived, onLinkResolved;
  };

  virtual ~Messaging() = default;
  virtual void Start(Listener listener) = 0;
};

// Has the link of the command line. Nobody pushes messages to a desktop, but it has its token.
class LocalMessaging final : public Messaging {
 public:
  LocalMessaging(std::shared_ptr<Preferences> preferences, std::string link)
      : preferences_(std::move(preferences)), link_(std::move(link)) {}
  void Start(Listener listener) override;

 private:
  std::shared_ptr<Preferences> preferences_;
  std::string link_;  // until it was told
  Listener listener_;
  Answers answers_;
};

}  // namespace engine
