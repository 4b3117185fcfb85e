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
  static constexpr int kMostAtOnce = 30;  // items at once, but for the first request

  using Source = IPaging<TResponse, TSort, TFilter>;
  using OnBegin = typename Source::OnFinish;
  using OnPage = std::function<void(const TResponse* result, PagingData)>;

  explicit PagingRequest(std::shared_ptr<Source> paging) : paging_(std::move(paging)) {}

  void Initialize(int packetSize, int packetCount, OnBegin onFinish) {
    packetSize_ = packetSize;
    packetCount_ = packetCount;
    Initialize(std::move(onFinish));
  }
  // Asks for the first packets, as many as a window has.
  void Initialize(OnBegin onFinish) {
    Clear();
    isInitialized_ = true;
    for (int i = 0; i < packetCount_; ++i) asked_.insert(i);
    seen_.insert(0);
    paging_->GetPaging(packetSize_ * packetCount_, 0,
                       OfThisRound([this, onFinish](const TResponse* result, int totalCount) {
                         SetTotalCount(totalCount);
                         onFinish(result, totalCount);
                       }));
  }
  void Refresh(OnBegin onFinish) { Initialize(std::move(onFinish)); }
  // Without a value nothing changes, and the answer is empty.
  void ChangeFilter(const std::optional<TFilter>& filter, OnBegin onFinish) {
    Change(paging_->filter, filter, std::move(onFinish));
  }
  void ChangeSort(const std::optional<TSort>& sort, OnBegin onFinish) {
    Change(paging_->sort, sort, std::move(onFinish));
  }

  // Asks for the packets around one that comes into sight, as far as they are missing.
  void Paging(int requestIndex, OnPage onFinish) {
    const int index = std::min(std::max(requestIndex, 0), packetsInList_ - 1);
    const std::vector<int> missing =
        seen_.insert(index).second ? GetMissingAround(index) : std::vector<int>();
    if (missing.empty()) return onFinish(nullptr, {});
    const int first = missing.front(), count = missing.back() - first + 1, offset = first * packetSize_;
    for (int i = first; i < first + count; ++i) asked_.insert(i);
    paging_->GetPaging(std::min(count * packetSize_, kMostAtOnce), offset,
                       OfThisRound([offset, onFinish](const TResponse* result, int totalCount) {
                         onFinish(result, {totalCount, offset});
                       }));
  }

  // Asks for the packet of an item that comes into sight and, from the middle on, the next one.
  void PagingAt(int item, const OnPage& onFinish) {
    Paging(item / packetSize_, onFinish);
    Paging((item + packetSize_ / 2) / packetSize_, onFinish);
  }

  void Clear() {
    round_ = std::make_shared<int>();
    isInitialized_ = false;
    packetsInList_ = 0;
    asked_.clear();
    seen_.clear();
  }

  const TFilter& GetFilter() const { return paging_->filter; }
  const TSort& GetSort() const { return paging_->sort; }
  void SetTotalCount(int totalCount) { packetsInList_ = (totalCount + packetSize_ - 1) / packetSize_; }
  // The packets of the window around one that were never asked for.
  std::vector<int> GetMissingAround(int index) const {
    const int end = std::min(index - packetCount_ / 2 + packetCount_, packetsInList_);
    std::vector<int> missing;
    for (int i = std::max(end - packetCount_, 0); i < end; ++i) {
      if (!asked_.contains(i)) missing.push_back(i);
    }
    return missing;
  }
  int packetSize() const { return packetSize_; }
  int packetCount() const { return packetCount_; }
  bool isInitialized() const { return isInitialized_; }

 private:
  template <class T>
  void Change(T& value, const std::optional<T>& to, OnBegin onFinish) {
    if (!to) return onFinish(nullptr, 0);
    value = *to;
    Refresh(std::move(onFinish));
  }
  OnBegin OfThisRound(OnBegin onFinish) const {
    return
        [round = std::weak_ptr(round_), onFinish = std::move(onFinish)](const TResponse* result, int count) {
          if (!round.expired()) onFinish(result, count);
        };
  }

  std::shared_ptr<Source> paging_;
  int packetSize_ = 20, packetCount_ = 5;
  int packetsInList_ = -1;
  bool isInitialized_ = false;
  std::set<int> asked_, seen_;  // of packets; those that came into sight
  std::shared_ptr<int> round_;  // a new one for each beginning
};

}  // namespace app
