/*
 * Covers the small containers and wrappers around stored data: a key-value store on top of
 * preferences, a dictionary with a fixed order, access to optional parts and the reading of
 * protocol buffers. The store is a template over its preferences, so a struct in memory can take
 * their place. Failures are compared by their messages, which ErrorOf() turns into plain strings,
 * since they have to name the key, place or type concerned.
 */
#include <gmock/gmock.h>

#include <any>
#include <map>

#include "framework/records/key_value_store.h"
#include "framework/records/ordered_dictionary.h"
#include "framework/records/protocol_buffers.h"
#include "framework/records/required.h"
#include "tiles/schema/map-blocks.pb.h"

namespace framework {
namespace {

using testing::HasSubstr;

template <class Action>
std::string ErrorOf(Action action) {
  try {
    action();
  } catch (const std::exception& error) {
    return error.what();
  }
  return "no error";
}

// Preferences like those of the platform, but in memory.
struct Preferences {
  // The cast throws if the type differs from the one stored, so the store has to pass values on
  // without converting them.
  template <class T>
  T Get(const std::string& key, const T& missing) const {
    const auto found = values.find(key);
    return found == values.end() ? missing : std::any_cast<T>(found->second);
  }
  void Set(const std::string& key, std::any value) { values[key] = value; }
  void Delete(const std::string& key) { values.erase(key); }
  // Keeps the number of values at this moment, which shows what a Sync() came after.
  void Flush() { saved = values.size(); }

  std::map<std::string, std::any> values;
  std::size_t saved = 0;
};

// Asks at compile time whether the store can read a type. Get() has to refuse through its
// constraints: an error inside its body would stop the build instead of making this false.
template <class T>
concept Storable = requires(const CloudDataStore::KVS<Preferences>& store) { store.Get<T>(""); };
static_assert(Storable<std::int32_t> && !Storable<long>);

TEST(KVS, KeepsItsKeysUnderItsOwnName) {
  Preferences preferences;
  CloudDataStore::KVS store(preferences);
  EXPECT_EQ(store.Get<std::int32_t>("guest"), 0);
  EXPECT_EQ(store.Get<std::string>("guest"), "");
  store.Set("guest", 1);
  store.Set("pace", 1.5f);
  EXPECT_EQ(store.Get<std::int32_t>("guest"), 1);
  EXPECT_EQ(store.Get<float>("pace"), 1.5f);
  EXPECT_TRUE(preferences.values.contains("CloudDataStore_guest"));
  store.Remove("guest");
  EXPECT_EQ(store.Get<std::int32_t>("guest"), 0);
  store.Sync();
  // Only "pace" is left, as "guest" was removed before.
  EXPECT_EQ(preferences.saved, 1u);
}

TEST(OrderedDictionary, KeepsTheOrderOfItsKeys) {
  OrderedDictionary<std::string, int> dictionary;
  for (const char* key : {"b", "a", "c"}) dictionary.Add(key, 1);
  // An existing key gets a new value but keeps its place. The insertion below then moves it from
  // index 1 to 2.
  dictionary["a"] = 7;
  dictionary.Insert(1, "new", 2);
  const auto keys = [&] {
    std::string text;
    for (const auto& [key, value] : dictionary) text += key + " ";
    return text;
  };
  EXPECT_EQ(keys(), "b new a c ");
  EXPECT_EQ(dictionary.at("a"), 7);
  EXPECT_TRUE(dictionary.Remove("a"));
  EXPECT_FALSE(dictionary.Remove("a"));
  EXPECT_EQ(keys(), "b new c ");
  // Removing "a" has moved the keys behind it up by one, from 3 to 2 for "c".
  EXPECT_EQ(dictionary.IndexOf("c"), 2u);
  EXPECT_EQ(ErrorOf([&] { dictionary.at("a"); }), "item not found; key = a");
  EXPECT_EQ(ErrorOf([&] { dictionary.Add("c", 1); }), "the item already exists; key = c");
}

TEST(Required, NamesThePlaceThatNeededAnAbsentPart) {
  std::optional<std::string> part = "here";
  // Returns a reference into the optional, so the change arrives in part itself.
  Required(part) += "!";
  EXPECT_EQ(Required(std::as_const(part)), "here!");
  EXPECT_EQ(Required(std::move(part)), "here!");
  part.reset();
  EXPECT_THROW(Required(part), AbsentPart);
  // The message names the file of the caller, so renaming this one breaks the check.
  EXPECT_THAT(ErrorOf([&] { Required(part); }), HasSubstr("stores_test.cpp:"));
}

TEST(ProtocolBuffers, DropUnknownFields) {
  mapgeo::PointAndFlag vertex;
  vertex.set_x(2);
  vertex.set_flag_x(1);
  // A reader of the older format only knows x and y.
  const auto point =
      ProtocolBuffers<mapgeo::Point>::Deserialize(ProtocolBuffers<mapgeo::PointAndFlag>::Serialize(vertex));
  EXPECT_EQ(point.x(), 2);
  // One byte for the tag and four for x. The absent y takes no space, and a flag that had been
  // kept would make the text longer.
  EXPECT_EQ(ProtocolBuffers<mapgeo::Point>::Serialize(point).size(), 5u);
}

TEST(ProtocolBuffers, RefuseOtherBytes) {
  // The first byte, '<', is 0x3C and reads as the end of a group that was never opened.
  EXPECT_THAT(ErrorOf([] { ProtocolBuffers<mapgeo::Point>::Deserialize("<html>"); }),
              HasSubstr("mapgeo.Point"));
  // These are 33 MiB of zeros. A field number of 0 isn't allowed in a message.
  EXPECT_NE(ErrorOf([] { ProtocolBuffers<mapgeo::Point>::Deserialize(std::string(33 << 20, '\0')); }),
            "no error");
}

}  // namespace
}  // namespace framework
