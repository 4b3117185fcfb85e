#pragma once

#include <string>
#include <vector>

#include "network/records/inbox.h"
#include "network/services/resource.h"

// What waits for the player: presents, messages, and how many of them are new.
namespace network::services {

// A resource that is also read as a whole, page by page.
class PagedRequest : public ApiRequest {
 public:
  template <class T>
  using OnEachPage = std::function<void(const std::vector<T>& values, bool last)>;

 protected:
  static constexpr int kPageSize = 30;
  using ApiRequest::ApiRequest;

  template <class T>
  void GetEveryPage(OnEachPage<T> onPage, int offset = 0) {
    GetJson<Paging<T>>(
        [this, onPage, next = offset + kPageSize](const std::optional<Paging<T>>& reply) {
          const auto& page = framework::Required(framework::Required(reply).data);
          const bool last = next >= page.totalCount;
          framework::Call(onPage, page.values, last);
          if (!last) GetEveryPage(onPage, next);
        },
        {.limit = kPageSize, .offset = offset});
  }
};

class MyPresentBoxes : public PagedRequest {
 public:
  using PresentBox = records::PresentBoxes::PresentBoxAndIsNew;
  enum class Sort { New, Walk_stone };

  MyPresentBoxes() : PagedRequest("/my/presentBoxes") {}
  void Get(Sort sort, OnEachPage<PresentBox> onSuccess);
  void GetPaging(Sort sort, OnPage<PresentBox> onSuccess, int pagingLimit, int pagingOffset);
  void DropNewPost(OnDone onSuccess);  // the player has seen them all
  void ReceivePost(std::vector<std::string> ids, OnData<records::PresentBoxes::ReceiveResult> onSuccess);
};

class MyMessageBoxes : public PagedRequest {
 public:
  using OnReceived = OnData<records::MessageBoxes::ReceiveResult>;

  MyMessageBoxes() : PagedRequest("/my/messageBoxes") {}
  void Get(OnEachPage<records::MyMessageBox> onSuccess);
  void GetPaging(OnPage<records::MyMessageBox> onSuccess, int pagingLimit, int pagingOffset);
  void ReceivePost(std::vector<std::string> ids, OnReceived onSuccess);  // with what came along
  void ReceiveAllPost(OnReceived onSuccess);
  void ReadPost(std::vector<std::string> ids, OnReceived onSuccess);  // only marks them
};

class MyBadge : public ApiRequest {
 public:
  enum class Filter { PresentBox, AchievementUnlock, All };

  MyBadge() : ApiRequest("/my/badge") {}
  void BadgeCountGet(Filter filter, OnData<records::BadgeCountResult> onSuccess);
};

}  // namespace network::services
