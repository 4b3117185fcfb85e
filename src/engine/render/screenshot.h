#pragma once

#include <deque>

#include "engine/render/camera.h"

namespace engine {

// Takes pictures with the camera on its object, which serves nothing else and draws only when it is asked:
// one picture a frame, as large as the screen. Renderer::Read brings one into memory, WritePng saves it.
class Screenshot : public Component {
 public:
  struct Request {
    glm::vec4 background{0};
    std::function<void(const std::shared_ptr<Texture>& picture)> onFinish;
  };
  void RequestTake(Request request);

  void OnCreate() override;

 private:
  Camera& camera() const { return *object().Get<Camera>(); }
  void Prepare();
  void Finish();

  std::deque<Request> requests_;
};

}  // namespace engine
