#pragma once

#include <deque>

#include "engine/render/camera.h"

namespace engine {

// Screenshot takes pictures with the camera on its object, one per frame and as large as the screen. That
// camera can't have another use, as it is only enabled for requests. Renderer::Read copies a picture to
// memory, and WritePng saves it.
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
