#pragma once

#include "engine/scene/object.h"
#include "field/queues/build_queue.h"

namespace field {

// Builds the meshes of blocks, a bounded number in a frame.
class MeshBuilderDirector : public engine::Component {
 public:
  void Add(engine::Ref<IBuilder> builder, BuildQueue::Priority priority) {
    queue_.Add(std::move(builder), priority);
  }
  void Remove(const IBuilder* builder) { queue_.Remove(builder); }

  bool isBusy() const { return !queue_.empty(); }

  void OnUpdate() override { queue_.Process(); }

 private:
  BuildQueue queue_;
};

}  // namespace field
