#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/objects/singleton.h"

namespace app {

// Loads engine scenes between two frames and reports when they are loaded. One object of the first scene owns
// it.
class SceneLoader : public framework::SingletonBehaviour<SceneLoader> {
 public:
  void Load(const std::string& levelName, bool isAdditive, std::function<void()> onFinish);

  void OnUpdate() override;

 private:
  struct Request {
    std::function<void()> onFinish;
    std::shared_ptr<const bool> isDone;
  };
  std::vector<Request> requests_;
};

}  // namespace app
