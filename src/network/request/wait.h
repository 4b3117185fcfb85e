#pragma once

#include <memory>
#include <string>
#include <utility>

#include "engine/scene/event.h"

namespace network {

// Marks the requests for whose answer the player is waiting: those made while a Scope exists. No player waits
// for any other request.
struct Wait {
  // The notice that the player reads on the map if the answer comes after the player has stopped waiting: ids
  // of client texts for success and refusal, and the value to insert.
  struct Notice {
    std::string done = "", refused = "", subject = "";
  };
  static inline engine::Event<const std::string& /*textId*/, const std::string& /*subject*/> onNews;

  bool isLeft = false;      // the player has stopped waiting
  bool hasWritten = false;  // one of the requests changes something on the server
  bool mayBeLost = false;   // the Outbox doesn't keep one of these changes
  bool isPaid = false;      // the store has the money, and keeps the purchase until the server has answered
  Notice notice = {};

  class Scope {
   public:
    explicit Scope(std::shared_ptr<Wait> wait) : before_(std::exchange(current_, std::move(wait))) {}
    ~Scope() { current_ = std::move(before_); }
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;

    static const std::shared_ptr<Wait>& Current() { return current_; }

   private:
    static inline std::shared_ptr<Wait> current_;
    std::shared_ptr<Wait> before_;
  };
};

}  // namespace network
