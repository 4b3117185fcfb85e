#pragma once

#include <functional>
#include <memory>

#include "engine/scene/engine.h"

namespace engine {

// Answers delivers the answers of a service on the main thread, at the start of the next frame, and never
// inside the call that asked. Each service has one as a member: answers that still wait when the service is
// destroyed are dropped.
class Answers {
 public:
  void Post(std::function<void()> answer) {
    Engine::Current().Post([life = std::weak_ptr(life_), answer = std::move(answer)] {
      if (!life.expired()) answer();
    });
  }
  std::weak_ptr<char> life() const { return life_; }  // expires with the service

 private:
  std::shared_ptr<char> life_ = std::make_shared<char>();
};

}  // namespace engine
