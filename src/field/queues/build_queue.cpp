#include "field/queues/build_queue.h"

#include <algorithm>
#include <utility>

namespace field {

void BuildQueue::Add(engine::Ref<IBuilder> builder, Priority priority) {
  const IBuilder* key = &*builder;
  Requests& requests = requests_[static_cast<int>(priority)];
  const auto [number, added] = requests.numbers.try_emplace(key, next_);
  if (!added) {
    if (requests.waiting.at(number->second).builder) return;
    // Drops the old request of a builder that was destroyed while it waited, and had the same address.
    requests.waiting.erase(number->second);
    number->second = next_;
  }
  requests.waiting.emplace(next_++, Request{key, std::move(builder)});
}

void BuildQueue::Remove(const IBuilder* builder) {
  for (Priority priority : {Priority::High, Priority::Medium, Priority::Low}) {
    if (Remove(priority, builder)) return;
  }
}

bool BuildQueue::Remove(Priority priority, const IBuilder* builder) {
  Requests& requests = requests_[static_cast<int>(priority)];
  const auto number = requests.numbers.find(builder);
  if (number == requests.numbers.end()) return false;
  requests.waiting.erase(number->second);
  requests.numbers.erase(number);
  return true;
}

void BuildQueue::Process() {
  int builds = 0;
  std::size_t vertices = 0;
  for (Priority priority : {Priority::High, Priority::Medium, Priority::Low}) {
    Requests& requests = requests_[static_cast<int>(priority)];
    for (; builds < kMostBuilds && vertices < kMaxVertices && !requests.waiting.empty(); ++builds)
      vertices += BuildFirst(requests);
  }
}

bool BuildQueue::empty() const {
  return std::ranges::all_of(requests_, [](const Requests& requests) { return requests.waiting.empty(); });
}

// Removes the request before its builder runs, because the builder may add itself again.
std::size_t BuildQueue::BuildFirst(Requests& requests) {
  const Request request = std::move(requests.waiting.extract(requests.waiting.begin()).mapped());
  requests.numbers.erase(request.key);
  return request.builder ? request.builder->Build() : 0;
}

}  // namespace field
