#pragma once

#include "engine/scene/object.h"
#include "field/queues/build_queue.h"

namespace field {

// Builds the meshes of blocks, a bounded number in a frame.
class MeshBuilderDirector : public engine::Component {
 public:
  void Add(engine::Ref<IBuilder> builder, BuildQueue::Priority priority) {
    m_Queue.Add(std::move(builder), priority);
  }
  void Remove(const IBuilder* builder) { m_Queue.Remove(builder); }

  bool isBusy() const { return !m_Queue.empty(); }

  void OnUpdate() override { m_Queue.Process(); }

 private:
  BuildQueue m_Queue;
};

}  // namespace field
