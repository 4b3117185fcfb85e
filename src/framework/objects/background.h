#pragma once

#include <functional>
#include <memory>

#include "engine/log/exceptions.h"
#include "engine/scene/engine.h"
#include "framework/objects/scene_search.h"
#include "framework/objects/singleton.h"
#include "framework/threads/thread_pool.h"

namespace framework {

// Runs work that would hold up a frame on separate threads. The threads end with the scene, before the
// engine, which receives their results.
class Background : public SingletonBehaviour<Background> {
 public:
  // Runs `job` on another thread and passes its result to `then` in a later frame, or an empty result if the
  // job throws. `then` is moved between the threads, so that its captures are never destroyed on the other
  // one. That is why it is a std::function: a lambda with constant members would be copied.
  template <class Job>
  static void Run(Job job, std::function<void(const std::invoke_result_t<Job>&)> then) {
    if (instance() == nullptr) {
      engine::Object& object = engine::Object::Create("Background");
      object.Add<StaticObject>();
      object.Add<Background>();
    }
    instance()->threads_.AddJob([job = std::move(job), then = std::move(then),
                                 game = std::weak_ptr(instance()->game_),
                                 &engine = engine::Engine::Current()]() mutable {
      std::invoke_result_t<Job> result{};
      engine::Try("background work", [&] { result = job(); });
      engine.Post([result = std::move(result), then = std::move(then), game = std::move(game)] {
        if (!game.expired()) then(result);
      });
    });
  }

  // Called when the game is torn down: jobs that are still running no longer call `then`.
  void Detach() { game_ = std::make_shared<int>(); }

 private:
  std::shared_ptr<void> game_ = std::make_shared<int>();
  ThreadPool threads_{2};
};

}  // namespace framework
