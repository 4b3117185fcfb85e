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
      : m_Count(count), m_Action(std::move(action)), m_Success(std::move(success)) {
    m_List.reserve(capacity);
    m_Tmp.reserve(count);
  }

  // An id waits once. Adding it again can only tighten its limit; 0 is no limit.
  void Add(const T& t, int limitCount) {
    const auto [entry, added] = m_LimitDictionary.try_emplace(t, limitCount);
    if (added) {
      m_List.push_back(t);
    } else if (limitCount > 0 && (entry->second == 0 || limitCount < entry->second)) {
      entry->second = limitCount;
    }
  }

  void Process() {
    ResponseProcess();
    if (m_ProcessLock || m_List.empty()) return;
    TakeBatch();
    if (m_Action) m_Action(m_Tmp, m_Return);
    for (const T& t : m_Return) {
      const auto limit = m_ReturnLimitDictionary.find(t);
      Add(t, limit == m_ReturnLimitDictionary.end() ? 0 : limit->second);
    }
  }

  // Applies a reply and sends nothing.
  void ResponseProcess() {
    if (m_Responses.empty()) return;
    const std::vector<T2> reply = std::move(m_Responses.front());
    m_Responses.pop_front();
    if (m_Success) m_Success(reply);
  }

  void PushResult(std::vector<T2> results) { m_Responses.push_back(std::move(results)); }

  // While locked, Process sends nothing but still applies replies.
  void ProcessLock() { m_ProcessLock = true; }
  void ProcessUnlock() { m_ProcessLock = false; }

  bool IsListEmpty() const { return m_List.empty(); }

 private:
  void TakeBatch() {
    m_Tmp.clear();
    m_Return.clear();
    m_ReturnLimitDictionary.clear();
    std::size_t size = std::min<std::size_t>(m_Count, m_List.size());
    for (std::size_t i = 0; i < size; ++i) {
      const auto entry = m_LimitDictionary.find(m_List[i]);
      const std::size_t limit = entry->second;
      if (limit > 0 && limit < size) {
        if (i >= limit) break;
        size = limit;
      }
      m_ReturnLimitDictionary.insert(m_LimitDictionary.extract(entry));
      m_Tmp.push_back(m_List[i]);
    }
    m_List.erase(m_List.begin(), m_List.begin() + m_Tmp.size());
  }

  int m_Count;
  std::vector<T> m_List;  // waiting, in the order of their first Add
  std::vector<T> m_Tmp;   // the batch being sent
  std::vector<T> m_Return;
  Action m_Action;
  Success m_Success;
  std::unordered_map<T, int> m_LimitDictionary;        // of the waiting ids
  std::unordered_map<T, int> m_ReturnLimitDictionary;  // of the batch being sent
  bool m_ProcessLock = false;
  std::deque<std::vector<T2>> m_Responses;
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
