#include <gmock/gmock.h>
#include <google/protobuf/descriptor.pb.h>

#include "masterdata/forms/message.h"
#include "masterdata/schema/masterData.pb.h"

using namespace masterdata;
using google::protobuf::FieldDescriptor;

namespace {

// The size covers every name, number and type of the schema that servers and stored files share.
TEST(Schema, IsTheOneThatServersSpeak) {
  const auto* schema = masterData::Common::descriptor()->file();
  google::protobuf::FileDescriptorProto written;
  schema->CopyTo(&written);
  EXPECT_EQ(written.ByteSizeLong(), 19347u);
  EXPECT_EQ(schema->message_type(88)->name(), "Message");
}

template <class Value>
bool Holds(FieldDescriptor::CppType column) {
  if constexpr (std::is_same_v<Value, std::string>) return column == FieldDescriptor::CPPTYPE_STRING;
  if constexpr (std::is_same_v<Value, bool>) return column == FieldDescriptor::CPPTYPE_BOOL;
  if constexpr (std::is_same_v<Value, float>) return column == FieldDescriptor::CPPTYPE_FLOAT;
  if constexpr (std::is_same_v<Value, double>) return column == FieldDescriptor::CPPTYPE_DOUBLE;
  if constexpr (std::is_same_v<Value, std::int64_t>) return column == FieldDescriptor::CPPTYPE_INT64;
  return std::is_integral_v<Value> && column == FieldDescriptor::CPPTYPE_INT32;
}

using UnloadedRows =
    boost::mp11::mp_list<BlockOpenReward, BlockCount, BlockTutorial, AreaToRank, AreaToQmp,
                         CriterionBoxDropRate, SpotAttributes, DynamicSpotPopTable, DefaultItem,
                         OpWalkStoneShopGroupList, NgWord, TextAchievementUnlock,
                         TextAchievementUnlockCategory, TextAppeal, TextEfficacy, TextItem, TextMonster,
                         TextOperation, TextOpShop, TextPlace, TextPlaceData, TextPresent, TextSkin>;

TEST(Schema, EveryRowHasExactlyTheColumnsOfItsTable) {
  using Rows = boost::mp11::mp_append<LiveRows, UnloadedRows>;
  static_assert(boost::mp11::mp_size<Rows>() == 55);
  ForEachTable<Rows>([]<class Row>(std::type_identity<Row>) {
    const std::string table = std::is_same_v<Row, SpotAttributes> ? "SpotAttribute" : TableName<Row>();
    SCOPED_TRACE(table);
    const auto columns = TableMessage(table).ColumnsOf<Row>();
    ASSERT_THAT(columns, testing::Not(testing::Contains(nullptr)));
    EXPECT_EQ(static_cast<int>(columns.size()), columns[0]->containing_type()->field_count());
    auto column = columns.begin();
    const Row row;
    ForEachField(row, [&]<class Value>(const char* name, const Value&) {
      EXPECT_TRUE(Holds<Value>((*column)->cpp_type())) << name;
      ++column;
    });
  });
}

}  // namespace
