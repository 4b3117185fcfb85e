#include "ui/roots/waiting.h"

#include <algorithm>

#include "framework/objects/call.h"
#include "ui/roots/back_key.h"

namespace ui {

Waiting::Waiting(std::shared_ptr<void> held, std::function<void()> onLeft)
    : held_(std::move(held)), backKey_(BackKey::Hold()), onLeft_(std::move(onLeft)) {
  all_.push_back(this);
}

Waiting::~Waiting() { End(); }

std::shared_ptr<void> Waiting::End() {
  std::erase(all_, this);
  backKey_ = nullptr;
  return std::exchange(held_, nullptr);
}

bool Waiting::isAny(bool Wait::* kind) {
  return std::ranges::any_of(all_, [kind](const Waiting* each) { return each->*kind; });
}

// Ends all waits because the player stops waiting. The callbacks come last, as they may start or end other
// waits.
void Waiting::LeaveAll() {
  std::vector<std::function<void()>> left;
  while (!all_.empty()) {
    Waiting& waiting = *all_.back();
    waiting.isLeft = true;
    left.push_back(std::move(waiting.onLeft_));
    waiting.End();
    waiting.next.clear();
  }
  for (const auto& onLeft : left) engine::Try("left wait", [&] { framework::Call(onLeft); });
}

}  // namespace ui
