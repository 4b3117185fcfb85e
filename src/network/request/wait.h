#pragma once

#include <memory>
#include <string>
#include <utility>

#include "engine/scene/event.h"

namespace network {

// The player waits for the answer to whatever is asked while a Scope of it is there. All other requests are
// waited for by nobody.
struct Wait {
  // What the player reads on the map of an answer that came when nobody waited for it any longer: client
  // texts, and their value.
  struct Notice {
    std::string done = "", refused = "", subject = "";
  };
  static inline engine::Event<const std::string& /*textId*/, const std::string& /*subject*/> onNews;

  bool isLeft = false;      // nor by the player, any longer
  bool hasWritten = false;  // something was to change at the server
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
