#include <gmock/gmock.h>
#include <google/protobuf/descriptor.h>

#include "masterdata/forms/message.h"

using namespace masterdata;

namespace {

// If a row class lacked a column, the values that a server sends for it would be lost.
TEST(Schema, RowsHaveEveryColumnOfTheirTable) {
  ForEachTable<LiveRows>([]<class Row>(std::type_identity<Row>) {
    const auto columns = TableMessage(TableName<Row>()).ColumnsOf<Row>();
    const google::protobuf::Descriptor& record = *columns[0]->containing_type();
    for (int i = 0; i < record.field_count(); ++i) {
      EXPECT_THAT(columns, testing::Contains(record.field(i))) << record.field(i)->full_name();
    }
  });
}

namespace newer {
struct Appeal {
  std::int32_t id = 0, shade = 0;
};
BOOST_DESCRIBE_STRUCT(Appeal, (), (id, shade))
}  // namespace newer

TEST(Schema, AColumnThatItLacksIsNoSilentLoss) {
  EXPECT_THROW(WriteMessage<newer::Appeal>({}), std::logic_error);
}

}  // namespace
