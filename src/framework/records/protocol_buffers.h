#pragma once

#include <string>
#include <string_view>

namespace google::protobuf {
class Message;
}

namespace framework {

std::string WriteMessage(const google::protobuf::Message& message);
void ReadMessage(google::protobuf::Message& message, std::string_view bytes);

// Messages to bytes and back. T is a generated class; its header must be included by the caller.
template <class T>
struct ProtocolBuffers {
  static std::string Serialize(const T& message) { return WriteMessage(message); }

  // Without the fields that the schema doesn't know. Throws std::runtime_error for bytes that are no such
  // message.
  static T Deserialize(std::string_view bytes) {
    T message;
    ReadMessage(message, bytes);
    return message;
  }
};

}  // namespace framework
