#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/log/exceptions.h"
#include "engine/scene/ref.h"

namespace engine {

// A list of listeners. Raise calls those that were in the list when it began, so that a listener may remove
// itself, all others, or the event's owner. A failing listener is logged and does not stop the next.
template <class... Args>
class Event {
 public:
  using Listener = std::function<void(Args...)>;
  using Id = std::uint64_t;

  // Adds a listener that survives RemoveAll: for template builders.
  void AddFixed(Listener listener) { Insert({0, std::move(listener)}); }

  Id Add(Listener listener) {
    const Id id = ++last_;
    Insert({id, std::move(listener)});
    return id;
  }
  // Adds a listener that is called as long as its owner exists.
  template <class Owner>
  Id Add(Owner& owner, Listener listener) {
    return Add([ref = Ref<Owner>(owner), listener = std::move(listener)](Args... args) {
      if (ref) listener(args...);
    });
  }
  void Remove(Id id) {
    RemoveIf([id](const Entry& e) { return e.id == id && id != 0; });
  }
  void RemoveAll() {
    RemoveIf([](const Entry& e) { return e.id != 0; });
  }
  bool empty() const { return entries_ == nullptr || entries_->empty(); }

  void Raise(Args... args) const {
    const auto entries = entries_;
    if (entries == nullptr) return;
    for (const Entry& e : *entries) {
      Try("event listener", [&] { e.listener(args...); });
    }
  }

 private:
  struct Entry {
    Id id;
    Listener listener;
  };
  using Entries = std::vector<Entry>;

  void Insert(Entry entry) {
    auto next = entries_ == nullptr ? std::make_shared<Entries>() : std::make_shared<Entries>(*entries_);
    next->push_back(std::move(entry));
    entries_ = std::move(next);
  }
  template <class F>
  void RemoveIf(F drop) {
    if (empty()) return;
    auto next = std::make_shared<Entries>(*entries_);
    std::erase_if(*next, drop);
    entries_ = std::move(next);
  }

  std::shared_ptr<const Entries> entries_;
  Id last_ = 0;
};

}  // namespace engine
