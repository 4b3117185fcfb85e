#pragma once

#include "field/queues/build_queue.h"
#include "framework/objects/singleton.h"

namespace field {

// Builds the meshes of blocks, a bounded number in a frame.
class MeshBuilderDirector : public framework::SingletonBehaviour<MeshBuilderDirector> {
 public:
  // Nothing happens while there is no director.
  static void AddIfExist(engine::Ref<IBuilder> builder, BuildQueue::Priority priority) {
    if (auto* director = instance()) director->m_Queue.Add(std::move(builder), priority);
  }
  static void RemoveIfExist(const IBuilder* builder) {
    if (auto* director = instance()) director->m_Queue.Remove(builder);
  }

  bool isBusy() const { return !m_Queue.empty(); }

  void OnUpdate() override { m_Queue.Process(); }

 private:
  BuildQueue m_Queue;
};

}  // namespace field
