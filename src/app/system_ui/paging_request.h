#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <utility>
#include <vector>

namespace app {

// Requests the items of a long list from the server. The screen's model implements this.
template <class TResponse, class TSort, class TFilter>
struct IPaging {
  // `result` is null if the request has failed.
  using OnFinish = std::function<void(const TResponse* result, int totalCount)>;

  virtual ~IPaging() = default;
  virtual void GetPaging(int limit, int offset, OnFinish onFinish) = 0;

  TFilter filter{};
  TSort sort{};
};

// The position of the received items in the list.
struct PagingData {
  int totalCount = 0;  // 0 if nothing was requested
  int offset = 0;      // index of the first item
};

// Fetches a long list in packets of a fixed size while the player scrolls, each packet once. The screen that
// shows the list owns this; answers that arrive after the screen has closed, or after the list was reset, are
// dropped.
template <class TResponse, class TSort, class TFilter>
class PagingRequest {
 public:
  static constexpr int kMostAtOnce = 30;  // most items in a request; the first request may have more

  using Source = IPaging<TResponse, TSort, TFilter>;
  using OnBegin = typename Source::OnFinish;
  using OnPage = std::function<void(const TResponse* result, PagingData)>;

  explicit PagingRequest(std::shared_ptr<Source> paging) : paging_(std::move(paging)) {}

  void Initialize(int packetSize, int packetCount, OnBegin onFinish) {
    packetSize_ = packetSize;
    packetCount_ = packetCount;
    Initialize(std::move(onFinish));
  }
  // Reloads the list from its beginning: requests the first `packetCount` packets together.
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
  // Changes the filter and reloads the list. With nullopt, nothing changes, and `onFinish` gets no result.
  void ChangeFilter(const std::optional<TFilter>& filter, OnBegin onFinish) {
    Change(paging_->filter, filter, std::move(onFinish));
  }
  void ChangeSort(const std::optional<TSort>& sort, OnBegin onFinish) {
    Change(paging_->sort, sort, std::move(onFinish));
  }

  // Requests the missing packets around a packet that has scrolled into view.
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

  // Requests the packet of an item that has scrolled into view and, if the item is in the second half of the
  // packet, the next packet.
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
  // Returns the packets around an index that haven't been requested.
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
  std::set<int> asked_, seen_;  // packets that were requested, and packets that were visible
  std::shared_ptr<int> round_;  // replaced at each reset, so that old answers are dropped
};

}  // namespace app
