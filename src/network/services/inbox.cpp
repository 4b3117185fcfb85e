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
  m_Query = SortQuery(sort);
  GetEveryPage(std::move(onSuccess));
}

void MyPresentBoxes::GetPaging(Sort sort, OnPage<PresentBox> onSuccess, int pagingLimit, int pagingOffset) {
  Clear();
  m_Query = SortQuery(sort);
  GetJson(WithPage(std::move(onSuccess)), {.limit = pagingLimit, .offset = pagingOffset});
}

void MyPresentBoxes::DropNewPost(OnDone onSuccess) {
  Clear();
  m_Resource = "dropNew";
  PostJson(Repeat::Harmless, {}, WithNothing(std::move(onSuccess)));
}

void MyPresentBoxes::ReceivePost(std::vector<std::string> ids,
                                 OnData<records::PresentBoxes::ReceiveResult> onSuccess) {
  Clear();
  m_Resource = "receive2";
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
  m_Resource = "receive";
  PostJson(Repeat::ById, ReceiveRequest{std::move(ids)}, WithData(std::move(onSuccess)));
}

void MyMessageBoxes::ReceiveAllPost(OnReceived onSuccess) {
  Clear();
  m_Resource = "receiveAll";
  PostJson(Repeat::ById, {}, WithData(std::move(onSuccess)));
}

void MyMessageBoxes::ReadPost(std::vector<std::string> ids, OnReceived onSuccess) {
  Clear();
  m_Resource = "read";
  PostJson(Repeat::Harmless, ReceiveRequest{std::move(ids)}, WithData(std::move(onSuccess)));
}

void MyBadge::BadgeCountGet(Filter filter, OnData<records::BadgeCountResult> onSuccess) {
  Clear();
  m_Resource = "badgeCount";
  std::vector<std::string> filters;
  if (filter != Filter::AchievementUnlock) filters.push_back("present_box");
  if (filter != Filter::PresentBox) filters.push_back("achievement_unlock");
  m_Query = ListQuery("filters", filters);
  GetJson(WithData(std::move(onSuccess)));
}

}  // namespace network::services
