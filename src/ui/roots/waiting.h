#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/event.h"
#include "network/request/wait.h"

namespace ui {

// The player waits for an answer of the server. Until then the back key is locked, and whoever has asked
// holds something that must not be touched. It ends with the answer or with the request, or when the player
// has had enough of it: after some seconds a question offers the way back. To ask the server, use
// RequestLock.
class Waiting : public network::Wait {
 public:
  // Both are optional. `onLeft`: what a player gets to see who doesn't wait any longer; else nothing changes.
  explicit Waiting(std::shared_ptr<void> held, std::function<void()> onLeft = nullptr);
  ~Waiting();
  Waiting(const Waiting&) = delete;
  Waiting& operator=(const Waiting&) = delete;

  // Gives back what was held.
  std::shared_ptr<void> End();

  static bool isAny() { return !all_.empty(); }
  static void LeaveAll();

  // -- Whatever is open on the state of the game follows it. An answer has just changed that:
  static inline engine::Event<> onAnswer;

 private:
  static inline std::vector<Waiting*> all_;

  std::shared_ptr<void> held_, backKey_;
  std::function<void()> onLeft_;
};

}  // namespace ui
