#pragma once

#include <string>
#include <vector>

#include "network/records/inbox.h"
#include "network/services/resource.h"

// Services for the player's presents and messages, and for how many of them are new.
namespace network::services {

// Base of resources that can also be read completely, page by page.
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
  void DropNewPost(OnDone onSuccess);  // marks all presents as seen
  void ReceivePost(std::vector<std::string> ids, OnData<records::PresentBoxes::ReceiveResult> onSuccess);
};

class MyMessageBoxes : public PagedRequest {
 public:
  using OnReceived = OnData<records::MessageBoxes::ReceiveResult>;

  MyMessageBoxes() : PagedRequest("/my/messageBoxes") {}
  void Get(OnEachPage<records::MyMessageBox> onSuccess);
  void GetPaging(OnPage<records::MyMessageBox> onSuccess, int pagingLimit, int pagingOffset);
  void ReceivePost(std::vector<std::string> ids, OnReceived onSuccess);  // also takes the attached presents
  void ReceiveAllPost(OnReceived onSuccess);
  void ReadPost(std::vector<std::string> ids, OnReceived onSuccess);  // only marks the messages as read
};

class MyBadge : public ApiRequest {
 public:
  enum class Filter { PresentBox, AchievementUnlock, All };

  MyBadge() : ApiRequest("/my/badge") {}
  void BadgeCountGet(Filter filter, OnData<records::BadgeCountResult> onSuccess);
};

}  // namespace network::services
