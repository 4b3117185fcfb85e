#include "network/services/inbox.h"

namespace network::services {

using records::MyMessageBox;
using records::ReceiveRequest;

namespace {

std::string SortQuery(MyPresentBoxes::Sort sort) {
  return sort == MyPresentBoxes::Sort::New ? "_sort=new" : "_sort=walk_stone";
}

}  // namespace

void MyPresentBoxes::Get(Sort sort, OnEachPage<PresentBox> onSuccess) {
  Clear();
  query_ = SortQuery(sort);
  GetEveryPage(std::move(onSuccess));
}

void MyPresentBoxes::GetPaging(Sort sort, OnPage<PresentBox> onSuccess, int pagingLimit, int pagingOffset) {
  Clear();
  query_ = SortQuery(sort);
  GetJson(WithPage(std::move(onSuccess)), {.limit = pagingLimit, .offset = pagingOffset});
}

void MyPresentBoxes::DropNewPost(OnDone onSuccess) {
  Clear();
  resource_ = "dropNew";
  PostJson(Repeat::Harmless, {}, WithNothing(std::move(onSuccess)));
}

void MyPresentBoxes::ReceivePost(std::vector<std::string> ids,
                                 OnData<records::PresentBoxes::ReceiveResult> onSuccess) {
  Clear();
  resource_ = "receive2";
  PostJson(Repeat::ById, ReceiveRequest{std::move(ids)}, WithData(std::move(onSuccess)));
}

void MyMessageBoxes::Get(OnEachPage<MyMessageBox> onSuccess) {
  Clear();
  GetEveryPage(std::move(onSuccess));
}

void MyMessageBoxes::GetPaging(OnPage<MyMessageBox> onSuccess, int pagingLimit, int pagingOffset) {
  Clear();
  GetJson(WithPage(std::move(onSuccess)), {.limit = pagingLimit, .offset = pagingOffset});
}

void MyMessageBoxes::ReceivePost(std::vector<std::string> ids, OnReceived onSuccess) {
  Clear();
  resource_ = "receive";
  PostJson(Repeat::ById, ReceiveRequest{std::move(ids)}, WithData(std::move(onSuccess)));
}

void MyMessageBoxes::ReceiveAllPost(OnReceived onSuccess) {
  Clear();
  resource_ = "receiveAll";
  PostJson(Repeat::ById, {}, WithData(std::move(onSuccess)));
}

void MyMessageBoxes::ReadPost(std::vector<std::string> ids, OnReceived onSuccess) {
  Clear();
  resource_ = "read";
  PostJson(Repeat::Harmless, ReceiveRequest{std::move(ids)}, WithData(std::move(onSuccess)));
}

void MyBadge::BadgeCountGet(Filter filter, OnData<records::BadgeCountResult> onSuccess) {
  Clear();
  resource_ = "badgeCount";
  std::vector<std::string> filters;
  if (filter != Filter::AchievementUnlock) filters.push_back("present_box");
  if (filter != Filter::PresentBox) filters.push_back("achievement_unlock");
  query_ = ListQuery("filters", filters);
  GetJson(WithData(std::move(onSuccess)));
}

}  // namespace network::services
