#include "field/world/block_manager.h"
#include "field/world/map.h"

#include <gmock/gmock.h>

using namespace field;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Label : engine::Component, IBlock {
  void Activate() override { object().SetActive(true); }
  void Deactivate() override { object().SetActive(false); }
};

class Labels : public BlockManager<Label> {
 public:
  Labels(const Map& map, int capacity) : BlockManager(map), capacity_(capacity) {}

 protected:
  int GetParkedCapacity() const override { return capacity_; }
  std::string GetName() const override { return "Label"; }

 private:
  int capacity_;
};

class BlockManagerTest : public testing::Test {
 protected:
  Labels& Pool(int capacity) { return engine::Object::Create("Labels").Add<Labels>(map, capacity); }

  static std::vector<std::string> Ids(const BlockDictionary<Label>& blocks) {
    std::vector<std::string> ids;
    blocks.ForEach([&](const std::string& id, Label&) { ids.push_back(id); });
    return ids;
  }
  // Returns the names of all labels. Those in brackets are parked, which means hidden and kept for later use.
  std::vector<std::string> Names(const Labels& pool) {
    engine.Step(.1f);
    std::vector<std::string> names;
    for (const auto& child : pool.object().children()) {
      names.push_back(child->activeSelf() ? child->name : "(" + child->name + ")");
    }
    return names;
  }

  Map map;
  engine::Engine engine;
};

}  // namespace

TEST_F(BlockManagerTest, AReleasedIdComesBackAsItWas) {
  Labels& pool = Pool(8);
  const auto [made, isNew] = pool.CreateIfNotExist("a");
  EXPECT_TRUE(isNew);
  EXPECT_FALSE(pool.CreateIfNotExist("a").uninitialized);

  made.object().name = "renamed";
  EXPECT_TRUE(pool.Release("a"));
  EXPECT_FALSE(pool.Release("a"));
  EXPECT_EQ(pool.Get("a"), nullptr);
  EXPECT_THAT(Names(pool), ElementsAre("(renamed)"));

  const auto [back, uninitialized] = pool.CreateIfNotExist("a");
  EXPECT_EQ(&back, &made);
  EXPECT_FALSE(uninitialized);
  EXPECT_THAT(Names(pool), ElementsAre("renamed"));
}

TEST_F(BlockManagerTest, ANewIdTakesTheElementParkedFirst) {
  Labels& pool = Pool(8);
  for (const char* id : {"a", "b", "c", "d"}) pool.CreateIfNotExist(id);
  Label* const b = pool.Get("b");
  for (const char* id : {"b", "a", "c"}) pool.Release(id);

  const auto [recycled, uninitialized] = pool.CreateIfNotExist("x");
  EXPECT_EQ(&recycled, b);
  EXPECT_TRUE(uninitialized);
  EXPECT_EQ(recycled.object().name, "Label:x");

  // A released element takes the free place in the list of parked ones.
  pool.Release("d");
  EXPECT_THAT(Ids(pool.parked()), ElementsAre("d", "a", "c"));
}

TEST_F(BlockManagerTest, ParksOnlyAsManyAsItMay) {
  for (const int capacity : {0, 1, 3}) {
    Labels& pool = Pool(capacity);
    for (int i = 0; i < 6; ++i) pool.CreateIfNotExist(std::to_string(i));
    for (int i = 0; i < 6; ++i) pool.Release(std::to_string(i));
    EXPECT_EQ(Names(pool).size(), std::max(capacity, 1));
    EXPECT_NE(pool.CreateIfNotExist("5").uninitialized, true) << "the latest stays";
    engine::DestroyNow(pool.object());
  }
}

TEST_F(BlockManagerTest, ChangesAnIdUnlessTheOtherIsLive) {
  Labels& pool = Pool(8);
  Label& a = pool.CreateIfNotExist("a").block;
  Label& b = pool.CreateIfNotExist("b").block;
  pool.ChangeUniqId("a", "b");
  pool.ChangeUniqId("nobody", "c");
  EXPECT_EQ(pool.Get("a"), &a);
  EXPECT_EQ(pool.Get("b"), &b);

  // An element that is parked under the id of another parked one replaces it.
  pool.Release("b");
  pool.ChangeUniqId("a", "b");
  EXPECT_EQ(pool.Get("a"), nullptr);
  EXPECT_EQ(pool.Get("b"), &a);
  pool.Release("b");
  EXPECT_THAT(Names(pool), ElementsAre("(Label:a)"));
}

TEST_F(BlockManagerTest, DestroysParkedOnesOrAll) {
  Labels& pool = Pool(8);
  for (const char* id : {"a", "b", "c"}) pool.CreateIfNotExist(id);
  pool.Release("b");
  pool.DestroyUnused();
  EXPECT_THAT(Names(pool), ElementsAre("Label:a", "Label:c"));
  pool.Release("a");
  pool.DestroyAll();
  EXPECT_THAT(Names(pool), IsEmpty());
  EXPECT_EQ(pool.Get("c"), nullptr);
  EXPECT_TRUE(pool.CreateIfNotExist("c").uninitialized);
}

TEST_F(BlockManagerTest, AVisitorMayReleaseWhatItVisits) {
  Labels& pool = Pool(8);
  for (const char* id : {"a", "b", "c"}) pool.CreateIfNotExist(id);
  pool.live().ForEach([&](const std::string& id, Label&) { pool.Release(id); });
  EXPECT_TRUE(pool.live().empty());
  EXPECT_THAT(Ids(pool.parked()), ElementsAre("a", "b", "c"));
}
