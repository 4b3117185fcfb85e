#pragma once

#include <algorithm>
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/scene/ref.h"

namespace engine {

// Logs an exception after which the game goes on. One that keeps coming is logged again only after 10, 100,
// 1000 … times. Any thread may call this.
void LogException(const std::string& where, const std::exception& exception);
// Sets who else gets each line that LogException logs, on the thread that calls it. Null: nobody.
void ReportExceptionsTo(std::function<void(const std::string& line)> listener);

// Runs an action and logs its exception under `what`, so that the game goes on. Returns false if it threw.
bool Try(std::string_view what, const std::function<void()>& action);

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
