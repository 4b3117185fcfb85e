#include "field/queues/request_queue.h"

#include <gmock/gmock.h>

#include <string>

namespace {

using namespace field;
using testing::ElementsAre;
using testing::IsEmpty;

using Ids = std::vector<std::string>;
struct Waiting {
  std::string id;
  int limit = 0;
};

Ids Numbered(int first, int last) {
  Ids ids;
  for (int i = first; i <= last; ++i) ids.push_back(std::to_string(i));
  return ids;
}

TEST(ListLimitWork, SendsPrefixesThatKeepEveryLimit) {
  const struct {
    const char* what;
    int count;
    std::vector<Waiting> added;
    std::vector<Ids> batches;
  } cases[] = {
      {"a limit not above its place waits and holds back the rest",
       128,
       {{"A"}, {"B"}, {"C"}, {"D", 3}, {"E"}},
       {{"A", "B", "C"}, {"D", "E"}}},
      {"a limit at the front shortens the batch",
       128,
       {{"D", 3}, {"A"}, {"B"}, {"C"}, {"E"}},
       {{"D", "A", "B"}, {"C", "E"}}},
      {"limit 1 travels alone", 128, {{"A"}, {"B", 1}, {"C"}}, {{"A"}, {"B"}, {"C"}}},
      {"the count cuts", 2, {{"A"}, {"B"}, {"C"}, {"D"}, {"E"}}, {{"A", "B"}, {"C", "D"}, {"E"}}},
      {"limits at or above the batch size do not matter",
       2,
       {{"A", 2}, {"B", 9}, {"C"}},
       {{"A", "B"}, {"C"}}},
      {"an id waits once, in its first place", 9, {{"A"}, {"B"}, {"A"}}, {{"A", "B"}}},
      {"a repeat sets a limit", 9, {{"A"}, {"B"}, {"A", 1}}, {{"A"}, {"B"}}},
      {"a repeat tightens a limit", 9, {{"A", 2}, {"B"}, {"C"}, {"A", 1}}, {{"A"}, {"B", "C"}}},
      {"a repeat never loosens a limit", 9, {{"A", 1}, {"B"}, {"A", 5}, {"A", 0}, {"A", -1}}, {{"A"}, {"B"}}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    std::vector<Ids> batches;
    ListLimitWork<std::string, int> queue(16, c.count, [&](const Ids& batch) { batches.push_back(batch); },
                                          {});
    for (const Waiting& w : c.added) queue.Add(w.id, w.limit);
    for (int frame = 0; !queue.IsListEmpty() && frame < 10; ++frame) queue.Process();
    queue.Process();
    EXPECT_EQ(batches, c.batches);
  }
}

TEST(ListLimitWork, AppliesOneReplyAFrameEvenWhenLocked) {
  std::vector<int> applied;
  int sent = 0;
  ListLimitWork<std::string, int> queue(
      16, 8, [&](const Ids&) { ++sent; },
      [&](const std::vector<int>& reply) { applied.push_back(reply.at(0)); });
  queue.Add("A", 0);
  queue.PushResult({1});
  queue.PushResult({2});
  queue.PushResult({3});
  queue.ProcessLock();
  queue.Process();
  EXPECT_THAT(applied, ElementsAre(1));
  queue.ProcessReply();
  EXPECT_THAT(applied, ElementsAre(1, 2));
  EXPECT_EQ(sent, 0);
  queue.ProcessUnlock();
  queue.Process();
  EXPECT_THAT(applied, ElementsAre(1, 2, 3));
  EXPECT_EQ(sent, 1);
}

TEST(ListReturnWork, HandedBackIdsWaitBehindTheOthersWithTheirLimits) {
  std::vector<Ids> batches;
  Ids refuse = {"A", "B"};
  ListReturnWork<std::string, int>* self = nullptr;
  ListReturnWork<std::string, int> queue(16, 8,
                                         [&](const Ids& batch, Ids& handedBack) {
                                           batches.push_back(batch);
                                           if (batches.size() == 1) self->Add("late", 0);
                                           handedBack = std::exchange(refuse, {});
                                         },
                                         {});
  self = &queue;
  queue.Add("A", 0);
  queue.Add("B", 3);
  queue.Add("C", 0);
  queue.Add("D", 0);
  for (int frame = 0; frame < 4; ++frame) queue.Process();
  // B keeps its limit of three ids per batch.
  EXPECT_THAT(batches, ElementsAre(Ids{"A", "B", "C"}, Ids{"D", "late", "A"}, Ids{"B"}));
}

TEST(ListWork, SendsInPortionsAndKeepsWhatIsAddedMeanwhile) {
  std::vector<Ids> batches;
  ListWork<std::string, int>* self = nullptr;
  ListWork<std::string, int> queue(16, 3,
                                   [&](const Ids& batch) {
                                     batches.push_back(batch);
                                     if (batches.size() == 2) self->Add("again");
                                   },
                                   {});
  self = &queue;
  for (const std::string& id : Numbered(1, 6)) queue.Add(id);
  queue.Add("1");
  for (int frame = 0; frame < 4; ++frame) queue.Process();
  EXPECT_THAT(batches, ElementsAre(Numbered(1, 3), Numbered(4, 6), Ids{"again"}));
}

}  // namespace
