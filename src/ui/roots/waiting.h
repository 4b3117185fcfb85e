#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace ui {

// The player waits for an answer of the server. Until then the back key is locked, and whoever has asked
// holds something that must not be touched. It ends with the answer or with the request, or when the player
// has had enough of it: after some seconds a question offers the way back.
class Waiting {
 public:
  // Both are optional. `onLeft`: what a player gets to see who doesn't wait any longer; else nothing changes.
  explicit Waiting(std::shared_ptr<void> held, std::function<void()> onLeft = nullptr);
  ~Waiting();
  Waiting(const Waiting&) = delete;
  Waiting& operator=(const Waiting&) = delete;

  // Gives back what was held.
  std::shared_ptr<void> End();
  // Nobody looks any more: a late answer changes the game's state, but shows nothing.
  bool isLeft() const { return m_IsLeft; }

  static bool isAny() { return !m_All.empty(); }
  static void LeaveAll();

 private:
  static inline std::vector<Waiting*> m_All;

  std::shared_ptr<void> m_Held, m_BackKey;
  std::function<void()> m_OnLeft;
  bool m_IsLeft = false;
};

}  // namespace ui
