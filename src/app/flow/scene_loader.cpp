#include "app/flow/scene_loader.h"

#include "engine/log/exceptions.h"
#include "framework/objects/call.h"

namespace app {

using engine::Engine;

// Loads the scene after the current call, because the caller may belong to an object that the new scene
// replaces.
void SceneLoader::Load(const std::string& levelName, bool isAdditive, std::function<void()> onFinish) {
  const auto done = std::make_shared<bool>(false);
  Engine::Current().Post([=] {
    engine::Try("scene " + levelName, [&] {
      Engine::Current().LoadScene(levelName,
                                  isAdditive ? Engine::SceneMode::Add : Engine::SceneMode::Replace);
    });
    *done = true;
  });
  requests_.push_back({std::move(onFinish), done});
}

void SceneLoader::OnUpdate() {
  for (std::size_t i = 0; i < requests_.size();) {
    if (!*requests_[i].isDone) {
      ++i;
      continue;
    }
    const Request request = std::move(requests_[i]);
    requests_.erase(requests_.begin() + i);
    engine::Try("scene loaded", [&] { framework::Call(request.onFinish); });
  }
}

}  // namespace app
