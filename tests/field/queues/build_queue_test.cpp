#include "field/queues/build_queue.h"

#include <gmock/gmock.h>

#include <deque>
#include <functional>
#include <memory>
#include <new>

namespace {

using namespace field;
using enum BuildQueue::Priority;
using testing::ElementsAre;

struct Builder : engine::Tracked, IBuilder {
  explicit Builder(std::function<void()> build, std::size_t vertices = 10)
      : build(std::move(build)), vertices(vertices) {}
  std::size_t Build() override {
    build();
    return vertices;
  }
  std::function<void()> build;
  std::size_t vertices;
};

struct BuildQueueTest : testing::Test {
  Builder& Make(int name) {
    return builders.emplace_back([this, name] { built.push_back(name); });
  }

  BuildQueue queue;
  std::deque<Builder> builders;
  std::vector<int> built;
};

TEST_F(BuildQueueTest, ServesThirtyTwoAFrameHighestFirst) {
  for (int i = 0; i < 5; ++i) queue.Add(Make(0), Low);
  for (int i = 0; i < 40; ++i) queue.Add(Make(2), High);
  queue.Process();
  EXPECT_EQ(built, std::vector<int>(32, 2));
  built.clear();
  queue.Process();
  EXPECT_THAT(built, ElementsAre(2, 2, 2, 2, 2, 2, 2, 2, 0, 0, 0, 0, 0));
}

TEST_F(BuildQueueTest, LargeBuildsTakeMoreFrames) {
  for (int i = 0; i < 3; ++i) {
    Make(i).vertices = BuildQueue::kMaxVertices * 2 / 3;
    queue.Add(builders.back(), Medium);
  }
  Make(3).vertices = BuildQueue::kMaxVertices * 10;
  queue.Add(builders.back(), Low);
  queue.Process();
  EXPECT_THAT(built, ElementsAre(0, 1));
  queue.Process();
  EXPECT_THAT(built, ElementsAre(0, 1, 2, 3)) << "no build is too large to have its turn";
  EXPECT_TRUE(queue.empty());
}

TEST_F(BuildQueueTest, ABuilderWaitsOncePerPriorityAndIsWithdrawnFromTheHighest) {
  Builder& builder = Make(1);
  queue.Add(builder, High);
  queue.Add(builder, High);
  queue.Add(builder, Low);
  queue.Process();
  EXPECT_THAT(built, ElementsAre(1, 1));
  queue.Add(builder, High);
  queue.Add(builder, Low);
  queue.Remove(&builder);
  queue.Process();
  EXPECT_THAT(built, ElementsAre(1, 1, 1));
}

TEST_F(BuildQueueTest, RequestsMadeByABuildAreServedUnlessTheirPriorityHasPassed) {
  Builder &high = Make(2), &low = Make(0);
  Builder medium([&] {
    built.push_back(1);
    queue.Add(high, High);
    queue.Add(low, Low);
  });
  queue.Add(medium, Medium);
  queue.Process();
  EXPECT_THAT(built, ElementsAre(1, 0));
  queue.Process();
  EXPECT_THAT(built, ElementsAre(1, 0, 2));
}

TEST_F(BuildQueueTest, ADestroyedBuilderIsLeftOutAndItsAddressMayBeUsedAgain) {
  alignas(Builder) std::byte place[sizeof(Builder)];
  auto* first = new (place) Builder([this] { built.push_back(1); });
  queue.Add(*first, High);
  first->~Builder();
  auto* second = new (place) Builder([this] { built.push_back(2); });
  queue.Add(*second, High);
  queue.Process();
  EXPECT_THAT(built, ElementsAre(2));
  queue.Add(*second, High);
  second->~Builder();
  queue.Process();
  EXPECT_THAT(built, ElementsAre(2));
}

}  // namespace
