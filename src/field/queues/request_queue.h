#pragma once

#include <algorithm>
#include <cstddef>
#include <deque>
#include <functional>
#include <unordered_map>
#include <utility>
#include <vector>

namespace field {

// Gathers ids until their owner calls Process, once a frame: that applies at most one reply and sends at most
// one batch. A batch is always taken from the front of the waiting ids; an id may limit the size of the batch
// it travels in. The owner's action sends the request and gives its reply to PushResult. Main thread only.
//
// T is an id, T2 an element of a reply. The action may hand ids back: they wait again, behind all others.
template <class T, class T2>
class ListReturnWork {
 public:
  using Action = std::function<void(const std::vector<T>& batch, std::vector<T>& handedBack)>;
  using Success = std::function<void(const std::vector<T2>& reply)>;

  ListReturnWork(std::size_t capacity, int count, Action action, Success success)
      : count_(count), action_(std::move(action)), success_(std::move(success)) {
    list_.reserve(capacity);
    tmp_.reserve(count);
  }

  // An id waits once. Adding it again can only tighten its limit; 0 is no limit.
  void Add(const T& t, int limitCount) {
    const auto [entry, added] = limitDictionary_.try_emplace(t, limitCount);
    if (added) {
      list_.push_back(t);
    } else if (limitCount > 0 && (entry->second == 0 || limitCount < entry->second)) {
      entry->second = limitCount;
    }
  }

  void Process() {
    ResponseProcess();
    if (processLock_ || list_.empty()) return;
    TakeBatch();
    if (action_) action_(tmp_, return_);
    for (const T& t : return_) {
      const auto limit = returnLimitDictionary_.find(t);
      Add(t, limit == returnLimitDictionary_.end() ? 0 : limit->second);
    }
  }

  // Applies a reply and sends nothing.
  void ResponseProcess() {
    if (responses_.empty()) return;
    const std::vector<T2> reply = std::move(responses_.front());
    responses_.pop_front();
    if (success_) success_(reply);
  }

  void PushResult(std::vector<T2> results) { responses_.push_back(std::move(results)); }

  // While locked, Process sends nothing but still applies replies.
  void ProcessLock() { processLock_ = true; }
  void ProcessUnlock() { processLock_ = false; }

  bool IsListEmpty() const { return list_.empty(); }

 private:
  void TakeBatch() {
    tmp_.clear();
    return_.clear();
    returnLimitDictionary_.clear();
    std::size_t size = std::min<std::size_t>(count_, list_.size());
    for (std::size_t i = 0; i < size; ++i) {
      const auto entry = limitDictionary_.find(list_[i]);
      const std::size_t limit = entry->second;
      if (limit > 0 && limit < size) {
        if (i >= limit) break;
        size = limit;
      }
      returnLimitDictionary_.insert(limitDictionary_.extract(entry));
      tmp_.push_back(list_[i]);
    }
    list_.erase(list_.begin(), list_.begin() + tmp_.size());
  }

  int count_;
  std::vector<T> list_;  // waiting, in the order of their first Add
  std::vector<T> tmp_;   // the batch being sent
  std::vector<T> return_;
  Action action_;
  Success success_;
  std::unordered_map<T, int> limitDictionary_;        // of the waiting ids
  std::unordered_map<T, int> returnLimitDictionary_;  // of the batch being sent
  bool processLock_ = false;
  std::deque<std::vector<T2>> responses_;
};

// A ListReturnWork for requests that take every id they are given.
template <class T, class T2>
class ListLimitWork : public ListReturnWork<T, T2> {
 public:
  using Action = std::function<void(const std::vector<T>& batch)>;

  ListLimitWork(std::size_t capacity, int count, Action action,
                typename ListReturnWork<T, T2>::Success success)
      : ListReturnWork<T, T2>(
            capacity, count,
            [action = std::move(action)](const std::vector<T>& batch, std::vector<T>&) {
              if (action) action(batch);
            },
            std::move(success)) {}
};

// A ListLimitWork without limits.
template <class T, class T2>
class ListWork : public ListLimitWork<T, T2> {
 public:
  using ListLimitWork<T, T2>::ListLimitWork;
  void Add(const T& t) { ListLimitWork<T, T2>::Add(t, 0); }
};

}  // namespace field
