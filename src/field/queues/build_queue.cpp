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
    // Another builder stood at this address and was destroyed while it waited.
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

// Takes the request out before its builder runs, which may queue itself anew.
std::size_t BuildQueue::BuildFirst(Requests& requests) {
  const Request request = std::move(requests.waiting.extract(requests.waiting.begin()).mapped());
  requests.numbers.erase(request.key);
  return request.builder ? request.builder->Build() : 0;
}

}  // namespace field
