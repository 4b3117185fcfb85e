#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/event.h"
#include "network/request/wait.h"

namespace ui {

// Exists while the player waits for an answer of the server. It locks the back key and holds a handle of the
// caller, such as a lock on touches. After some seconds, a window offers to stop waiting. To ask the server,
// use RequestLock.
class Waiting : public network::Wait {
 public:
  // Both parameters are optional. `onLeft` is called when the player stops waiting, to show something else.
  explicit Waiting(std::shared_ptr<void> held, std::function<void()> onLeft = nullptr);
  ~Waiting();
  Waiting(const Waiting&) = delete;
  Waiting& operator=(const Waiting&) = delete;

  // Ends the wait and returns the handle that was held.
  std::shared_ptr<void> End();

  // What follows the answer. It is dropped when the player stops waiting, as it may hold locks of the screen.
  std::vector<std::shared_ptr<const void>> next;

  static bool isAny() { return !all_.empty(); }
  static bool isAny(bool Wait::* kind);  // &Wait::isPaid: whether the player waits for something paid
  static void LeaveAll();

  // -- Raised after an answer has changed the game's state. Open screens and windows then show the new state.
  static inline engine::Event<> onAnswer;

 private:
  static inline std::vector<Waiting*> all_;

  std::shared_ptr<void> held_, backKey_;
  std::function<void()> onLeft_;
};

}  // namespace ui
