#pragma once

#include <algorithm>
#include <cstddef>
#include <deque>
#include <functional>
#include <unordered_map>
#include <utility>
#include <vector>

namespace field {

// Collects ids and requests them from the server in batches. The owner calls Process once a frame, which
// applies at most one reply and sends at most one batch, taken from the front of the waiting ids. An id may
// limit the size of its batch. The owner's `action` sends the request and passes the reply to PushResult; it
// may hand ids back, which then wait again behind all others. Main thread only.
//
// State is an element of a reply.
template <class Id, class State>
class ListReturnWork {
 public:
  using Action = std::function<void(const std::vector<Id>& batch, std::vector<Id>& handedBack)>;
  using Success = std::function<void(const std::vector<State>& reply)>;

  ListReturnWork(std::size_t capacity, int count, Action action, Success success)
      : batchSize_(count), action_(std::move(action)), success_(std::move(success)) {
    waiting_.reserve(capacity);
    batch_.reserve(count);
  }

  // Adds an id, unless it is waiting already. `batchLimit` is the largest size of a batch that contains the
  // id, or 0 for no limit. Adding the id again can only lower its limit.
  void Add(const Id& id, int batchLimit) {
    const auto [entry, added] = limits_.try_emplace(id, batchLimit);
    if (added) {
      waiting_.push_back(id);
    } else if (batchLimit > 0 && (entry->second == 0 || batchLimit < entry->second)) {
      entry->second = batchLimit;
    }
  }

  void Process() {
    ProcessReply();
    if (processLock_ || waiting_.empty()) return;
    TakeBatch();
    if (action_) action_(batch_, handedBack_);
    for (const Id& id : handedBack_) {
      const auto limit = batchLimits_.find(id);
      Add(id, limit == batchLimits_.end() ? 0 : limit->second);
    }
  }

  // Applies the next reply, and sends nothing. Returns whether there was one.
  bool ProcessReply() {
    if (responses_.empty()) return false;
    const std::vector<State> reply = std::move(responses_.front());
    responses_.pop_front();
    if (success_) success_(reply);
    return true;
  }

  void PushResult(std::vector<State> results) { responses_.push_back(std::move(results)); }

  // While locked, Process sends nothing but still applies replies.
  void ProcessLock() { processLock_ = true; }
  void ProcessUnlock() { processLock_ = false; }

  bool IsListEmpty() const { return waiting_.empty(); }

 private:
  void TakeBatch() {
    batch_.clear();
    handedBack_.clear();
    batchLimits_.clear();
    std::size_t size = std::min<std::size_t>(batchSize_, waiting_.size());
    for (std::size_t i = 0; i < size; ++i) {
      const auto entry = limits_.find(waiting_[i]);
      const std::size_t limit = entry->second;
      if (limit > 0 && limit < size) {
        if (i >= limit) break;
        size = limit;
      }
      batchLimits_.insert(limits_.extract(entry));
      batch_.push_back(waiting_[i]);
    }
    waiting_.erase(waiting_.begin(), waiting_.begin() + batch_.size());
  }

  int batchSize_;
  std::vector<Id> waiting_;  // ids in the order of their first Add
  std::vector<Id> batch_;
  std::vector<Id> handedBack_;
  Action action_;
  Success success_;
  std::unordered_map<Id, int> limits_;       // limits of the waiting ids
  std::unordered_map<Id, int> batchLimits_;  // limits of the batch being sent
  bool processLock_ = false;
  std::deque<std::vector<State>> responses_;
};

// Requests ids in batches like ListReturnWork, but its action can't hand ids back.
template <class Id, class State>
class ListLimitWork : public ListReturnWork<Id, State> {
 public:
  using Action = std::function<void(const std::vector<Id>& batch)>;

  ListLimitWork(std::size_t capacity, int count, Action action,
                typename ListReturnWork<Id, State>::Success success)
      : ListReturnWork<Id, State>(
            capacity, count,
            [action = std::move(action)](const std::vector<Id>& batch, std::vector<Id>&) {
              if (action) action(batch);
            },
            std::move(success)) {}
};

// Requests ids in batches like ListLimitWork, but an id can't limit the size of its batch.
template <class Id, class State>
class ListWork : public ListLimitWork<Id, State> {
 public:
  using ListLimitWork<Id, State>::ListLimitWork;
  void Add(const Id& id) { ListLimitWork<Id, State>::Add(id, 0); }
};

}  // namespace field
