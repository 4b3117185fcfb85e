#include "framework/records/protocol_buffers.h"

#include <google/protobuf/message.h>

#include <stdexcept>

namespace framework {
namespace {

constexpr std::size_t kMaxBytes = 32 << 20;  // two bytes can stand for an object of a hundred

}  // namespace

std::string WriteMessage(const google::protobuf::Message& message) { return message.SerializeAsString(); }

void ReadMessage(google::protobuf::Message& message, std::string_view bytes) {
  if (bytes.size() > kMaxBytes || !message.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) {
    throw std::runtime_error("not a message of type " + message.GetTypeName());
  }
  message.DiscardUnknownFields();
}

}  // namespace framework
