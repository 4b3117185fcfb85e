#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <unordered_map>

#include "engine/scene/ref.h"

namespace field {

// Interface for objects that build meshes when the BuildQueue calls them. They must also be engine::Tracked,
// as every component is, so that the queue can skip one that was destroyed while it waited.
class IBuilder {
 public:
  // Returns the number of vertices that it made.
  virtual std::size_t Build() = 0;

 protected:
  ~IBuilder() = default;
};

// Spreads the building of meshes over frames. A frame runs at most kMostBuilds builds, and starts no more
// once they have made kMaxVertices vertices. The highest priority comes first and, within a priority, the
// oldest request. Owned by the MeshBuilderDirector. Main thread only.
class BuildQueue {
 public:
  enum class Priority { Low = 0, Medium = 1, High = 2 };
  static constexpr int kMostBuilds = 32;
  static constexpr std::size_t kMaxVertices = 20'000;

  // Adds a request to call the builder. A builder has at most one request at each priority.
  void Add(engine::Ref<IBuilder> builder, Priority priority);
  // Withdraws the builder's request of the highest priority, and keeps its others.
  void Remove(const IBuilder* builder);
  bool Remove(Priority priority, const IBuilder* builder);

  // Runs the builds of one frame. A Build may add and remove requests.
  void Process();
  bool empty() const;

 private:
  struct Request {
    const IBuilder* key;  // address of the builder, kept even after its destruction
    engine::Ref<IBuilder> builder;
  };
  struct Requests {
    std::map<std::uint64_t, Request> waiting;  // keyed by number, which grows with every request
    std::unordered_map<const IBuilder*, std::uint64_t> numbers;
  };

  static std::size_t BuildFirst(Requests& requests);

  std::array<Requests, 3> requests_;  // one for each priority
  std::uint64_t next_ = 0;
};

}  // namespace field
