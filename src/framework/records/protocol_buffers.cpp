#include "framework/records/protocol_buffers.h"

#include <google/protobuf/message.h>

#include <stdexcept>

namespace framework {

std::string WriteMessage(const google::protobuf::Message& message) { return message.SerializeAsString(); }

void ReadMessage(google::protobuf::Message& message, std::string_view bytes) {
  if (!message.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) {
    throw std::runtime_error("not a message of type " + message.GetTypeName());
  }
  message.DiscardUnknownFields();
}

}  // namespace framework
