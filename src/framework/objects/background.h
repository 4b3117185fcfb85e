#pragma once

#include <functional>
#include <memory>

#include "engine/scene/engine.h"
#include "engine/scene/event.h"
#include "framework/objects/scene_search.h"
#include "framework/objects/singleton.h"
#include "framework/threads/thread_pool.h"

namespace framework {

// Work that would hold up a frame, done on threads of its own. They end with the scene, before the engine
// that takes their answers.
class Background : public SingletonBehaviour<Background> {
 public:
  // `then` gets what the job returns in a later frame; of one that throws, an empty result. It moves along,
  // so that what it holds never ends on another thread; a function does, but a lambda with constant members
  // would be copied.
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

  // The game is torn down: what is under way answers nobody.
  void Detach() { game_ = std::make_shared<int>(); }

 private:
  std::shared_ptr<void> game_ = std::make_shared<int>();
  ThreadPool threads_{2};
};

}  // namespace framework
