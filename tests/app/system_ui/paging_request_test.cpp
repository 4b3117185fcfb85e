/*
 * Tests how a long list is fetched in packets as the player scrolls. The fake list notes each
 * request and holds its callback back until Answer(), so a test can scroll, change the filter or
 * destroy the pager while an answer is still due. Initialize() asks for the first packets, and its
 * answer brings the count that limits later requests.
 */
#include "app/system_ui/paging_request.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

// A list of `count` items, which answers when the test calls Answer().
struct List : IPaging<int, int, std::string> {
  void GetPaging(int limit, int offset, OnFinish onFinish) override {
    requests.emplace_back(limit, offset);
    waiting.push_back(std::move(onFinish));
  }
  void Answer() {
    // The callbacks are taken out first, so a request made by one of them waits for the next
    // Answer() and doesn't change the vector during the loop.
    for (const auto& onFinish : std::exchange(waiting, {})) onFinish(&count, count);
  }
  auto TakeRequests() { return std::exchange(requests, {}); }

  int count = 200;
  std::vector<std::pair<int, int>> requests;
  std::vector<OnFinish> waiting;
};

struct PagingRequestTest : testing::Test {
  void Page(int index) {
    pages->Paging(index, [this](const int* result, PagingData data) {
      // A call that brings no packet is noted as -1.
      delivered.push_back(result != nullptr ? data.offset : -1);
    });
  }
  std::shared_ptr<List> list = std::make_shared<List>();
  std::optional<PagingRequest<int, int, std::string>> pages{list};
  std::vector<int> delivered;
  int begun = 0;
  std::function<void(const int*, int)> begin = [this](const int*, int) { ++begun; };
};

TEST_F(PagingRequestTest, AsksForEachPacketOnceAsItComesIntoSight) {
  pages->Initialize(30, 1, begin);
  list->Answer();
  EXPECT_THAT(list->TakeRequests(), ElementsAre(Pair(30, 0)));
  // With 200 items the last packet is 6, so index 9 becomes offset 6 * 30 = 180. The second 3 is
  // already on its way and -4 needs nothing new, so both get null at once, ahead of the real
  // answers.
  for (const int index : {3, 3, 9, -4}) Page(index);
  EXPECT_THAT(list->TakeRequests(), ElementsAre(Pair(30, 90), Pair(30, 180)));
  list->Answer();
  EXPECT_THAT(delivered, ElementsAre(-1, -1, 90, 180));
}

// Even after a jump in the list, all visible items must be loaded.
TEST_F(PagingRequestTest, AsksForThePacketOfAnItemAndSoonForTheNext) {
  pages->Initialize(30, 1, begin);
  list->Answer();
  list->TakeRequests();
  // Item 104 lies in the packet from 90 on. Item 105 is halfway through it, so the packet from 120
  // is fetched too. Item 199 is in the last packet and has no next one.
  for (const int item : {104, 105, 199}) {
    pages->PagingAt(item, [](auto...) {});
  }
  EXPECT_THAT(list->TakeRequests(), ElementsAre(Pair(30, 90), Pair(30, 120), Pair(30, 180)));
}

TEST_F(PagingRequestTest, WindowEndsWithTheList) {
  list->count = 116;
  pages->Initialize(10, 5, begin);
  list->Answer();
  EXPECT_THAT(list->TakeRequests(), ElementsAre(Pair(50, 0)));
  // 116 items make packets 0 to 11, of which 0 to 4 came with the first request. Five packets
  // around 11 are moved back to 7 to 11; around 5 they are 3 to 7, of which 3 and 4 are there.
  EXPECT_THAT(pages->GetMissingAround(11), ElementsAre(7, 8, 9, 10, 11));
  EXPECT_THAT(pages->GetMissingAround(5), ElementsAre(5, 6, 7));
  EXPECT_THAT(pages->GetMissingAround(0), IsEmpty());
}

TEST_F(PagingRequestTest, AnswersOfAnEarlierListReachNobody) {
  pages->Initialize(30, 1, begin);
  list->Answer();
  Page(3);
  pages->ChangeFilter("new", begin);
  EXPECT_EQ(list->filter, "new");
  pages->ChangeSort(std::nullopt, [](const int* result, int count) {
    EXPECT_EQ(result, nullptr);
    EXPECT_EQ(count, 0);
  });
  list->Answer();
  EXPECT_THAT(delivered, IsEmpty());
  // One call is from Initialize() and one from ChangeFilter(), whose answer still counts after the
  // ChangeSort() without a sort.
  EXPECT_EQ(begun, 2);
  Page(3);
  // The list outlives the pager and still holds its callback, which must then do nothing.
  pages.reset();
  list->Answer();
  EXPECT_THAT(delivered, IsEmpty());
}

}  // namespace
}  // namespace app
