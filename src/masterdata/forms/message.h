#pragma once

#include <fmt/format.h>
#include <google/protobuf/arena.h>
#include <google/protobuf/message.h>

#include <string_view>
#include <utility>
#include <vector>

#include "masterdata/forms/table_error.h"
#include "masterdata/tables/live_tables.h"

// The form of the downloaded tables: one message of the schema with a record for every row. The columns of a
// record are matched with the members of a row by name.
namespace masterdata {

// Reads and writes the message of one table without including its generated header.
class TableMessage {
 public:
  using Column = const google::protobuf::FieldDescriptor*;

  explicit TableMessage(const std::string& table);

  // Throws TableError unless the bytes are exactly one message.
  void Parse(std::string_view bytes);
  std::string Serialize() const;

  int size() const;
  const google::protobuf::Message& record(int row) const;
  google::protobuf::Message& AddRecord();

  bool HasColumn(const std::string& name) const;
  // Returns the columns for the members of a row, in the same order. The schema must have all of them.
  template <class Row>
  std::vector<Column> ColumnsOf() const {
    std::vector<Column> columns;
    const Row row;
    ForEachField(row, [&](const char* name, const auto&) { columns.push_back(FindColumn(name)); });
    return columns;
  }

 private:
  Column FindColumn(const std::string& name) const;

  google::protobuf::Arena arena_;
  google::protobuf::Message* message_;
  Column records_;
};

template <class Value>
void GetColumn(const google::protobuf::Message& record, TableMessage::Column column, Value& value) {
  const google::protobuf::Reflection& columns = *record.GetReflection();
  if constexpr (std::is_same_v<Value, std::string>) {
    value = columns.GetStringReference(record, column, &value);
  } else if constexpr (std::is_same_v<Value, bool>) {
    value = columns.GetBool(record, column);
  } else if constexpr (std::is_same_v<Value, float>) {
    value = columns.GetFloat(record, column);
  } else if constexpr (std::is_same_v<Value, double>) {
    value = columns.GetDouble(record, column);
  } else if constexpr (std::is_same_v<Value, std::int64_t>) {
    value = columns.GetInt64(record, column);
  } else {
    const std::int32_t wide = columns.GetInt32(record, column);
    if (!std::in_range<Value>(wide)) {
      throw TableError(fmt::format("{} {} is beyond the range of its column", column->name(), wide));
    }
    value = static_cast<Value>(wide);
  }
}

template <class Value>
void SetColumn(google::protobuf::Message& record, TableMessage::Column column, const Value& value) {
  const google::protobuf::Reflection& columns = *record.GetReflection();
  if constexpr (std::is_same_v<Value, std::string>) {
    columns.SetString(&record, column, value);
  } else if constexpr (std::is_same_v<Value, bool>) {
    columns.SetBool(&record, column, value);
  } else if constexpr (std::is_same_v<Value, float>) {
    columns.SetFloat(&record, column, value);
  } else if constexpr (std::is_same_v<Value, double>) {
    columns.SetDouble(&record, column, value);
  } else if constexpr (std::is_same_v<Value, std::int64_t>) {
    columns.SetInt64(&record, column, value);
  } else {
    columns.SetInt32(&record, column, value);
  }
}

template <class Row>
std::vector<Row> ReadMessage(std::string_view bytes) {
  TableMessage message(TableName<Row>());
  message.Parse(bytes);
  const auto columns = message.ColumnsOf<Row>();
  std::vector<Row> rows(static_cast<std::size_t>(message.size()));
  for (int i = 0; i < message.size(); ++i) {
    auto column = columns.begin();
    ForEachField(rows[static_cast<std::size_t>(i)],
                 [&](const char*, auto& value) { GetColumn(message.record(i), *column++, value); });
  }
  return rows;
}

template <class Row>
std::string WriteMessage(const std::vector<Row>& rows) {
  TableMessage message(TableName<Row>());
  const auto columns = message.ColumnsOf<Row>();
  for (const Row& row : rows) {
    google::protobuf::Message& record = message.AddRecord();
    auto column = columns.begin();
    ForEachField(row, [&](const char*, const auto& value) { SetColumn(record, *column++, value); });
  }
  return message.Serialize();
}

}  // namespace masterdata
