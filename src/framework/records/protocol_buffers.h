#pragma once

#include <string>
#include <string_view>

namespace google::protobuf {
class Message;
}

namespace framework {

std::string WriteMessage(const google::protobuf::Message& message);
void ReadMessage(google::protobuf::Message& message, std::string_view bytes);

// Converts messages to bytes and back. T is a generated class; the caller must include its header.
template <class T>
struct ProtocolBuffers {
  static std::string Serialize(const T& message) { return WriteMessage(message); }

  // Drops fields that the schema doesn't know. Throws std::runtime_error for bytes that aren't such a
  // message.
  static T Deserialize(std::string_view bytes) {
    T message;
    ReadMessage(message, bytes);
    return message;
  }
};

}  // namespace framework
