#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <utility>
#include <vector>

namespace app {

// Where a long list comes from: the model of a screen that asks the server for it.
template <class TResponse, class TSort, class TFilter>
struct IPaging {
  // Null without a result.
  using OnFinish = std::function<void(const TResponse* result, int totalCount)>;

  virtual ~IPaging() = default;
  virtual void GetPaging(int limit, int offset, OnFinish onFinish) = 0;

  TFilter filter{};
  TSort sort{};
};

// Where the delivered items belong.
struct PagingData {
  int totalCount = 0;  // 0: nothing was asked for
  int offset = 0;      // of the first item in the list
};

// Fetches a long list piece by piece, as the player scrolls to it. The list is cut into packets of a fixed
// number of items, and no packet is asked for twice. Owned by the screen that shows the list; answers that
// come after it has gone, or after the list began anew, reach nobody.
template <class TResponse, class TSort, class TFilter>
class PagingRequest {
 public:
  static constexpr int MAX_REQUEST_SIZE = 30;  // items at once, but for the first request

  using Source = IPaging<TResponse, TSort, TFilter>;
  using OnBegin = typename Source::OnFinish;
  using OnPage = std::function<void(const TResponse* result, PagingData)>;

  explicit PagingRequest(std::shared_ptr<Source> paging) : m_Paging(std::move(paging)) {}

  void Initialize(int packetSize, int packetCount, OnBegin onFinish) {
    m_PacketSize = packetSize;
    m_PacketCount = packetCount;
    Initialize(std::move(onFinish));
  }
  // The first packets, as many as a window has.
  void Initialize(OnBegin onFinish) {
    Clear();
    m_IsInitialized = true;
    for (int i = 0; i < m_PacketCount; ++i) m_LoadPacketIndexes.insert(i);
    m_RequestIndexes.insert(0);
    m_Paging->GetPaging(m_PacketSize * m_PacketCount, 0,
                        OfThisRound([this, onFinish](const TResponse* result, int totalCount) {
                          SetMaxIndex(totalCount);
                          onFinish(result, totalCount);
                        }));
  }
  void Refresh(OnBegin onFinish) { Initialize(std::move(onFinish)); }
  // Without a value nothing changes, and the answer is empty.
  void ChangeFilter(const std::optional<TFilter>& filter, OnBegin onFinish) {
    Change(m_Paging->filter, filter, std::move(onFinish));
  }
  void ChangeSort(const std::optional<TSort>& sort, OnBegin onFinish) {
    Change(m_Paging->sort, sort, std::move(onFinish));
  }

  // The packets around one that comes into sight, as far as they are missing.
  void Paging(int requestIndex, OnPage onFinish) {
    const int index = std::min(std::max(requestIndex, 0), m_MaxIndexCount - 1);
    const std::vector<int> missing =
        m_RequestIndexes.insert(index).second ? GetLoadIndexList(index) : std::vector<int>();
    if (missing.empty()) return onFinish(nullptr, {});
    const int first = missing.front(), count = missing.back() - first + 1, offset = first * m_PacketSize;
    for (int i = first; i < first + count; ++i) m_LoadPacketIndexes.insert(i);
    m_Paging->GetPaging(std::min(count * m_PacketSize, MAX_REQUEST_SIZE), offset,
                        OfThisRound([offset, onFinish](const TResponse* result, int totalCount) {
                          onFinish(result, {totalCount, offset});
                        }));
  }

  // The packet of an item that comes into sight and, from the middle on, the next one.
  void PagingAt(int item, const OnPage& onFinish) {
    Paging(item / m_PacketSize, onFinish);
    Paging((item + m_PacketSize / 2) / m_PacketSize, onFinish);
  }

  void Clear() {
    m_Round = std::make_shared<int>();
    m_IsInitialized = false;
    m_MaxIndexCount = 0;
    m_LoadPacketIndexes.clear();
    m_RequestIndexes.clear();
  }

  const TFilter& GetFilter() const { return m_Paging->filter; }
  const TSort& GetSort() const { return m_Paging->sort; }
  void SetMaxIndex(int totalCount) { m_MaxIndexCount = (totalCount + m_PacketSize - 1) / m_PacketSize; }
  // The packets of the window around one that were never asked for.
  std::vector<int> GetLoadIndexList(int index) const {
    const int end = std::min(index - m_PacketCount / 2 + m_PacketCount, m_MaxIndexCount);
    std::vector<int> missing;
    for (int i = std::max(end - m_PacketCount, 0); i < end; ++i) {
      if (!m_LoadPacketIndexes.contains(i)) missing.push_back(i);
    }
    return missing;
  }
  int packetSize() const { return m_PacketSize; }
  int packetCount() const { return m_PacketCount; }
  bool isInitialized() const { return m_IsInitialized; }

 private:
  template <class T>
  void Change(T& value, const std::optional<T>& to, OnBegin onFinish) {
    if (!to) return onFinish(nullptr, 0);
    value = *to;
    Refresh(std::move(onFinish));
  }
  OnBegin OfThisRound(OnBegin onFinish) const {
    return
        [round = std::weak_ptr(m_Round), onFinish = std::move(onFinish)](const TResponse* result, int count) {
          if (!round.expired()) onFinish(result, count);
        };
  }

  std::shared_ptr<Source> m_Paging;
  int m_PacketSize = 20, m_PacketCount = 5;
  int m_MaxIndexCount = -1;  // packets of the whole list
  bool m_IsInitialized = false;
  std::set<int> m_LoadPacketIndexes, m_RequestIndexes;  // asked for; dealt with
  std::shared_ptr<int> m_Round;                         // a new one for each beginning
};

}  // namespace app
