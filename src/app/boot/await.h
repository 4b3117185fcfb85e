#pragma once

#include <memory>

#include "engine/scene/routine.h"

namespace app {

// Starts a call and waits until it reports that it has finished, with any result:
//   co_await Await([](auto done) { SceneLoader::instance()->Load("Map", false, done); });
template <class Start>
engine::Steps Await(Start start) {
  const auto isDone = std::make_shared<bool>(false);
  start([isDone](const auto&...) { *isDone = true; });
  co_await engine::Until{[isDone] { return *isDone; }};
}

}  // namespace app
