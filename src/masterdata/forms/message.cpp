#include "masterdata/forms/message.h"

#include "masterdata/schema/masterData.pb.h"

namespace masterdata {
namespace {

google::protobuf::Message* NewTable(google::protobuf::Arena& arena, const std::string& table) {
  const auto* type = masterData::Common::descriptor()->file()->FindMessageTypeByName(table);
  if (type == nullptr) throw std::logic_error("the schema has no table " + table);
  return google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New(&arena);
}

}  // namespace

TableMessage::TableMessage(const std::string& table)
    : message_(NewTable(arena_, table)), records_(message_->GetDescriptor()->field(0)) {}

void TableMessage::Parse(std::string_view bytes) {
  if (bytes.size() > std::numeric_limits<int>::max() ||
      !message_->ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) {
    throw TableError("not a " + message_->GetDescriptor()->name() + " table");
  }
}

std::string TableMessage::Serialize() const { return message_->SerializeAsString(); }

int TableMessage::size() const { return message_->GetReflection()->FieldSize(*message_, records_); }

const google::protobuf::Message& TableMessage::record(int row) const {
  return message_->GetReflection()->GetRepeatedMessage(*message_, records_, row);
}

google::protobuf::Message& TableMessage::AddRecord() {
  return *message_->GetReflection()->AddMessage(message_, records_);
}

bool TableMessage::HasColumn(const std::string& name) const {
  return records_->message_type()->FindFieldByName(name) != nullptr;
}

TableMessage::Column TableMessage::FindColumn(const std::string& name) const {
  if (const Column column = records_->message_type()->FindFieldByName(name)) return column;
  throw std::logic_error(
      fmt::format("the schema's {} has no column {}", message_->GetDescriptor()->name(), name));
}

}  // namespace masterdata
