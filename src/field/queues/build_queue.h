#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <unordered_map>

#include "engine/scene/ref.h"

namespace field {

// Something that builds meshes when its turn comes. Implementers are also engine::Tracked, as every component
// is, so that one destroyed while it waits is left out.
class IBuilder {
 public:
  // Answers how many vertices it made.
  virtual std::size_t Build() = 0;

 protected:
  ~IBuilder() = default;
};

// Spreads the building of meshes over frames: at most 32 builds each, and none more once they have made as
// many vertices as a frame has time for; the highest priority first and, within one, in the order of the
// requests. Owned by the mesh builder director. Main thread only.
class BuildQueue {
 public:
  enum class Priority { Low = 0, Medium = 1, High = 2 };
  static constexpr int kMostBuilds = 32;
  static constexpr std::size_t kMaxVertices = 20'000;

  // A builder waits at most once at each priority.
  void Add(engine::Ref<IBuilder> builder, Priority priority);
  // Withdraws the request of the highest priority only.
  void Remove(const IBuilder* builder);
  bool Remove(Priority priority, const IBuilder* builder);

  // One frame's builds. A Build may add and remove requests.
  void Process();
  bool empty() const;

 private:
  struct Request {
    const IBuilder* key;  // known even when the builder is gone
    engine::Ref<IBuilder> builder;
  };
  struct Requests {
    std::map<std::uint64_t, Request> waiting;  // by number, rising with every request
    std::unordered_map<const IBuilder*, std::uint64_t> numbers;
  };

  static std::size_t BuildFirst(Requests& requests);

  std::array<Requests, 3> requests_;  // by priority
  std::uint64_t next_ = 0;
};

}  // namespace field
